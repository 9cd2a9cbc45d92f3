/*
 * Builds a card for each cup, keeps the cards in step with CupManager and scrolls to the current
 * one. Both OnStart and Open build the list if it is still empty, so either may come first. Later
 * changes refresh the cards in place, while a new initialization of the manager rebuilds them all.
 * _cupViews has the order of the manager's cups, and an index into one serves for the other.
 */
#include "game/meta/cups/screens/CupScreen.h"

#include "game/foundation/interface/InterfaceComponents.h"
#include "game/foundation/interface/InterfaceHelpers.h"
#include "game/foundation/interface/ScrollRectExtensions.h"
#include "game/foundation/texts/Translate.h"
#include "game/meta/cups/cups/CupManager.h"
#include "game/meta/cups/screens/CupHUD.h"
#include "game/meta/cups/skyline/SkylineCupRuntime.h"
#include "game/meta/cups/worlds/WorldManager.h"
#include "game/meta/shop/menu/MainMenuScreen.h"
#include "game/presentation/camera/CameraController.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/ui/navigation/NavigationBar.h"

namespace flumeway {

using namespace engine;

FIELDS(CupView, _worldImage, _cupTitle, _activeState, _completedState, _lockedState, _reward, _cupButton, _progressView,
       _playersTop, _playerProfileAnchor, _grayscale, _contentDescText)
METHODS(CupView, Callback_OnCupButtonClicked)
FIELDS(CupScreen, _cupViewPrefab, _scrollRect, _playerProfileView)
METHODS(CupScreen, Callback_OnBackButtonClicked)

// A card.

void CupView::SetCup(const CupData& cup, int playersPercent) {
    // What stays the same for the life of the card is set here; the rest is left to UpdateCup,
    // which also runs alone at each change.
    _cupTitle->SetText(CupHUD::Title(cup, true));
    LoadWorldImageWhenReady(SkylineCupRuntime::CupWorldId(cup), CancelToken::LifeOf(*this));
    _progressView->Initialize(cup.Settings.levels, cup.GetProgress());
    _contentDescText->SetText(Translate("TOP_PERCENTAGE_OF_PLAYERS", playersPercent));
    UpdateCup(cup);
}

void CupView::UpdateCup(const CupData& cup) {
    // Each refresh switches the button off. Select must therefore come after it, and only for the
    // current cup.
    _cupButton->SetInteractable(false);
    _progressView->UpdateProgress(cup.Settings.levels, cup.GetProgress());
    // The active part depends on completion alone, so a cup that is neither completed nor unlocked
    // shows the active and the locked part together.
    _activeState->SetActive(!cup.IsCompleted());
    _completedState->SetActive(cup.IsCompleted());
    _lockedState->SetActive(!cup.IsUnlocked());
    _playersTop->SetActive(cup.IsUnlocked());
    _reward->SetActive(cup.IsUnlocked() && !cup.IsCompleted());
    if (cup.IsUnlocked()) _grayscale->Revert();
    else _grayscale->Apply();
    UpdateRewardPosition(CancelToken::LifeOf(*this));
}

void CupView::Select(SceneObject& profileBadge) {
    _cupButton->SetInteractable(true);
    profileBadge.SetParent(_playerProfileAnchor.Get(), false);
    profileBadge.SetLocalPosition({});
}

// The id is taken by value, because the coroutine goes on after the caller's string is gone.
Task<> CupView::LoadWorldImageWhenReady(std::string worldId, CancelToken) {
    const Task<Ref<Sprite>> load = WorldManager::Instance()->GetWorldImageAsync(worldId);
    const Ref<Sprite> picture = co_await load;
    _worldImage->SetSprite(picture);
}

Task<> CupView::UpdateRewardPosition(CancelToken) {
    constexpr Vector3 Offset{50, 10, 0};  // units of the canvas
    // The dot's position is read one frame after the progress was updated, not in the same call.
    // It is then brought into the space of the reward's parent: a dot at (200, 0, 0) there puts
    // the reward at (250, 10, 0).
    co_await NextFrame();
    _reward->SetLocalPosition(_reward->Parent()->ToLocal(_progressView->GetLastDotPosition()) + Offset);
}

void CupView::Callback_OnCupButtonClicked() {
    NavigationBar::Instance()->OpenTab<MainMenuScreen>();
    GameManager::Instance()->GameStartFromMainMenuBtn();
}

// The list.

int CupScreen::PlayersPercent(int cupIndex, int cupCount) {
    // Falls evenly from the first cup to the last: four cups give 70, 47, 24 and 1. The Max keeps
    // a single cup from dividing by zero; it gets 70.
    constexpr float OfFirst = 70, OfLast = 1;
    return RoundToInt(Lerp(OfFirst, OfLast, float(cupIndex) / float(Max(1, cupCount - 1))));
}

void CupScreen::OnStart() {
    UIScreen::OnStart();
    if (_cupViews.empty()) Initialize();
    CupManager& cups = *CupManager::Instance();
    cups.OnInitialized.Add(this, &CupScreen::Initialize);
    cups.OnCupChanged.Add(this, &CupScreen::OnCupChanged);
    cups.OnCupUnlocked.Add(this, &CupScreen::OnCupChanged);
}

void CupScreen::Initialize() {
    _playerProfileView->SetParent(&Owner(), false);  // else it would go with its card
    // The list is emptied before the cards are destroyed, so it never holds one that is on its way
    // out.
    for (const Ref<CupView>& view : std::exchange(_cupViews, {})) Destroy(&view->Owner());
    const CupManager& cups = *CupManager::Instance();
    for (const CupData& cup : cups.Cups()) {
        CupView& view = CopyOf(*_cupViewPrefab, &_scrollRect->content->Owner());
        // Each new card goes before the earlier ones, which turns the order round: the last cup
        // ends up first among the siblings.
        view.Owner().SetAsFirstSibling();
        // The size before the push is the index of this cup.
        view.SetCup(cup, PlayersPercent(int(_cupViews.size()), cups.CupCount()));
        _cupViews.push_back(&view);
    }
    UpdateView();
}

void CupScreen::UpdateView() {
    const CupManager& cups = *CupManager::Instance();
    // After the manager's list has changed in length, the cards no longer match it by index;
    // Initialize has to rebuild them first.
    if (_cupViews.size() != cups.Cups().size()) return;
    for (size_t i = 0; i < _cupViews.size(); ++i) _cupViews[i]->UpdateCup(cups.Cups()[i]);
    _cupViews[size_t(cups.CurrentCupIndex())]->Select(*_playerProfileView);
}

void CupScreen::Open(bool useTransition, TransitionParams transitionParams) {
    UIScreen::Open(useTransition, std::move(transitionParams));
    if (_cupViews.empty()) Initialize();
    else UpdateView();
    FocusOnCurrentCup(CancelToken::LifeOf(*this));
}

void CupScreen::OnOpened() {
    UIScreen::OnOpened();
    CameraController::Instance()->SetCameraActive(true);
}

Task<> CupScreen::FocusOnCurrentCup(CancelToken) {
    // The scroll waits a frame after the cards were built or refreshed. The index is read and
    // checked after the wait, since the list may have changed meanwhile.
    co_await NextFrame();
    const size_t current = size_t(CupManager::Instance()->CurrentCupIndex());
    if (current < _cupViews.size())
        ScrollRectExtensions::FocusOnItem(_scrollRect, *RectTransform::Of(_cupViews[current]->Owner()));
}

void CupScreen::OpenWithoutNavBar() {
    constexpr float FADE_DURATION = 0.25f;
    RectTransform::Of(Owner())->SetAnchoredPosition({});
    const Ref<CanvasGroup> group = GetCanvasGroup();
    // Starts from the alpha that the group has now, so a group at 0.5 also takes the full quarter
    // of a second to reach 1.
    Tween(group->alpha, 1.0f, FADE_DURATION, [group](float alpha) { group->alpha = alpha; }).Link(group).Start();
}

void CupScreen::Callback_OnBackButtonClicked() { NavigationBar::Instance()->OpenTab<MainMenuScreen>(); }

}  // namespace flumeway
