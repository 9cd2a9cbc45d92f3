/*
 * Copies one step object for each record, stacks the copies upwards at equal distances, and
 * spreads the backdrop's images over a given size. Each step keeps a pointer into the vector
 * passed to Build, so that vector must stay alive and unmoved while the steps are in use.
 */
#include "game/meta/missions/leagues/tower/LeaguesTowerBuilder.h"

namespace flumeway {

using namespace engine;

FIELDS(LeaguesTowerStep, _stepPoint, _body, _looks)
FIELDS(LeaguesTowerBuilder, _origin, _stepPrefab, _stepHeight)
FIELDS(BackgroundImage, Image, PositionX, PositionY, PositionZ, Scale)
FIELDS(LeaguesBackgroundView, _backgroundImage, _backgroundImages)

void LeaguesTowerStep::SetData(const LeaguesStepData& step) {
    _stepData = &step;
    _stepPoint->SetActive(!step.IsRankStep());
    // With three looks, steps 1, 2 and 3 take looks 0, 1 and 2, and step 4 takes look 0 again. The
    // check for an empty list also prevents a remainder by zero.
    if (!_looks.empty()) Copy(*_looks[size_t(step.Index - 1) % _looks.size()], _body.Get());
}

float LeaguesTowerBuilder::Build(const std::vector<LeaguesStepData>& steps) {
    for (const LeaguesStepData& data : steps) {
        LeaguesTowerStep& step = CopyOf(*_stepPrefab, _origin.Get());
        // The count is read before this step is added, so the first stands at 0 and the second one
        // step height above it.
        step.Owner().SetLocalPlace({0, _stepHeight * float(_steps.size()), 0}, {});
        step.Owner().SetName(GetStepName(data));
        step.SetData(data);
        _steps.push_back(&step);
    }
    return _stepHeight * float(steps.size());
}

std::string LeaguesTowerBuilder::GetStepName(const LeaguesStepData& step) {
    if (step.IsRankStep()) return Format("Step {0}: Rank {1}", step.Index, step.GetRank());
    return Format("Step {0}: Reward {1} {2}", step.Index, EnumName(step.GetRewardType()), step.RewardAmount());
}

void LeaguesBackgroundView::SetSize(float width, float height) {
    _backgroundImage->SetSize({width, height});
    for (const BackgroundImage& image : _backgroundImages) {
        // Across, the origin is the middle; upwards, it is the bottom. With a width of 200, a
        // PositionX of 0.25 gives -50.
        image.Image->SetLocalPosition({width * (image.PositionX - 0.5f), height * image.PositionY, image.PositionZ});
        image.Image->SetLocalScale(Vector3::One() * image.Scale);
    }
}

}  // namespace flumeway
