// The menu's display of the map: the stars gathered towards the next node, that node's number and its reward. After a
// race its bar moves from the total that was shown before, once the loading cover has opened.
#pragma once

#include "engine/async/Tween.h"
#include "engine/scene/Component.h"

namespace engine {
class Image;
class Label;
class Sprite;
}  // namespace engine

namespace flumeway {

struct AreaNode;

class ProgressionMapHud : public engine::Component {
    COMPONENT_TYPE(ProgressionMapHud, engine::Component)

public:
    static constexpr float FillDuration = 0.5f;  // seconds

    engine::Ref<engine::Label> _raceStarsCount;
    engine::Ref<engine::Label> _areaNodeNumber;
    engine::Ref<engine::Image> _rewardPreview;
    engine::Ref<engine::Sprite> _coinsImage;
    engine::Ref<engine::Sprite> _gemsImage;
    engine::Ref<engine::Image> _fillBar;

    void RefreshRaceStars();  // without motion
    void Callback_OnProgressionMapHudClicked();

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void OnMainMenuReady(int sessionId);
    void OnProgressReset();
    void PresentStars(int toStars);
    void ApplyHud(int stars, bool setFill);
    void SetAreaNodeNumber(int stars);
    engine::Ref<engine::Sprite> GetNextRewardSprite(const AreaNode& node) const;
    static float GetNodeFill(int stars);
    engine::Task<> PlayReturnFillAsync(int fromStars, int toStars, engine::CancelToken token);
    void PlayFill(float from, float to, std::function<void()> onComplete = nullptr);
    void SetFill(float fill);
    void CancelMotion();

    engine::TweenHandle _fillHandle;
    engine::CancelSource _returnCancellation;
    int _nodeStarsWhenFillEnds = -1;  // the total whose node is named when the running fill ends; -1: none
};

}  // namespace flumeway
