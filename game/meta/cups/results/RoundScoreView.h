// The coins of a round on its screen: what they were earned with, line by line, and a counter that adds them up.
#pragma once

#include "engine/interface/Label.h"
#include "game/foundation/motion/MotionGroup.h"

namespace flumeway {

class RoundScoreView : public engine::Component {
    COMPONENT_TYPE(RoundScoreView, engine::Component)

public:
    engine::Ref<engine::SceneObject> scoreInfoRectTransform;  // the line
    engine::Ref<engine::Label> scoreInfoLabelText;
    engine::Ref<engine::SceneObject> scoreInfoAmountParentObject;
    engine::Ref<engine::Label> scoreInfoAmountText;
    engine::Ref<engine::Label> totalRewardAmount;
    float totalRewardAnimationDuration = 0.25f;  // seconds

    void ShowBreakdown(int playerPosition);  // from 0
    void CountDownFrom(int reward);          // while it flies away
    void Stop() { _motions.Kill(); }

    static std::string GetScoreInfoPositionText(int playerPosition);
    static std::string GetScoreKillsText();

private:
    void ShowLine(const std::string& label, int amount, int sum);
    void AnimateTotalRewardAmount(int start, int target);
    MotionGroup _motions;
};

}  // namespace flumeway
