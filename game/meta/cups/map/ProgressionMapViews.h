// The small things that stand on the map: rewards on their pedestals, and the sign of an area. Every part is optional.
#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Image;
class Label;
class Slider;
class Sprite;
}  // namespace engine

namespace flumeway {

// What both kinds of reward share, so that a list can hold either of them through this type.
class ProgressionMapRewardView : public engine::Component {
    OBJECT_TYPE(ProgressionMapRewardView, engine::Component)

public:
    engine::Ref<engine::SceneObject> _checkmark;

    // Touches the mark alone, so a reward can turn to claimed later without a new Setup.
    void SetClaimed(bool claimed);
};

class ProgressionMapRewardCurrency : public ProgressionMapRewardView {
    COMPONENT_TYPE(ProgressionMapRewardCurrency, ProgressionMapRewardView)

public:
    engine::Ref<engine::SceneObject> _coinsImage;
    engine::Ref<engine::SceneObject> _gemsImage;
    engine::Ref<engine::Label> _rewardAmount;

    // Not coins means gems. The amount is written as plain digits, without grouping.
    void Setup(int amount, bool isCoins, bool claimed);
};

class ProgressionMapRewardSkin : public ProgressionMapRewardView {
    COMPONENT_TYPE(ProgressionMapRewardSkin, ProgressionMapRewardView)

public:
    engine::Ref<engine::Image> _skinPreviewImage;
    engine::Ref<engine::Label> _skinName;

    void Setup(engine::Ref<engine::Sprite> preview, const std::string& skinName, bool claimed);
};

// The first two count as open; the last two show the inactive indicator.
enum class MapElementState { SELECTED = 0, AVAILABLE = 1, LOCKED = 2, COMING_SOON = 3 };

class EnvironmentMapElement : public engine::Component {
    COMPONENT_TYPE(EnvironmentMapElement, engine::Component)

public:
    engine::Ref<engine::Slider> m_Slider;
    engine::Ref<engine::Label> m_MapName;
    engine::Ref<engine::Image> m_MapIcon;
    engine::Ref<engine::SceneObject> m_InactiveIndicator;
    engine::Ref<engine::SceneObject> m_Checkmark;
    engine::Ref<engine::SceneObject> m_CloudMask;
    engine::Ref<engine::SceneObject> m_ComingSoonTxt;
    engine::Ref<engine::SceneObject> m_ActiveOutline;

    MapElementState State() const { return state; }
    void Init();  // nameless, and coming soon
    // Sets every part that depends on the state each time, so states may follow one another in any
    // order.
    void SetMapTo(MapElementState value);
    // Passes the value on as it is, unclamped, and works in every state.
    void Slider(float value);

private:
    // Holds before any part has been switched; the parts agree with it only once Init or SetMapTo
    // has run.
    MapElementState state = MapElementState::COMING_SOON;
};

}  // namespace flumeway
