// The page of the power levels: how far the player has come, the cards of the next level, and the learned ones.
// PowerLevelShop decides and pays.
#pragma once

#include "engine/async/Routine.h"
#include "game/features/powertiers/progress/PowerLevelProgress.h"
#include "game/features/powertiers/ui/PowerCardView.h"
#include "game/features/powertiers/ui/PowerLevelBar.h"
#include "game/foundation/CurrencyType.h"

namespace flumeway {

class PanelToast;
class PowerSparkleBurst;

class PowerLevelPanel : public engine::Component {
    COMPONENT_TYPE(PowerLevelPanel, engine::Component)

public:
    engine::Ref<engine::Label> levelText;
    engine::Ref<engine::Image> levelFill;
    engine::Ref<engine::Label> levelProgressText;
    engine::Ref<engine::Label> subtitleText;
    std::vector<engine::Ref<PowerCardView>> cards;  // in one row, which keeps a single one in its middle
    engine::Ref<engine::SceneObject> summit;        // in their place once every level is learned
    engine::Ref<PowerSparkleBurst> sparkles;
    engine::Ref<engine::Button> learnedButton;
    engine::Ref<engine::SceneObject> learnedOverlay;
    engine::Ref<engine::Label> learnedTitleText;
    engine::Ref<engine::Label> learnedListText;  // the grid takes its place
    engine::Ref<PanelToast> toast;
    std::vector<engine::Color> rarityColors{
        {0.004f, 0.718f, 0}, {0.004f, 0.392f, 0.914f}, {0.992f, 0.502f, 0.118f}, {0.95f, 0.78f, 0.1f}};
    engine::Color unlockCardColor{0.549f, 0.302f, 0.902f};

    void Refresh();
    void OnLearnedClicked();
    void OnLearnedCloseClicked() { learnedOverlay->SetActive(false); }

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;

private:
    PowerCardFace FaceOf(const PowerCard& card) const;
    void ShowCards(const PowerLevelOffer& offer);
    void FitCards();
    void OnCurrencyBalanceChanged(CurrencyType type, int amount, engine::Ref<engine::SceneObject> origin);
    void OnCardClicked(engine::Ref<PowerCardView> view);
    void WatchVideo(engine::Ref<PowerCardView> view);
    void EndPurchase(PowerCardView& view, bool isBought);
    engine::Routine PlayPick(engine::Ref<PowerCardView> picked);
    engine::Routine PresentOffer();  // after the popup of a tier that was just unlocked
    engine::Routine ShowUnlockPopup();

    PowerLevelBar levelBar{levelFill, levelProgressText};
    std::optional<LearnedPowersGrid> _learnedGrid;
    std::optional<PowerCard> _pendingUnlockCard;  // outlasts the page's closing
    engine::RoutineHandle animation;              // taps wait for it
    bool _isHoldingCards = false;                 // the old offer stays while it is being bought
    bool _isRvShowing = false;
    bool _wasRvLoaded = false;
    double _nextRvCheckTime = 0;  // unscaled seconds
};

}  // namespace flumeway
