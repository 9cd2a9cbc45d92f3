#include "game/meta/cups/rounds/QualificationPopUp.h"

#include "engine/scene/Loop.h"
#include "game/foundation/motion/Vibration.h"
#include "game/meta/cups/rounds/EliminationRaceManager.h"
#include "game/race/flow/EventBus.h"
#include "game/race/track/LevelManager.h"
#include "game/ui/transitions/SimpleTransitions.h"

namespace flumeway {

using namespace engine;

FIELDS(QualificationPopUp, inPosition, outPosition, qualifiedText, qualifiedCountText, totalPlayersCountText)
FIELDS(RemainPopUp, inPosition, outPosition, remainCountText, remainText, greenColorMaterial, redColorMaterial)

namespace {

void ShowCount(Label& label, int value, TweenHandle& bump) {
    bump.Cancel();
    label.Owner().SetLocalScale(Vector3::One());
    label.SetText(std::to_string(value));
}

}  // namespace

void QualificationPopUp::OnStart() {
    if (isInitialized) return;
    UIView::OnStart();
    Init();
}

void QualificationPopUp::Init() {
    if (std::exchange(isInitialized, true)) return;
    EliminationRaceManager::OnQualifiedUpdate.Add(this, &QualificationPopUp::UpdateView);
    EventBus::OnMainMenu.Add(this, &QualificationPopUp::ResetView);
}

TransitionParams QualificationPopUp::Sides() const {
    return std::make_shared<UISidePopUpTransitionParams>(inPosition, outPosition);
}

void QualificationPopUp::Show() {
    if (!LevelManager::IsNormalMode()) return;
    isShowing = true;
    shownInFrame = Loop::FrameNumber();
    UpdateView(EliminationRaceManager::Instance()->QualifiedCount());
    Open(true, Sides());
}

// The player's own arrival brings its count, and ends the race: it would only peek in.
void QualificationPopUp::Hide() {
    _hideHandle.Cancel();
    isShowing = false;
    const bool wasSeen = shownInFrame != Loop::FrameNumber();
    Close(wasSeen, Sides());
}

void QualificationPopUp::ResetView() {
    if (LevelManager::Registered()) UpdateView(0);
}

void QualificationPopUp::StartAutoHide() {
    _hideHandle.Cancel();
    _hideHandle = After(AUTO_HIDE_DELAY, *this, [this] { Hide(); });
}

void QualificationPopUp::UpdateView(int value) {
    constexpr float BUMP = 0.1f, BUMP_DURATION = 0.05f;
    if (!LevelManager::IsNormalMode()) return;
    if (_hideHandle.IsActive() || !isShowing) StartAutoHide();
    if (!isShowing) Show();
    CancelTransition();
    Owner().SetPosition(inPosition->Owner().Position());
    GetCanvasGroup()->alpha = 1;

    const EliminationRaceManager& rounds = *EliminationRaceManager::Instance();
    const int target =
        rounds.QualificationEnded() ? rounds.EliminationScreenQualificationTarget() : rounds.QualificationTarget();
    ShowCount(*qualifiedCountText, value, _punchHandle);
    totalPlayersCountText->SetText(Format("/{0}", target));
    if (value >= 1) _punchHandle = Vibration::BumpScale(&qualifiedCountText->Owner(), BUMP, BUMP_DURATION);
    qualifiedText->SetText(rounds.GetQualifiedText(target));
}

void RemainPopUp::OnStart() {
    UIView::OnStart();
    EventBus::OnMainMenu.Add(this, &RemainPopUp::Reset);
}

TransitionParams RemainPopUp::Sides() const {
    return std::make_shared<UISidePopUpTransitionParams>(inPosition, outPosition);
}
void RemainPopUp::Show() { Open(true, Sides()); }
void RemainPopUp::Hide() { Close(true, Sides()); }

void RemainPopUp::UpdateView(int value, int qualifiedTarget) {
    constexpr float PUNCH = 0.5f, PUNCH_DURATION = 0.05f;
    ShowCount(*remainCountText, value, _punchHandle);
    _punchHandle = Vibration::BumpScale(&remainCountText->Owner(), PUNCH, PUNCH_DURATION);
    remainCountText->SetColor(value > qualifiedTarget ? redColorMaterial : greenColorMaterial);
    remainText->SetText(EliminationRaceManager::Instance()->GetQualifiedText(qualifiedTarget));
}

}  // namespace flumeway
