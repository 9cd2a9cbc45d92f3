// The race flow's handle on one bot: it gives the bot its place, its start, its pace and its second chances.
#pragma once

#include "engine/async/Tween.h"
#include "engine/data/DataAsset.h"
#include "engine/scene/Component.h"

namespace flumeway {

class BotCharController;
class CharController;
class CharVisualController;
class PlayerProfile;

class BotController : public engine::Component {
    COMPONENT_TYPE(BotController, engine::Component)

public:
    using Racer = engine::Ref<CharController>;
    using Template = engine::Ref<engine::SceneObject>;

    engine::Ref<BotCharController> characterController;
    engine::Ref<PlayerProfile> Profile;              // name, country and looks
    engine::Ref<engine::DataAsset> BehaviorProfile;  // none for plain bots
    int BotIndex = 0;
    int RacePosition = 0;
    bool ControlEnabled = false;
    bool StartedRace = false, FinishedRace = false;
    bool TriggeredGameOver = false;            // it waits for its revival
    bool LandingAheadPlayer = false;           // it falls onto the slide ahead
    float SpawnOffset = 0, SpawnRotation = 0;  // its place on the start grid

    void SetProfile(engine::Ref<PlayerProfile> profile) { Profile = profile; }
    virtual void SetBehaviorProfile(engine::Ref<engine::DataAsset> profile) { BehaviorProfile = profile; }
    template <class T>
    engine::Ref<T> GetBehaviorProfile() const {
        return dynamic_cast<T*>(BehaviorProfile.Get());
    }

    // A race.
    virtual void InitBot(int index, float offset, float rotation);
    virtual void StartBot();
    virtual void ActivateBotBehavior() {}
    virtual void EnableControl() { ControlEnabled = true; }
    virtual void DisableControl() { ControlEnabled = false; }
    void ReachedLastTubeEnd() { FinishedRace = true; }
    void EndRevival() { revival.Cancel(); }  // the bot goes back to its pool

    // Its rider tells.
    virtual void CharacterJumped(bool /*isSuicide*/, Racer /*killer*/, bool /*playerBumpedBot*/, bool /*isTrampJump*/) {
    }
    virtual void KilledSomeone(Racer deadChar);
    virtual void ImpactCallback() {}
    virtual void LandedCallback() { LandingAheadPlayer = false; }
    virtual void ControlFeedback(float rotation);
    virtual void GameOverTriggered();
    virtual void CharacterGorImpact() {}
    virtual void UpdatePassedDistance(float /*raceDistance*/) {}

    // What the race flow wants of it.
    virtual void ReviveCharacter(float raceDistance);
    virtual void SetRacePosition(int position);
    virtual void SetDifficultySpeed(float speed);
    virtual void SetRaceSpeed(float speed);
    virtual void LandAheadPlayer(float raceDistance);  // 0 or less: a little ahead
    virtual void RepositionBehindPlayer(float raceDistance);

    // Frozen, and spun by a whirlpool.
    void StarFreezing(Template skin);
    void StartWhirlpool(Template skin, float seconds);
    void Unfreeze();
    void ReturnFreezeSkinToPool();  // what it wears; frozen it stays

protected:
    void OnEnable() override;
    void OnDestroy() override;
    virtual void OnRaceStart() { StartedRace = true; }
    virtual void OnGameCompleted() { StartedRace = false; }
    virtual void Revive();
    engine::Routine ReviveWhenRaceRuns();

private:
    engine::Ref<CharVisualController> visual;
    Template freezeSkin;  // that it wears
    bool callbacksInitialized = false;
    engine::TweenHandle revival;
};

}  // namespace flumeway
