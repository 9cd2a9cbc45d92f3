// One of the shark's three upgrades: its value, its level in milestones of a few, and its price.
#pragma once

#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "engine/interface/Selectable.h"
#include "game/features/powertiers/progress/SharkUpgradeProgress.h"
#include "game/foundation/motion/MotionGroup.h"

namespace engine {
class Animator;
}  // namespace engine

namespace flumeway {

class SharkUpgradeCardView : public engine::Component {
    COMPONENT_TYPE(SharkUpgradeCardView, engine::Component)

public:
    static constexpr int LevelsPerMilestone = 5;

    struct State {
        std::string title;
        std::string value;
        int level = 0;
        int maxLevel = 0;
        SharkUpgradePrice price;
        bool isAvailable = false;  // the price can be paid
    };

    SharkUpgradeType upgrade{};
    engine::Ref<engine::Label> _statTitleText;
    engine::Ref<engine::Label> _curretStatValueText;
    engine::Ref<engine::Label> _levelText;
    engine::Ref<engine::Image> _mileStoneFill;
    engine::Ref<engine::SceneObject> _milestoneFlash;  // shown for a moment when one is reached
    engine::Ref<engine::Button> _button;
    engine::Ref<engine::Label> _costText;
    engine::Ref<engine::Image> _costIconImage;
    engine::Ref<engine::Sprite> _coinButtonSprite;
    engine::Ref<engine::Sprite> _rvButtonSprite;
    engine::Ref<engine::Sprite> _coinIconSprite;
    engine::Ref<engine::Sprite> _adIconSprite;

    static float GetMilestoneFill(int level, int maxLevel);
    void Show(const State& state);
    void PlayUpgraded(int newLevel);
    static void PlayRefused();

protected:
    void OnDisable() override { _motions.Complete(); }

private:
    float _restingFill = 0;
    MotionGroup _motions;  // of a milestone
};

}  // namespace flumeway
