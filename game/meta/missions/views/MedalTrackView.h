// A bar that fills with medals, a medal that rides along it, and the bubbles that it claims when it has arrived. It
// follows its track while it is hidden, too.
#pragma once

#include "engine/async/Tween.h"
#include "engine/interface/Image.h"
#include "game/meta/missions/views/MissionsRewardBubble.h"

namespace engine {
class ParticleSystem;
}  // namespace engine

namespace flumeway {

class MedalTrackView : public engine::Component {
    COMPONENT_TYPE(MedalTrackView, engine::Component)

public:
    engine::Ref<engine::SceneObject> GetProgressMedal() const { return _medal; }
    void PlayConfettis();
    virtual void RefreshRewardTrack();  // goals, places and states, by what is stored; claims nothing

protected:
    MedalTrackView() = default;
    void Initialize();
    void OnDisable() override;
    virtual MedalTrack& Track() const = 0;
    virtual void SetProgress(int medals) = 0;
    void MoveTo(int medals, std::function<void(bool hasClaimed)> onArrived = nullptr);
    float GetBarLocalX(int medals) const;  // from the bar's middle

    std::vector<engine::Ref<MissionsRewardBubble>> _missionsRewardBubbles;  // in the order of their types

private:
    float GetNormalizedPosition(int medals) const;
    void PlaceMedal(float fill, float medalX);
    void Tilt(float degrees);
    bool CheckReward();

    engine::Ref<engine::RectTransform> _progressBarGroup;
    engine::Ref<engine::SceneObject> _medal;
    engine::Ref<engine::Image> _fillBar;
    engine::Ref<engine::ParticleSystem> _confettis;
    float _duration = 0.5f;  // seconds
    engine::Ease _ease = engine::Ease::OutSine;

    engine::TweenHandle slide, tilt;
    float angle = 0;  // of the medal, degrees
};

}  // namespace flumeway
