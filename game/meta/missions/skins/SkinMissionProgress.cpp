/*
 * Tracks one card's mission, from incoming reports to the queued reward. TryReport turns a report
 * into an amount according to its type; AddProgress and SetProgress clamp and save it, queue the
 * card on reaching the goal, and notify the card. The name a mission asks for comes from
 * WantedName, which serves both the description and the matching of reports, so the two stay in
 * step.
 */
#include "game/meta/missions/skins/SkinMissionProgress.h"
#include "game/foundation/texts/Localization.h"

#include "game/foundation/records/MetaRecords.h"
#include "game/foundation/texts/PlainText.h"
#include "game/meta/cards/CardManager.h"
#include "game/meta/missions/MissionsGenericParams.h"
#include "game/meta/missions/leagues/LeaguesHelper.h"
#include "game/meta/missions/skins/LeagueMissionMatcher.h"
#include "game/meta/missions/skins/SkinMissionsService.h"

namespace flumeway {

using namespace engine;

SkinMissionProgress::SkinMissionProgress(Ref<CardData> cardData, const MissionsSettings& settings,
                                         const SkinMission& row)
    : _cardData(cardData),
      _missionSettings(settings),
      goal(Max(row.missionGoal, 1)),
      goalParam(PlainText::Trim(row.missionGoalParam)),
      _progress(ProgressKey(cardData->Id())) {}

std::string SkinMissionProgress::ProgressKey(std::string_view cardId) {
    return Format("SkinMissionProgress_{0}_Progress", cardId);
}

float SkinMissionProgress::GetFillAmount() const { return Clamp01(float(GetProgress()) / float(goal)); }
bool SkinMissionProgress::IsComplete() const { return GetProgress() >= goal || _cardData->IsUnlocked(); }

// An empty parameter falls back to the generic one, if the mission is generic. Otherwise an item
// card's id gives that card's name, and other text is treated as a league, so "Gold 2" becomes
// "Gold II".
std::string SkinMissionProgress::WantedName() const {
    if (goalParam.empty())
        return _missionSettings.IsGeneric() ? MissionsGenericParams::GetGenericParam(_missionSettings.Type(), goal)
                                            : "";
    for (const Ref<CardData>& card : CardManager::Instance()->ItemCards())
        if (card->Id() == goalParam && !PlainText::IsBlank(card->Settings->Name())) return card->Settings->Name();
    return LeagueMissionMatcher::NormalizeLeagueGoal(goalParam);
}

const std::string& SkinMissionProgress::GetDescription() const {
    const std::string language = Localization::LanguageCode();
    // The exchange stands first so that the language is recorded on each call. The returned
    // reference points to the kept text, which a later call in another language overwrites.
    if (std::exchange(describedIn, language) != language || description.empty()) description = Describe();
    return description;
}

std::string SkinMissionProgress::Describe() const {
    // Here the goal is the title's first argument; below, the name comes first and the goal
    // second.
    if (goalParam.empty() && !_missionSettings.IsGeneric()) return Format(_missionSettings.TitleLocalized(), goal);
    const bool isLeague = _missionSettings.Type() == MissionsType::Reach_League;
    return Format(_missionSettings.TitleLocalized(), isLeague ? LeaguesHelper::DisplayName(WantedName()) : WantedName(),
                  goal);
}

// Reads report.values without a check, so the caller must have made sure they are there. Without a
// wanted name, a plain mission accepts the report and a generic one refuses it.
bool SkinMissionProgress::ValidateGenericParam(const MissionsReport& report) const {
    const std::string wanted = WantedName();
    if (PlainText::IsBlank(wanted)) return !_missionSettings.IsGeneric();
    return std::ranges::any_of(*report.values, [&](const auto& value) {
        // Rank and Amount are left out, so their text cannot be taken for the wanted name.
        return value.first != MissionsReportParamType::Rank && value.first != MissionsReportParamType::Amount &&
               PlainText::EqualsIgnoringCase(value.second, wanted);
    });
}

void SkinMissionProgress::TryReport(const MissionsReport& report) {
    if (!CanAcceptProgress(report.type)) return;
    if (report.amount) {
        // The amount replaces the count here, so a streak that restarts at 1 lowers progress from
        // 4 to 1. Other amounts are added, but a generic mission ignores them, as this path does
        // not check the name.
        if (report.type == MissionsType::Play_Days_Consecutive) SetProgress(*report.amount);
        else if (!_missionSettings.IsGeneric()) AddProgress(*report.amount);
    } else if (report.type == MissionsType::Reach_League) {
        const std::string* const league = report.Find(MissionsReportParamType::League_Name);
        // Adding the whole goal completes the mission at once, whatever its size.
        if (league && LeagueMissionMatcher::HasReachedLeague(*league, goalParam)) AddProgress(goal);
    } else if (!report.values) {
        AddProgress(1);
    } else if (report.CountsAsWin(_missionSettings.MissionId()) && ValidateGenericParam(report)) {
        AddProgress(report.GetAmount());
    }
}

void SkinMissionProgress::AddProgress(int amount) {
    // Added in 64 bits and limited to the goal, so a large amount cannot overflow. Amounts below 1
    // are ignored.
    if (amount >= 1) SetProgress(int(std::min<int64_t>(int64_t(GetProgress()) + amount, goal)));
}

void SkinMissionProgress::SetProgress(int value) {
    const int before = GetProgress(), after = Clamp(value, 0, goal);
    // An unchanged value causes no save, reward or notice.
    if (after == before) return;
    _progress.SetValue(after);
    // Only the step from below the goal up to it queues the card: with a goal of 10, going from 8
    // to 10 does, while a further report at 10 has already returned above.
    if (before < goal && after == goal) SkinMissionsRewardService::QueueCardReward(_cardData->Id());
    _cardData->NotifySkinMissionUpdated();
}

void SkinMissionProgress::ResetProgress() {
    // Written directly, so the card is notified even if the count was already 0. A reward already
    // queued is not withdrawn here.
    _progress.SetValue(0);
    _cardData->NotifySkinMissionUpdated();
}

void SkinMissionProgress::ForceComplete() {
    if (_cardData->IsUnlocked()) return;
    // With a full count and a card still locked, SetProgress would return early because nothing
    // changes, so the reward is queued directly.
    if (GetProgress() < goal) SetProgress(goal);
    else SkinMissionsRewardService::QueueCardReward(_cardData->Id());
}

}  // namespace flumeway
