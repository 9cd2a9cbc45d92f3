// One power card: on offer with its price below it, or learned with its level there. It moves while the game is paused.
#pragma once

#include "engine/interface/Canvas.h"
#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "engine/interface/Layout.h"
#include "engine/interface/ScrollView.h"
#include "engine/interface/Selectable.h"
#include "game/features/powertiers/cards/PowerCard.h"
#include "game/foundation/motion/MotionGroup.h"

namespace flumeway {

struct PowerCardFace {  // what a card shows
    std::string tag;
    engine::Color color;
    std::string title;
    std::string description;
    engine::Ref<engine::Sprite> icon;
};

class PowerCardView : public engine::Component {
    COMPONENT_TYPE(PowerCardView, engine::Component)

public:
    static constexpr float AppearSeconds = 0.43f;
    static constexpr float PickSeconds = 0.4f;

    engine::Ref<engine::Image> body;
    engine::Ref<engine::CanvasGroup> bodyGroup;
    engine::Ref<engine::Image> titleBand;
    engine::Ref<engine::Image> rarityTag;
    engine::Ref<engine::Label> rarityText;
    engine::Ref<engine::Label> titleText;
    engine::Ref<engine::Label> descriptionText;
    engine::Ref<engine::Image> icon;
    engine::Ref<engine::SceneObject> pricePop;  // holds the button
    engine::Ref<engine::Button> priceButton;
    engine::Ref<engine::SceneObject> buyFace;
    engine::Ref<engine::Label> buyText;
    engine::Ref<engine::Label> costText;
    engine::Ref<engine::Image> currencyIcon;
    engine::Ref<engine::SceneObject> rvFace;
    engine::Ref<engine::Label> rvText;
    engine::Ref<engine::SceneObject> freeFace;
    engine::Ref<engine::Label> freeText;
    std::vector<engine::Ref<engine::Sprite>> priceButtonSprites;  // by PowerCardCurrency, as the next
    std::vector<engine::Ref<engine::Sprite>> priceIconSprites;
    engine::Ref<engine::Sprite> freeButtonSprite;

    const std::string& CardId() const { return cardId; }  // empty while it shows none
    PowerCardCurrency GetCurrency() const { return currency; }

    void Show(const PowerCard& card, const PowerCardFace& face);
    void ShowPrice(std::string label, bool isFree, bool isGreyed);
    void ShowAsLearned(std::string levelText);
    void Hide();

    void HideUntilAppear();
    void PlayAppear(float delay);
    void PlayPicked();
    void PlayDismissed();

protected:
    void OnDisable() override { ResetMotion(); }

private:
    void ResetMotion();
    void Play(engine::Tween motion, engine::Ease ease, float delay = 0) {
        motions.Track(motion.Ease(ease).Delay(delay).Unscaled().Start());
    }

    std::string cardId;
    PowerCardCurrency currency{};
    engine::Ref<engine::Image> levelTag;
    MotionGroup motions;
};

// The learned cards in three columns that scroll. It is made in the place of another rectangle, with small copies of a
// card view. While they are few, the page that holds it closes up round them.
class LearnedPowersGrid {
public:
    LearnedPowersGrid(const engine::RectTransform& area, const PowerCardView& model);

    void Show(size_t count, const std::function<void(PowerCardView& view, size_t index)>& fill);  // hidden for none

private:
    void FitPage(float heightOfCards) const;

    engine::Ref<engine::ScrollView> scroll;
    engine::Ref<engine::GridLayoutGroup> grid;
    engine::Ref<const PowerCardView> model;
    engine::Ref<engine::RectTransform> page;
    engine::Vector2 pageMin, pageMax;  // its offsets at its full height
    std::vector<engine::Ref<PowerCardView>> views;
};

}  // namespace flumeway
