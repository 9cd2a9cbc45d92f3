// A card in the frame of its rarity: owned, or locked with the way to get it. A tap puts it on, tries it on, or offers
// it for gems. On the pack screen it comes masked and is revealed.
//
//     view->SetCardUnlockedPreview(card);     // as a reward, on any screen
//
// Templates: ui/cards/card only shows, ui/cards/shop-card has every state.
#pragma once

#include "engine/interface/Mask.h"
#include "engine/interface/PooledList.h"
#include "engine/interface/Selectable.h"
#include "game/foundation/motion/MotionGroup.h"
#include "game/meta/cards/views/RarityStateView.h"

namespace flumeway {

class Grayscale;

class RarityCardView : public engine::ListCell {
    COMPONENT_TYPE(RarityCardView, engine::ListCell)

public:
    using Action = std::function<void()>;
    using Object = engine::Ref<engine::SceneObject>;

    void SetData(const engine::Ref<engine::Object>& item) override;
    void SetCard(engine::Ref<CardData> card, CardDropType dropType = CardDropType::Free);  // and follows it
    void SetCardUnlockedPreview(engine::Ref<CardData> card);  // as if owned, whatever becomes of it
    void SetForceNamedFrame(bool isForced) { _forceNamedFrame = isForced; }
    void UpdateCardState();
    engine::Ref<CardData> Card() const { return _cardData; }
    CardDropType DropType() const { return dropType; }
    engine::Ref<engine::RectTransform> GetRectTransform() const { return engine::RectTransform::Of(Owner()); }

    void Callback_OnCardClicked();
    void SetCustomClickCallback(Action callback, bool disableAfterClick);

    // Buying takes two taps. The whole game shows one confirmation at a time.
    void ShowConfirmPurchaseButton();
    void HideConfirmPurchaseButton();
    static void HideActiveConfirmPurchaseButton();

    // The reveal. When an item pops, or is skipped, it credits that entry of OwedRewards.
    void SetMaskMode(int owedEntry);
    void Reveal(bool isBonus);                  // once for each mask; a bonus is not credited
    void WhenRevealPopComplete(Action action);  // at once, when it is; the last one given counts
    void CompleteRevealPopForSkip();            // without sound and sparkle, and without that action
    void SettleRevealPopVisuals();
    void AddVFX(const Object& effect);

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    enum class LockedLook { SlingshotReward, EventOnly, MissionProgress, GemPurchase, Plain };

    void ShowUnlocked();
    void ShowLocked();
    LockedLook ChooseLockedLook() const;
    bool IsInfoOnlyLockedCard() const;
    void ShowSelected(bool isSelected);
    void PlaceSilhouette(bool isAboveGoal);
    void StopFollowing();
    void OnCustomActionClicked();

    void OnPurchaseButtonClicked();
    void AttemptPurchase();
    bool IsConfirming() const;
    void EnsurePurchasePriceBar();
    void SyncPurchasePriceBar(bool isShown);

    void Pop();
    void ApplyRevealedState(bool withFeedback);
    void NotifyRevealPopComplete();

    // In every template.
    engine::Ref<engine::Image> _previewImage;
    engine::Ref<engine::Image> _lockedStetePreviewImage;  // the silhouette
    engine::Ref<engine::Image> _cardTypeImage;            // its parent grows with the pop
    engine::Ref<RarityStateView> _rarityStateView;
    engine::Ref<Grayscale> _cardGrayscale;
    engine::Ref<engine::Button> _cardButton, _customActionButton;
    Object _fxHolder;
    bool _useTypeIcon = true;

    // In those that show a card's state.
    engine::Ref<engine::Image> _largePreviewImage;  // in a frame without a name
    std::vector<Object> _selectedStates;
    Object _lockedState, _eventOnlyLockedState, _missionsOnlyLockedState;
    engine::Ref<engine::Label> _lockedStateText, _newLockedTitle;
    Object _skinMissionProgressState, _missionFillerBar, _timerIcon;
    engine::Ref<engine::Image> _skinMissionProgressFill;
    engine::Ref<engine::Label> _missionAmount, _missionDescrption, _slingMissionDescrption;
    Object _goalHaze;  // behind a goal's words
    Object _purchaseInfo;
    engine::Ref<engine::Button> _purchaseButton, _confirmPurchaseButton;
    engine::Ref<engine::Label> _purchasePriceAmount;

    engine::Ref<CardData> _cardData;
    engine::EventToken following;
    CardDropType dropType = CardDropType::None;
    bool _forceNamedFrame = false;
    Action _clickCallback;
    bool _disableAfterClick = false;

    MotionGroup _confirmAppearMotions;
    engine::Vector3 _confirmPurchaseOriginalScale = engine::Vector3::One();
    engine::Ref<engine::RectMask> _purchasePriceBarRectMask;
    engine::Ref<engine::Image> _purchasePriceBarImage;

    MotionGroup _revealMotions;
    Action _onRevealPopComplete;
    int revealEntry = 0;
    bool _isInRevealSequence = false;
    bool _revealed = false;
    bool _revealIsBonus = false;
    bool _revealPopComplete = false;
};

}  // namespace flumeway
