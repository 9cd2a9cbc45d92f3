/*
 * Runs the chest room on screen, from waiting for a free moment to the rewards after it closes.
 * OpenWhenClear loads the popup, hands the panel its source and opens it; opening calls Show,
 * which starts a visit. A chest click spends a key through the visit and passes the prize to the
 * clicked slot, whose completion callback refreshes the buttons. `visit` marks the room as open:
 * Show fills it, Hide empties it, and handlers that may be called late test it first. The source
 * must be assigned before opening, because Show consumes it.
 */
#include "game/meta/shop/chests/ChestRoomPopup.h"

#include "engine/core/Random.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/ShopRecords.h"
#include "game/meta/cards/packs/CardPackManager.h"
#include "game/meta/cards/packs/CardPackScreen.h"
#include "game/meta/shop/chests/ChestRoomManager.h"
#include "game/meta/shop/chests/ChestroomController.h"
#include "game/meta/shop/store/ShopViews.h"
#include "game/presentation/audio/HapticManager.h"
#include "game/presentation/audio/SoundEffect.h"
#include "game/sdk/TolvexBrume.h"
#include "game/services/AdsController.h"
#include "game/ui/ShowPart.h"
#include "game/ui/animation/PartMotions.h"
#include "game/ui/animation/ScaleTweens.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

FIELDS(ChestroomPanel, _chestroomSlots, _keyImages, _backButton, _bestReward, _noThanksButton, _rvButton, claimButton,
       _gridBody, _keysRewardedParticles, keysParent, cardPackBestRewardQuantityText)
METHODS(ChestroomPanel, OnRVPressed, OnExitPressed)
FIELDS(ChestRoomPopup, chestRoomPanelHybrid)

static constexpr std::string_view MoreKeysPlacement = "RV_Chestroom_MoreKeys";

void ChestroomPanel::Show() {
    constexpr float GRID_SCALE_DURATION = 0.35f, GRID_SCALE_DELAY = 0.35f, FirstChestDelay = 0.8f,
                    ChestInterval = 0.07f;
    const ChestroomController& keys = *ChestroomController::Instance();
    // The source is taken once and reset to UNKNOWN, so a later Show without AssignOpenSource is
    // not counted under the old one.
    visit.emplace(std::exchange(_pendingOpenSource, EChestRoomOpenSource::UNKNOWN), int(_chestroomSlots.size()));
    chestsOpening = 0;
    areKeysAppearing = false;
    _motions.Complete();
    cardPackBestRewardQuantityText->SetText(std::to_string(keys.GetChestroomChestCardPackCardQuantity()));
    ShowPart(_bestReward, true);
    ShowPart(_keysRewardedParticles, false);
    HideButtons();
    // Icons light from the front: with two keys, icons 0 and 1 are on and icon 2 is off.
    for (size_t i = 0; i < _keyImages.size(); ++i) _keyImages[i]->SetEnabled(int(i) < keys.KeysCount());
    RefreshButtons();
    // Chests come in one after another: the first at 0.8 s, the second at 0.87 s, a ninth at 1.36
    // s.
    for (size_t i = 0; i < _chestroomSlots.size(); ++i)
        _chestroomSlots[i]->Initialize(FirstChestDelay + ChestInterval * float(i),
                                       [this](ChestroomSlot& slot) { OnChestClicked(slot); });
    _motions.Track(ScaleIn(*_gridBody, GRID_SCALE_DURATION).Ease(Ease::OutBack).Delay(GRID_SCALE_DELAY).Start());
    // Old routines stop before the new one starts, so repeated Shows never leave two shake loops
    // running.
    StopAllRoutines();
    StartRoutine(RandomShake());
}

void ChestroomPanel::RefreshButtons() {
    // While a chest is opening the buttons wait; the last completion brings the count to 0 and
    // calls this again.
    if (!visit || chestsOpening > 0) return;
    const bool canPick = visit->CanPick();
    ShowPart(keysParent, canPick);
    // There are three cases. With a key and a closed chest, only the key row shows. With no pick
    // and fewer than three closed chests, the claim button shows. Otherwise the video is offered:
    // nine chests and three spent keys leave six closed, so it appears.
    if (canPick) {
        HideButtons();
    } else if (!visit->OffersRefill()) {
        ShowButtonAnimation(claimButton, 0, Ease::OutSine);
    } else {
        ShowButtonAnimation(_rvButton, 0, Ease::OutBack);
        // The ways out wait for NoThanksDelay, while the video button starts at once.
        for (const Part& way : {_noThanksButton, _backButton})
            ShowButtonAnimation(way, ChestroomController::Instance()->Config->NoThanksDelay, Ease::OutBack);
        TolvexBrume::OnRewardedVideoButtonShown(MoreKeysPlacement);
    }
}

void ChestroomPanel::HideButtons() {
    for (const Part& button : {_backButton, _noThanksButton, _rvButton, claimButton}) ShowPart(button, false);
}

void ChestroomPanel::ShowButtonAnimation(Part button, float delay, Ease ease) {
    constexpr float BUTTON_SCALE_DURATION = 0.35f;
    // A button already on screen is left alone, so repeated refreshes do not restart its
    // animation. Parts that may be none are skipped here too.
    if (!button || button->IsActive()) return;
    button->SetActive(true);
    _motions.Track(ScaleIn(*button, BUTTON_SCALE_DURATION).Ease(ease).Delay(delay).Start());
}

void ChestroomPanel::OnChestClicked(ChestroomSlot& slot) {
    // Unless the remote setting allows several openings at once, a click is dropped while a chest
    // opens or new keys are still flying in.
    const bool isBusy = chestsOpening > 0 || areKeysAppearing;
    if (!visit || !visit->CanPick() ||
        (isBusy && !FeatureManager::Configuration().Chestroom.Config().OpenMultipleChestsAtTheSameTime))
        return;
    const ChestroomController& keys = *ChestroomController::Instance();
    // The last lit icon pays: with three keys it is icon 2. CanPick has ensured at least one key,
    // so the index cannot go below 0, and it is read before SpendKey lowers the count.
    Image& icon = *_keyImages.at(size_t(keys.KeysCount() - 1));
    // Copied while the icon is still enabled, so that the copy is visible in flight. The slot
    // destroys it on arrival.
    SceneObject& key = Copy(icon.Owner(), icon.Owner().Parent().Get());
    icon.SetEnabled(false);
    ++chestsOpening;
    slot.Redeem(visit->SpendKey(), &key, *keys.Config, [this] {
        // Held at 0 because Show resets the count, and a completion that comes after that would
        // make it negative.
        chestsOpening = std::max(0, chestsOpening - 1);
        RefreshButtons();
    });
}

Routine ChestroomPanel::RandomShake() {
    constexpr float Interval = 4;
    while (true) {
        co_await Seconds(Interval);
        // A copy is filtered, so the panel's own list keeps its opened chests. The loop ends once
        // none is closed.
        std::vector<Ref<ChestroomSlot>> closed = _chestroomSlots;
        std::erase_if(closed, [](const Ref<ChestroomSlot>& slot) { return slot->Reedemed(); });
        if (closed.empty()) co_return;
        closed[size_t(Random::Range(0, int(closed.size())))]->ShakeAnimation();
    }
}

void ChestroomPanel::OnRVPressed() {
    AdsController::Instance()->ShowRewarded(
        [self = Ref<ChestroomPanel>(this)](bool success) {
            if (self) self->OnUserRewarded(success);
        },
        MoreKeysPlacement);
}

void ChestroomPanel::OnUserRewarded(bool success) {
    // The room was closed before the video answered. The keys go straight to the controller, since
    // there is no visit to refill.
    if (success && !visit) return ChestroomController::Instance()->FillUp();  // for the next one
    if (success) {
        visit->Refill();
        RevealKeys();
    }
    RefreshButtons();
}

void ChestroomPanel::RevealKeys() {
    constexpr float KEY_REVEAL_DURATION = 0.35f, KEY_REVEAL_START_SCALE = 5, KEY_REVEAL_INTERVAL = 0.07f,
                    KEY_REVEAL_BASE_DELAY = 0.5f, CHEST_OPENING_UNLOCK_DELAY = 0.35f;
    _motions.Complete();
    areKeysAppearing = true;
    // Switched off first, so that switching on takes effect even if an earlier refill left the
    // particles active.
    ShowPart(_keysRewardedParticles, false);
    ShowPart(_keysRewardedParticles, true);
    float delay = KEY_REVEAL_BASE_DELAY;
    // Every icon is revealed, as a refill brings the keys up to the cap. With three icons the
    // delays are 0.5, 0.57 and 0.64 s.
    for (size_t i = 0; i < _keyImages.size(); ++i) {
        const Ref<Image> icon = _keyImages[i];
        delay = KEY_REVEAL_BASE_DELAY + KEY_REVEAL_INTERVAL * float(i);
        icon->SetAlpha(0);
        icon->SetEnabled(true);
        _motions.Track(PartMotions::Scale(&icon->Owner(), Vector3::One() * KEY_REVEAL_START_SCALE, Vector3::One(),
                                          KEY_REVEAL_DURATION)
                           .Ease(Ease::OutBounce)
                           .Delay(delay)
                           .Start());
        _motions.Track(PartMotions::Fade(icon, 0, 1, KEY_REVEAL_DURATION).Delay(delay).Start());
        After(delay, *this, [] {
            SoundEffect::PlayKeySpawn();
            HapticManager::Apply(HapticEvent::PlayerLanded);
        });
    }
    // `delay` still holds the last icon's value, so with three icons clicks are accepted again
    // after 0.64 + 0.35 = 0.99 s.
    After(delay + CHEST_OPENING_UNLOCK_DELAY, *this, [this] { areKeysAppearing = false; });
}

void ChestroomPanel::OnExitPressed() {
    if (visit) Hide(visit->GetButtonCloseReason());
}

void ChestroomPanel::Hide(EChestRoomClosedBy closedBy) {
    if (!visit) return;
    // The visit is emptied before the popup closes, so the Hide that OnClosed calls finds none and
    // returns. Packs are therefore given out once per visit.
    const std::vector<int> packs = std::exchange(visit, std::nullopt)->End(closedBy);
    StopAllRoutines();
    FindAbove<ChestRoomPopup>()->UIPopup::Close();
    GiveRewardsBeforeClosing(packs);
    ChestRoomManager::Instance()->OnReadyToRace();
}

void ChestroomPanel::GiveRewardsBeforeClosing(const std::vector<int>& packs) {
    // Taken out before it is called, so it runs for one closing only, and an action set while it
    // runs is not wiped.
    const std::function<void()> then = std::exchange(closeCallbackOverride, nullptr);
    if (packs.empty() && then) then();
    for (const int entry : packs) {
        std::function<void()> afterPack;
        // Only the last pack carries the follow-up. With entries 4 and 7, pack 4 gets an empty
        // function and pack 7 gets the override or the main menu. The test compares values, so
        // entries must differ from each other.
        if (entry == packs.back()) afterPack = then ? then : &ShopViews::GoToMainMenu;
        CardPackManager::Instance()->OpenOwedCardPack(entry, afterPack);
    }
}

void ChestRoomPopup::Open(bool useTransition, TransitionParams transitionParams) {
    UIPopup::Open(useTransition, std::move(transitionParams));
    chestRoomPanelHybrid->Show();
}

void ChestRoomPopup::OnClosed() {
    UIPopup::OnClosed();
    chestRoomPanelHybrid->Hide(EChestRoomClosedBy::PROGRAMMATIC);  // where something else has closed it
}

bool ChestRoomPopupPresenter::IsClear() {
    const Ref<UIManager> views = UIManager::Registered();
    // Without a registered UIManager the screen counts as not clear, so the caller keeps waiting.
    return views && !views->CurrentPopup() && !ViewAs<CardPackScreen>(views->CurrentScreen());
}

Routine ChestRoomPopupPresenter::OpenWhenClear(EChestRoomOpenSource source,
                                               std::function<void(Ref<ChestRoomPopup>)> onOpened) {
    constexpr float MaxWaitSeconds = 8, PollSeconds = 0.25f;
    // Polls four times a second, up to 32 times, then goes on even if the screen is still taken.
    for (float waited = 0; !IsClear() && waited < MaxWaitSeconds; waited += PollSeconds) co_await Seconds(PollSeconds);
    const Task<Ref<ChestRoomPopup>> load = PopupManager::Instance()->PreloadPopupAsync<ChestRoomPopup>();
    const Task<Ending::State> loaded = Outcome(load);
    co_await loaded;
    Ref<ChestRoomPopup> popup = load.Succeeded() ? load.Result() : nullptr;
    // Read after both waits, because keys may have been spent in the meantime.
    const bool isDue = ChestroomController::Instance()->KeysCount() >=
                       ChestroomController::MaxKeys;  // a second request may have waited
    if (!isDue || (popup && popup->IsActiveAndEnabled())) popup = nullptr;
    try {
        if (popup) {
            popup->SetShowCallback(nullptr);
            popup->chestRoomPanelHybrid->AssignOpenSource(source);
            UIManager::Instance()->OpenPopup(Ref<UIPopup>(popup));
        }
    } catch (...) {
        TolvexBrume::LogException(std::current_exception());
        // Takes the source back, so that a later opening does not report it. `popup` is set here,
        // since the try block does nothing without one.
        popup->chestRoomPanelHybrid->AssignOpenSource(EChestRoomOpenSource::UNKNOWN);
        popup = nullptr;
    }
    // Called in either case, with none if the room was not due, was already open, or failed to
    // load or open.
    if (onOpened) onOpened(popup);
}

}  // namespace flumeway
