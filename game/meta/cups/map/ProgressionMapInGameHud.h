// The end-of-round screen's panel for the map: the area's name, and the stars that the race won or lost.
#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Label;
class RectTransform;
}  // namespace engine

namespace flumeway {

class ProgressionMapInGameHud : public engine::Component {
    COMPONENT_TYPE(ProgressionMapInGameHud, engine::Component)

public:
    // Seconds.
    static constexpr float StarScaleDuration = 0.2f;
    static constexpr float StarStagger = 0.05f;
    static constexpr float StarLossHold = 0.2f;

    engine::Ref<engine::SceneObject> _raceStar;  // template; none: only the number is shown
    engine::Ref<engine::Label> _raceStarsCount;
    engine::Ref<engine::Label> _areaName;
    engine::Ref<engine::RectTransform> _raceStarsSpawnArea;  // none: they stand in the panel's middle

    void ShowResult(int amount, bool gained, const std::string& areaName);  // `amount` is never below 0
    void Stop();

protected:
    void OnEnable() override { ResetView(); }
    void OnDisable() override { Stop(); }

private:
    void ResetView();
    engine::Task<> PlayGainAsync(int amount, engine::CancelToken token);
    engine::Task<> PlayLossAsync(int amount, engine::CancelToken token);
    engine::Ref<engine::SceneObject> SpawnStar(float scale);

    std::vector<engine::Ref<engine::SceneObject>> _spawnedStars;
    engine::CancelSource _animationCancellation;
};

}  // namespace flumeway
