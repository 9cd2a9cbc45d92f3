// Small views of a race's screens: the count of knock-outs, the keys for the chest room, the markers on the progress
// bar, and the racers' cards at the countdown.
#pragma once

#include "game/ui/transitions/SimpleTransitions.h"
#include "game/ui/views/UIView.h"

namespace engine {
class Label;
}

namespace flumeway {

class CharController;
class PlayerProfile;
class ProfileView;

class KillCountPopUp : public UIView {  // of elimination races
    COMPONENT_TYPE(KillCountPopUp, UIView)

public:
    engine::Ref<engine::RectTransform> inPosition, outPosition;  // of its slide
    engine::Ref<engine::Label> killCountText;

    void Init();  // each time the race's screen opens
    void ResetCount();
    void Show();
    void Hide() { Close(true, uISidePopUpTransitionParams); }
    void UpdateKillCount(int count, engine::Ref<CharController> victim);

protected:
    void OnDisable() override { StopListening(); }

private:
    void StopListening();
    TransitionParams uISidePopUpTransitionParams;
    engine::TweenHandle _punchHandle;
};

// Slides in when the player picks up a key, then leaves by itself.
class ChestRoomKeysPopUp : public UIView {
    COMPONENT_TYPE(ChestRoomKeysPopUp, UIView)

public:
    std::vector<engine::Ref<engine::SceneObject>> keyImages;  // in the order of their places
    engine::Ref<engine::RectTransform> inPosition, outPosition;
    engine::Ref<engine::SceneObject> _particles;

    void Arm();  // for a race in which a key may lie
    void FillKeys();
    void ClearKeys();
    void AddKey(int keys);  // that the player has now
    void SetRightSide(bool onTheRight);
    static void MirrorX(engine::RectTransform& rect);

protected:
    void OnStart() override;

private:
    void Sparkle(int key) const;
    TransitionParams uISidePopUpTransitionParams;
    bool hasBeenShown = false, isOnRight = false;
};

// A racer on the progress bar.
class Indicator : public UIView {
    COMPONENT_TYPE(Indicator, UIView)

public:
    bool ai = false;
    engine::Ref<engine::SceneObject> crown, youTag;  // the tag only where there is no crown
    int crownPositions = 0;                          // the place that wears it, from 0

    bool IsVisible();
    void SetProgress(float width, float fraction, int racePosition);  // width: of its way
    void CheckCrownVisibility(int racePosition);
    void SetProfile(engine::Ref<PlayerProfile> profile);
    void Show() { Open(true); }
    void Hide() { Close(true); }

protected:
    void OnStart() override;

private:
    engine::Ref<ProfileView> profileView;
};

// A racer's card before the start; empty until somebody has joined.
class BotPreRunProfile : public engine::Component {
    COMPONENT_TYPE(BotPreRunProfile, engine::Component)

public:
    engine::Ref<engine::SceneObject> _vacant, _youTag;
    engine::Ref<engine::SceneObject> _flagVacant;  // inside what holds the flag

    void SetProfile(engine::Ref<PlayerProfile> profile, bool isPlayer);
    void Reset();

protected:
    void OnCreate() override;

private:
    static void Punch(engine::TweenHandle& running, engine::SceneObject& target, engine::Vector3 strength);
    engine::Ref<ProfileView> profileView;
    engine::TweenHandle _parentPunchHandle, _selfPunchHandle;
};

}  // namespace flumeway
