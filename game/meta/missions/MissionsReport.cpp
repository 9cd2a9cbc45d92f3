#include "game/meta/missions/MissionsReport.h"

#include "game/meta/cups/rounds/EliminationRaceManager.h"
#include "game/meta/missions/MissionsGenericParams.h"

#include <charconv>

namespace flumeway {

using namespace engine;

const std::string* MissionsReport::Find(MissionsReportParamType parameter) const {
    if (!values) return nullptr;
    const auto found = values->find(parameter);
    return found == values->end() ? nullptr : &found->second;
}

std::optional<int> MissionsReport::Number(MissionsReportParamType parameter) const {
    const std::string* const text = Find(parameter);
    if (!text) return std::nullopt;
    int number = 0;
    const char* const last = text->data() + text->size();
    const auto [end, error] = std::from_chars(text->data(), last, number);
    return error == std::errc() && end == last ? std::optional(number) : std::nullopt;
}

bool MissionsReport::IsWinRace() const {
    constexpr int WinningPlaces = 3;
    return !Find(MissionsReportParamType::Rank) ||
           Number(MissionsReportParamType::Rank).value_or(WinningPlaces) < WinningPlaces;
}

bool MissionsReport::IsWinRacesMissionProgress() const {
    const Ref<EliminationRaceManager> round = EliminationRaceManager::Registered();
    if (!round || !round->IsEnabled()) return IsWinRace();
    const std::optional<int> place = Number(MissionsReportParamType::Rank);
    return place ? round->IsFinishPositionQualified(*place) : round->IsMainPlayerQualified();
}

bool MissionsReport::CountsAsWin(std::string_view missionId) const {
    return MissionsGenericParams::IsWinRacesMission(missionId) ? IsWinRacesMissionProgress() : IsWinRace();
}

}  // namespace flumeway
