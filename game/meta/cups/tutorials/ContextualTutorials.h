// Overlays that teach one gesture when it is needed. Each fades in, waits until the player has made the gesture, and
// remembers that.
#pragma once

#include "engine/core/StaticEvent.h"
#include "engine/data/DataAsset.h"
#include "engine/interface/Image.h"
#include "game/foundation/SingletonMB.h"
#include "game/foundation/motion/MotionGroup.h"

namespace flumeway {

struct TutorialEvents {
    inline static engine::StaticEvent<> OnPlayerJumped;
    static void PlayerJumped() { OnPlayerJumped.Raise(); }
};

class ContextualTutorialConfig : public engine::DataAsset {
    OBJECT_TYPE(ContextualTutorialConfig, engine::DataAsset)

public:
    std::string tutorialID;                             // only "swipe_jump" can be completed
    engine::Ref<engine::SceneObject> tutorialUIPrefab;  // with a ContextualTutorialUI on its root
    bool isRepeatable = false;

    std::string CompletionKey() const { return "tutorial_" + tutorialID; }
    bool IsDone() const;  // and not to be shown again
};

class ContextualTutorialUI : public engine::Component {
    COMPONENT_TYPE(ContextualTutorialUI, engine::Component)

public:
    void Initialize(engine::Ref<ContextualTutorialConfig> config);  // and shows it
    void FadeOutAndRemove();

protected:
    void OnCreate() override;

private:
    void Complete();
    engine::Tween Fade(bool isIn);

    engine::Ref<ContextualTutorialConfig> _config;
    MotionGroup _fadeMotions;
};

// An arrow that shows the swipe, again and again. It leaves with the race.
class SwipeJumpTutorial : public ContextualTutorialUI {
    COMPONENT_TYPE(SwipeJumpTutorial, ContextualTutorialUI)

public:
    engine::Ref<engine::RectTransform> _arrowTransform;
    engine::Ref<engine::Image> _arrowImage;

protected:
    void OnStart() override;
};

class ContextualTutorialManager : public SingletonMB<ContextualTutorialManager> {
    COMPONENT_TYPE(ContextualTutorialManager, SingletonMB<ContextualTutorialManager>)

public:
    engine::Ref<engine::SceneObject> tutorialUIParent;  // none: the layer above all screens
    engine::Ref<ContextualTutorialConfig> swipeJump;
    int swipeJumpRace = 0;  // the race in which it is taught, counted from 1 over all cups; 0: none

    void RequestTutorial(engine::Ref<ContextualTutorialConfig> config);

protected:
    void OnStart() override;

private:
    void OnRaceStart();
    void OnGameCompleted() { teaching.Stop(); }
    engine::Routine TeachSwipeJump();

    engine::Ref<ContextualTutorialUI> shown;
    engine::RoutineHandle teaching;
};

}  // namespace flumeway
