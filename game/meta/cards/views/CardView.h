// A card with its level, its count towards the next one, and the two ways to upgrade it: coins, or a video. It can also
// fly in and be put down as a card out of a pack. Templates: ui/cards/level-card, and level-strip in the skin shop.
#pragma once

#include "engine/interface/Label.h"
#include "engine/interface/PooledList.h"
#include "engine/interface/Selectable.h"
#include "game/foundation/motion/MotionGroup.h"
#include "game/meta/cards/CardData.h"
#include "game/ui/transitions/UITransition.h"

namespace flumeway {

class Grayscale;

class CardView : public engine::ListCell, public engine::PressGuard {
    COMPONENT_TYPE(CardView, engine::ListCell)

public:
    using Action = std::function<void()>;
    using Object = engine::Ref<engine::SceneObject>;
    using Rectangle = engine::Ref<engine::RectTransform>;

    struct PackRevealState {
        bool showState = true;  // with the bar that fills
        bool newCard = false;
        int cardCount = 0;
        int cardCountForLevelUp = 1;
        int duplicate = 1;  // copies that came at once
    };

    void SetData(const engine::Ref<engine::Object>& item) override;
    void SetCard(engine::Ref<CardData> card);  // none: it goes on showing the last, without following it
    void UpdateCardState();
    engine::Ref<CardData> Card() const { return _cardData; }
    bool RefusesPresses() const override;  // right after an upgrade, whose button may be gone under the finger
    Rectangle GetRectTransform() const { return engine::RectTransform::Of(Owner()); }

    void Callback_OnCardClicked();
    void Callback_OnUpgradeButtonClicked();
    void Callback_OnRVUpgradeButtonClicked();

    // Without their transition these two never call back.
    void RevealCard(Rectangle startRect, Rectangle endRect, Action callBack = nullptr);
    void PlaceCard(Rectangle startRect, Rectangle endRect, Action callBack = nullptr);
    void SetPackRevealState(const PackRevealState& state);
    void Show() { GetComponent<engine::CanvasGroup>()->alpha = 1; }
    void Hide() { GetComponent<engine::CanvasGroup>()->alpha = 0; }

protected:
    void OnStart() override;
    void OnDestroy() override { _motions.Kill(); }

private:
    void UpdateCard();
    void OnBalanceChanged(CurrencyType type, int change, Object origin);
    void PlayUpgradeFeedback();
    void FadeOverlay(const Action& callBack);

    engine::Ref<engine::Image> _previewImage, _progress;
    engine::Ref<engine::Label> _nameText, _levelText, _cardCount, _upgradeCost;
    Object _activeState, _selectedState, _lockedState, _upgradableState, _newNotification, _cardCountParent;
    engine::Ref<Grayscale> _cardGrayscale, _upgradeGrayscale;
    engine::Ref<engine::Button> _cardButton, _upgradeButton, _rvUpgradeButton;
    Object _upgradeParticles;  // a template

    // Out of a pack.
    engine::Ref<UITransition> _revealTransition, _placeTransition;
    Object _newTag, _progressFull;
    engine::Ref<engine::Image> _UpgradeIcon, _revealOverlay, _cardBgGlow;
    engine::Ref<engine::Label> _cardRevealedCount;

    engine::Ref<CardData> _cardData;
    engine::EventToken following;  // of the card's changes
    double upgradedAt = -1;        // unscaled seconds
    std::string levelCaption;      // keeps its room: a scrolling list asks for no memory
    std::string levelPattern, captionLanguage;
    MotionGroup _motions;
};

}  // namespace flumeway
