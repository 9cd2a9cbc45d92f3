// The chest room: nine chests, a key for each that is opened, and three more keys for a video. Currencies are credited
// as the chests open; packs are opened when the room closes.
#pragma once

#include "game/meta/shop/chests/ChestroomSlot.h"
#include "game/ui/views/UIView.h"

namespace flumeway {

class ChestroomPanel : public engine::Component {
    COMPONENT_TYPE(ChestroomPanel, engine::Component)
public:
    using Part = engine::Ref<engine::SceneObject>;

    void AssignOpenSource(EChestRoomOpenSource source) { _pendingOpenSource = source; }
    // Runs once when the room has closed and its packs are opened, in place of going to the main menu.
    void OverrideCloseAfterRewardsAction(std::function<void()> action) { closeCallbackOverride = std::move(action); }

    void Show();
    void Hide(EChestRoomClosedBy closedBy);
    void OnRVPressed();
    void OnExitPressed();

private:
    void RefreshButtons();
    void HideButtons();
    void ShowButtonAnimation(Part button, float delay, engine::Ease ease);
    void OnChestClicked(ChestroomSlot& slot);
    void OnUserRewarded(bool success);
    void RevealKeys();
    void GiveRewardsBeforeClosing(const std::vector<int>& packs);
    engine::Routine RandomShake();

    std::vector<engine::Ref<ChestroomSlot>> _chestroomSlots;
    std::vector<engine::Ref<engine::Image>> _keyImages;
    Part _noThanksButton, _rvButton, claimButton, _gridBody, _keysRewardedParticles, keysParent;
    Part _backButton, _bestReward;  // each may be none
    engine::Ref<engine::Label> cardPackBestRewardQuantityText;

    std::optional<ChestRoomVisit> visit;
    EChestRoomOpenSource _pendingOpenSource = EChestRoomOpenSource::UNKNOWN;
    std::function<void()> closeCallbackOverride;
    int chestsOpening = 0;
    bool areKeysAppearing = false;
    MotionGroup _motions;
};

class ChestRoomPopup : public UIPopup {
    COMPONENT_TYPE(ChestRoomPopup, UIPopup)
public:
    engine::Ref<ChestroomPanel> chestRoomPanelHybrid;

    void Open(bool useTransition, TransitionParams transitionParams = nullptr) override;
    void OverrideCloseAfterRewardsAction(std::function<void()> onClose) const {
        chestRoomPanelHybrid->OverrideCloseAfterRewardsAction(std::move(onClose));
    }

protected:
    void OnClosed() override;
};

struct ChestRoomPopupPresenter {
    static bool IsClear();  // neither a popup nor a pack is shown
    // Waits for that, but not for ever. `onOpened` gets none where the room cannot be opened.
    static engine::Routine OpenWhenClear(EChestRoomOpenSource source,
                                         std::function<void(engine::Ref<ChestRoomPopup>)> onOpened);
};

}  // namespace flumeway
