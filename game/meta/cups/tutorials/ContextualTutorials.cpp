/*
 * Shows a hint during a race and remembers when the player has followed it. At the race start the
 * manager starts a routine that watches the rider and asks for the hint when a jump would land.
 * The hint is a copy of a prefab that fades itself in, listens for the jump, stores its completion
 * and destroys itself after fading out. The stored completion is what IsDone reads, and this ends
 * the routine and prevents later requests.
 */
#include "game/meta/cups/tutorials/ContextualTutorials.h"

#include "engine/interface/Canvas.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/data/PlayerPrefsVar.h"
#include "game/meta/cups/tutorials/JumpForesight.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/track/LevelManager.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

FIELDS(ContextualTutorialConfig, tutorialID, tutorialUIPrefab, isRepeatable)
FIELDS(ContextualTutorialUI)
FIELDS(SwipeJumpTutorial, _arrowTransform, _arrowImage)
FIELDS(ContextualTutorialManager, tutorialUIParent, swipeJump, swipeJumpRace)

bool ContextualTutorialConfig::IsDone() const { return !isRepeatable && PlayerPrefsBool(CompletionKey()).Value(); }

void ContextualTutorialManager::OnStart() {
    EventBus::OnRaceStart.Add(this, &ContextualTutorialManager::OnRaceStart);
    EventBus::OnGameCompleted.Add(this, &ContextualTutorialManager::OnGameCompleted);
}

void ContextualTutorialManager::OnRaceStart() {
    // Stopped before the conditions are checked, so that a routine from an earlier race does not
    // run on into one without the hint, or beside a new one.
    teaching.Stop();
    if (swipeJump && LevelManager::IsNormalMode() && FeatureManager::CurrentLevel() == swipeJumpRace)
        teaching = StartRoutine(TeachSwipeJump());
}

// The hint comes only where there is time to read and to follow it, and goes before that would end in the sea. It does
// not come again: later the slides lie further apart, and a flight that is only just foretold to reach one may miss it.
Routine ContextualTutorialManager::TeachSwipeJump() {
    constexpr float Interval = 0.25f, TimeToJump = 1.25f, TimeToRead = 1.5f;
    const JumpForesight foresight;
    while (GameManager::GameStarted() && !swipeJump->IsDone()) {
        co_await Seconds(Interval);
        const Ref<CharController> rider = PlayerController::Rider();
        // Before the hint is shown the landing is asked for with 1.5 + 1.25 = 2.75 seconds,
        // afterwards with 1.25, since the reading time is then being used up.
        const bool canJump = rider && rider->IsOnTube() && !rider->SharkModeEnabled() &&
                             foresight.HasLanding(*rider, shown ? TimeToJump : TimeToRead + TimeToJump);
        if (canJump && !shown) RequestTutorial(swipeJump);
        // Waits on while the jump is possible or the hint has not yet come. Only a hint that is
        // showing and can no longer be followed gets past this line, and then the routine ends for
        // this race.
        if (canJump || !shown) continue;
        std::exchange(shown, nullptr)->FadeOutAndRemove();
        co_return;
    }
}

void ContextualTutorialManager::RequestTutorial(Ref<ContextualTutorialConfig> config) {
    if (!config || config->IsDone()) return;
    const Ref<SceneObject> parent = tutorialUIParent ? tutorialUIParent : UIManager::Instance()->OverlayLayer();
    SceneObject& overlay = Copy(*config->tutorialUIPrefab, parent.Get());
    shown = overlay.GetComponent<ContextualTutorialUI>();
    if (shown) return shown->Initialize(config);
    Log::Error("The prefab for tutorial '{0}' is missing a TutorialController component!", config->tutorialID);
    // Without the component nothing would ever fade the copy or remove it.
    Destroy(&overlay);
}

void ContextualTutorialUI::OnCreate() {
    CanvasGroup& group = *GetComponent<CanvasGroup>();
    // Invisible and deaf to touches until Initialize starts the fade.
    group.alpha = 0;
    group.interactable = group.blocksRaycasts = false;
}

void ContextualTutorialUI::Initialize(Ref<ContextualTutorialConfig> config) {
    _config = config;
    // Only this ID has an event that completes it; another is shown all the same, but with a
    // warning.
    if (config->tutorialID == "swipe_jump") TutorialEvents::OnPlayerJumped.Add(this, &ContextualTutorialUI::Complete);
    else Log::Warning("No completion event configured for tutorial ID: {0}", config->tutorialID);
    _fadeMotions.Track(Fade(true).Start());
}

void ContextualTutorialUI::Complete() {
    // Stored before the fade, so that the tutorial already counts as done while it is still on
    // screen.
    PlayerPrefsBool(_config->CompletionKey()).SetValue(true);
    FadeOutAndRemove();
}

void ContextualTutorialUI::FadeOutAndRemove() {
    // Unsubscribed first: a jump made while the hint fades must not complete it, as the hint may
    // be going because it came to nothing.
    TutorialEvents::OnPlayerJumped.Remove(this, &ContextualTutorialUI::Complete);
    _fadeMotions.Track(Fade(false).OnComplete([this] { Destroy(&Owner()); }).Start());
}

Tween ContextualTutorialUI::Fade(bool isIn) {
    constexpr float FADE_DURATION = 0.5f;
    const Ref<CanvasGroup> group = GetComponent<CanvasGroup>();
    // The running fade is killed, and the new one starts from the present alpha. A hint sent away
    // at 0.4 goes from 0.4 to 0 without a flash. Touches switch at once, not with the fade. The
    // caller has to start the tween and track it, or the next call could not kill it.
    _fadeMotions.Kill();
    group->interactable = group->blocksRaycasts = isIn;
    return Tween(group->alpha, isIn ? 1.0f : 0.0f, FADE_DURATION, [group](float alpha) { group->alpha = alpha; })
        .Link(group);
}

void SwipeJumpTutorial::OnStart() {
    constexpr float ARROW_ANIM_DURATION = 1.5f, ARROW_TARGET_Y = 200;
    const Vector2 from = _arrowTransform->AnchoredPosition();
    // The alpha is taken once, before the first step, so that the loops do not fade an already
    // faded value. From a height of 0, a share of 0.5 puts the arrow at 100 with half its alpha.
    const auto swipe = [this, from, alpha = _arrowImage->GetColor().a](float share) {
        _arrowTransform->SetAnchoredPosition({from.x, Lerp(from.y, ARROW_TARGET_Y, share)});
        _arrowImage->SetAlpha(alpha * (1 - share));
    };
    // Loops without end; the link ties it to this component's life.
    Tween(0.0f, 1.0f, ARROW_ANIM_DURATION, swipe).Ease(Ease::OutQuad).Loops(-1).Link(*this).Start();
    EventBus::OnGameCompleted.Add(this, &SwipeJumpTutorial::FadeOutAndRemove);
    EventBus::OnDie.Add(this, &SwipeJumpTutorial::FadeOutAndRemove);  // a race that is given up never completes
}

}  // namespace flumeway
