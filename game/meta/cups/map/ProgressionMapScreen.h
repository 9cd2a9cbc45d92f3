// The whole map. Its ribbon grows from the stars that were seen here last to today's, the view follows it, and every
// reward that it passes is given: coins and gems at once, skins at the end. What an early leave skips is given at the
// next visit.
#pragma once

#include "game/meta/cups/map/MapReward.h"
#include "game/ui/views/UIView.h"

#include <map>

namespace engine {
class ScrollView;
}

namespace flumeway {

class ProgressionMapLayout;
class ProgressionMapRewardCurrency;
class ProgressionMapRewardSkin;
class ProgressionMapRewardView;
class UIPathProgressBar;

class ProgressionMapScreen : public UIScreen {
    COMPONENT_TYPE(ProgressionMapScreen, UIScreen)

public:
    // From a pedestal to its lowest reward: on even numbers, on odd ones, and from one reward to the next.
    static constexpr engine::Vector2 LEFT_REWARDS_OFFSET{-143, 149};
    static constexpr engine::Vector2 RIGHT_REWARDS_OFFSET{143, 149};
    static constexpr float REWARD_STACK_OFFSET_Y = 110;
    // Seconds.
    static constexpr float PROGRESS_DURATION_MIN = 0.7f;
    static constexpr float PROGRESS_DURATION_MAX = 5;
    static constexpr float SKIN_REWARD_INTERVAL = 0.35f;

    engine::Ref<ProgressionMapLayout> _layout;  // makes the pedestals: "Pedestal_1" and so on
    engine::Ref<UIPathProgressBar> _progressFill;
    engine::Ref<ProgressionMapRewardSkin> _skinReward;  // templates
    engine::Ref<ProgressionMapRewardCurrency> _currencyReward;
    engine::Ref<engine::ScrollView> _scrollRect;

    void Open(bool useTransition, TransitionParams transitionParams = nullptr) override;
    void Close(bool useTransition, TransitionParams transitionParams = nullptr) override;
    void SetCloseCallback(std::function<void()> callback) { OnCloseCallback = std::move(callback); }
    void Callback_OnBackButtonClicked();

protected:
    void OnDisable() override { _progressCancellation.Cancel(); }

private:
    struct SpawnedMapReward {
        MapReward reward;
        engine::Ref<ProgressionMapRewardView> view;
        bool Grant() const;
    };

    void CachePedestals();
    void SpawnRewards();
    engine::Ref<ProgressionMapRewardView> MakeView(const MapReward& reward, engine::SceneObject& pedestal) const;
    engine::Task<> PlayProgress(engine::CancelToken token);
    void ApplyAnimatedStars(float stars);
    void ScrollToStars(float stars);

    std::vector<SpawnedMapReward> _rewards;  // in the order of their nodes
    std::vector<SpawnedMapReward> _pendingSkins;
    size_t _currencyCursor = 0;  // the first reward that the ribbon has not passed
    std::map<int, engine::Ref<engine::SceneObject>> _pedestals;
    engine::CancelSource _progressCancellation;
    std::function<void()> OnCloseCallback;
};

}  // namespace flumeway
