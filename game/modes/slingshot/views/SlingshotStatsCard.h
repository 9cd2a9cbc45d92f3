// One upgrade: its value, its level, the way to the next milestone, and a button that buys the next level for coins or
// for a video.
#pragma once

#include "engine/async/Tween.h"
#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "engine/interface/Selectable.h"
#include "engine/picture/Animator.h"
#include "engine/scene/Component.h"
#include "game/foundation/CurrencyType.h"

namespace flumeway {

class SlingshotStat;

class SlingshotStatsCard : public engine::Component {
    COMPONENT_TYPE(SlingshotStatsCard, engine::Component)

public:
    // Raised after a purchase or a watched video made through this card, not for other changes of
    // the level.
    engine::Event<> onUpgraded;

    void Setup(SlingshotStat& stat);  // which outlives the card
    void ApplySlingCoinStatIcon() { _statIcon->SetSprite(_slingCoinIconImage); }
    void RefreshAvailability();
    // Needs Setup first, as do the other two refreshes and OnClick.
    void Refresh();
    void RefreshAll();
    void OnClick();

protected:
    void OnEnable() override;

private:
    void OnBalanceChanged(CurrencyType type, int change, engine::Ref<engine::SceneObject> origin);
    void OnLevelChanged(bool isMilestone);
    void SetupMilestoneVisuals();
    void RefreshCostText();
    void RequestRvUpgrade();
    void OnRvWatched(bool success);
    void ShowUpgraded();

    engine::Ref<engine::Image> _statIcon;
    engine::Ref<engine::Label> _curretStatValueText, _statTitleText, _levelText, _costText;
    // Put directly before the value in its label.
    std::string _valuePrefix;
    engine::Ref<engine::Button> _upgradeButton;
    engine::Ref<engine::Image> _upgradeButtonBackground, _currencyIcon;
    engine::Ref<engine::Sprite> _regularCoinIconImage, _slingCoinIconImage, _rvIconImage;
    // For a level that can be bought and for a video; the grey look comes from the button's own
    // disabled sprite.
    engine::Ref<engine::Sprite> _regularButtonImage, _rvButtonImage;
    engine::Ref<engine::Image> _mileStoneFill;
    // Placed in list order from left to right. Those beyond the milestone's level count are
    // hidden.
    std::vector<engine::Ref<engine::RectTransform>> _milestoneSeparators;

    // Null until Setup, and not owned: the card only listens to it.
    SlingshotStat* _stat = nullptr;
    bool _isRvRequested = false;
    // While milestoneBump is active, Refresh also holds the bar full; barBump affects nothing but
    // the motion.
    engine::TweenHandle milestoneBump, barBump;
};

}  // namespace flumeway
