#include "game/meta/cups/results/RoundScoreView.h"

#include "game/foundation/texts/Localization.h"
#include "game/foundation/texts/Translate.h"
#include "game/meta/cups/results/VictoryScreenReworkManager.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/PlayerController.h"
#include "game/ui/animation/ScaleTweens.h"

namespace flumeway {

using namespace engine;

FIELDS(RoundScoreView, scoreInfoRectTransform, scoreInfoLabelText, scoreInfoAmountParentObject, scoreInfoAmountText,
       totalRewardAmount, totalRewardAnimationDuration)

std::string RoundScoreView::GetScoreInfoPositionText(int playerPosition) {
    const int place = playerPosition + 1;
    return Translate("PLACE_X", std::to_string(place) + GameManager::GetOrdinalPostfix(place));
}

std::string RoundScoreView::GetScoreKillsText() {
    return Format("{0} {1}", PlayerController::Instance()->characterController->Tally().killedAmount,
                  Localization::TranslationOr("KILL", "KILL"));
}

void RoundScoreView::ShowBreakdown(int playerPosition) {
    constexpr float Pause = 0.5f;  // seconds before each line
    const VictoryScreenReworkManager& gold = *VictoryScreenReworkManager::Instance();
    const std::pair<std::string, int> lines[] = {
        {GetScoreInfoPositionText(playerPosition), gold.earnedPositionGold},
        {GetScoreKillsText(), gold.earnedKillGold},
        {Localization::TranslationOr("LANDING_BONUS", "LANDING BONUS"), gold.earnedGlideGold + gold.earnedLandingGold},
        {Localization::TranslationOr("COINS", "COINS"), gold.collectedGold}};
    Stop();
    scoreInfoLabelText->SetText({});
    scoreInfoAmountText->SetText({});
    totalRewardAmount->SetText("0");
    scoreInfoRectTransform->SetActive(true);

    Sequence steps;
    steps.Interval(Pause);
    int sum = 0;
    for (const std::pair<std::string, int>& line : lines) {
        if (line.second == 0) continue;
        sum += line.second;
        steps.Call([=, this] { ShowLine(line.first, line.second, sum); });
        steps.Interval(totalRewardAnimationDuration + Pause);
    }
    _motions.Track(steps.OnComplete([this] { scoreInfoRectTransform->SetActive(false); }).Link(*this).Start());
}

void RoundScoreView::ShowLine(const std::string& label, int amount, int sum) {
    constexpr float SCORE_SCALE_DURATION = 0.3f;
    scoreInfoLabelText->SetText(label + ":");
    scoreInfoAmountText->SetText(Format("+{0}", amount));
    scoreInfoAmountParentObject->SetActive(true);
    for (SceneObject* const part : {&scoreInfoLabelText->Owner(), scoreInfoAmountParentObject.Get()})
        _motions.Track(ScaleIn(*part, SCORE_SCALE_DURATION).Ease(Ease::OutSine).Start());
    AnimateTotalRewardAmount(sum - amount, sum);
}

void RoundScoreView::CountDownFrom(int reward) {
    Stop();
    totalRewardAmount->SetText(std::to_string(reward));
    AnimateTotalRewardAmount(reward, 0);
}

void RoundScoreView::AnimateTotalRewardAmount(int start, int target) {
    const auto show = [this](float value) { totalRewardAmount->SetText(std::to_string(RoundToInt(value))); };
    _motions.Track(Tween(float(start), float(target), totalRewardAnimationDuration, show).Link(*this).Start());
}

}  // namespace flumeway
