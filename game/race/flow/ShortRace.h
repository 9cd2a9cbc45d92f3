// The way into a race and out of it until the race flow is there: the menu's button starts, the pool leads back to the
// menu, and who falls comes back onto the slide. Rivals ride near the player.
#pragma once

#include "game/foundation/SingletonMB.h"
#include "game/race/flow/ScriptedRivals.h"

namespace engine {
class Label;
}

namespace flumeway {

class ShortRace : public SingletonMB<ShortRace> {
    COMPONENT_TYPE(ShortRace, SingletonMB<ShortRace>)

public:
    engine::Ref<engine::SceneObject> floor;  // of the world: who touches it has fallen. Stands at the pool
    int seed = 0;                            // of the next track; 0: the one that the level is due
    int mechanics = 0;                       // of a track that was chosen by its seed; see LevelMechanicType
    bool hasObstacles = false;               // of such a track too, and boosters that ride ahead
    bool hasScenery = true;

    void PressPlay() { isPlayPressed = true; }
    static void
    AddSteps();  // {"race": seed, "mechanics": mask, "obstacles": true} plays that track next; {"until": "ready"};
                 // {"place": metres} moves the player there; {"print": "race"}

protected:
    void OnStart() override;
    void OnDestroy() override;

private:
    engine::Routine Play();
    engine::Routine Prepare();
    void ShowRider();
    void TurnToCourse();
    void Say(const char* words);
    void SteerRivals() { rivals.Step(); }
    void Over() { isOver = true; }
    void Fallen();
    engine::Routine BringBack();
    void Cheer();  // in the pool

    ScriptedRivals rivals;
    engine::Ref<engine::Label> text;
    int races = 0;  // that the player has finished
    bool isPlayPressed = false, isOver = false, isCovered = false, isMenuReady = false;
};

}  // namespace flumeway
