// What becomes of the player who dives into the pool: foam covers the picture as he goes under, and again as he comes
// up. Behind it the pool is set as a stage: he sits in the middle on his own ring, in a crown of water, the others who
// have arrived sit beside and behind him, and the podium closes the picture. Who is out of the cup is consoled, not
// celebrated. It stands on the water's surface.
#pragma once

#include "engine/picture/Material.h"
#include "engine/scene/Component.h"
#include "game/presentation/world/PoolGuests.h"

namespace engine {
class Renderer;
}

namespace flumeway {

class CharController;
class FoamCurtain;
class ThinsNearby;

class PoolWelcome : public engine::Component {
    COMPONENT_TYPE(PoolWelcome, engine::Component)

public:
    using Object = engine::Ref<engine::SceneObject>;

    Object splash;                  // plays when it is switched on
    Object party;                   // part of it, for those who go on
    Object bullseye;                // pays for a dive through it: off while the player is in the water
    Object target;                  // the ring that marks it: away while the stage is set. May be none
    Object stage;                   // where the player sits, facing the camera
    Object prize;                   // stands on the podium while the stage is set
    std::vector<Object> pedestals;  // of the first places
    std::vector<Object> seats;      // in the water, the best first
    // Podium and land open before the camera of who comes gliding. They are whole from the last dive on.
    std::vector<engine::Ref<ThinsNearby>> openings;
    engine::Ref<FoamCurtain> curtain;
    engine::Ref<engine::Material> sky;
    float splashSeconds = 0.5f;  // that are seen of the dive before the foam comes
    float depth = 3.2f;          // metres below the surface, of a rider who is about to break it

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnLateFrame() override;

private:
    void Jumped();
    engine::Routine ClearTheWay();
    void Entered();
    engine::Routine SinkTarget();
    engine::Routine Receive();
    static std::vector<engine::Ref<CharController>> RidersInOrder();
    void CrownWinner();
    void Greet();
    void SeatRivals();
    void ClearTheSky(bool isCovered);  // else only of what the camera does not see now
    void TurnGiants(bool isCovered);   // the same
    std::vector<Object> ItemsInTheAir() const;
    void Hide(const engine::SceneObject& item);
    void Leave();
    void OpenTheWay(bool isOpen);
    float DepthOfPlayer() const;

    PoolGuests guests;
    std::vector<engine::Ref<engine::Renderer>> hidden;          // coins and gems that hang over the pool, and the track
    std::vector<engine::Ref<ThinsNearby>> thinned;              // of them
    std::vector<std::pair<Object, engine::Quaternion>> turned;  // giants, and how they stood
    std::optional<engine::Vector3> targetAfloat;                // where it was before it sank
    engine::RoutineHandle dive, reception;
    bool isCelebrating = false;
};

}  // namespace flumeway
