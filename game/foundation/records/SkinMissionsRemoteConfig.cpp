// Reads the tables that the record of skin missions carries as texts.
#include "engine/core/Log.h"
#include "engine/data/Json.h"
#include "game/foundation/records/MetaRecords.h"
#include "game/foundation/texts/PlainText.h"

#include <climits>

namespace flumeway {

using namespace engine;

FIELDS(SkinMission, skinId, missionId, missionGoal, missionGoalParam, unlockedInEvent, canBePurchased, purchaseGemPrice)

struct MainMenuMissionsList {
    std::vector<MainMenuMission> Missions;
    static const FieldTable& Fields();
};
FIELDS(MainMenuMission, missionId, missionGoal)
FIELDS(MainMenuMissionsList, Missions)

namespace {

std::vector<MainMenuMission> ParseMainMenuMissions(std::string_view text) {
    MainMenuMissionsList list;
    try {
        if (!PlainText::IsBlank(text)) OverwriteFromJson(list, text, "MainMenuMissionsJson");
    } catch (const JsonError&) { Log::Warning("Invalid MainMenuMissionsJson."); }
    std::ranges::stable_sort(list.Missions, {}, &MainMenuMission::missionGoal);
    return list.Missions;
}

std::vector<SkinMission> ParseSkinMissionsFromJson(std::string_view text) {
    std::vector<SkinMission> missions;
    if (PlainText::IsBlank(text)) return missions;
    try {
        const Json table = Json::Parse(text);
        for (Json row : table["Missions"].Elements()) {
            if (const Json goal = row["missionGoal"]; goal.IsText()) {  // a card or a league
                row.Set("missionGoalParam", goal);
                row.Set("missionGoal", 1);
            }
            OverwriteFromJson(missions.emplace_back(), row.ToText(), "SkinMissionsJson");
        }
    } catch (const JsonError&) { Log::Warning("Invalid SkinMissionsJson."); }
    return missions;
}

std::vector<std::string> ParseCardIds(std::string_view text) {
    std::vector<std::string> ids;
    if (PlainText::IsBlank(text)) return ids;
    try {
        const Json list = Json::Parse(text);
        for (const Json& id : list["CardIds"].Elements())
            if (!PlainText::IsBlank(id.AsText()) && !std::ranges::count(ids, id.AsText()))
                ids.emplace_back(PlainText::Trim(id.AsText()));
    } catch (const JsonError&) { Log::Warning("Invalid card-pack skin IDs JSON."); }
    return ids;
}

SkinMission* FindSkinRow(std::vector<SkinMission>& rows, std::string_view skinId) {
    if (PlainText::IsBlank(skinId)) return nullptr;
    for (SkinMission& row : rows)
        if (PlainText::EqualsIgnoringCase(row.skinId, skinId)) return &row;
    return nullptr;
}

}  // namespace

void SkinMissionsRemoteConfig::ParseSkinMissions() {
    _skinMissions = ParseSkinMissionsFromJson(DefaultSkinMissionsJson());
    const std::vector<SkinMission> overrides = ParseSkinMissionsFromJson(SkinMissionsJson);
    _shopOrder = PlainText::IsBlank(SkinMissionsJson) ? _skinMissions : overrides;
    for (const SkinMission& row : overrides) {
        if (SkinMission* const known = FindSkinRow(_skinMissions, row.skinId)) *known = row;
        else if (!PlainText::IsBlank(row.skinId)) _skinMissions.push_back(row);
    }
    _skinMissionsParsed = true;
}

void SkinMissionsRemoteConfig::ParseCardPackConfig() {
    _mainMenuMissions = ParseMainMenuMissions(MainMenuMissionsJson);
    _cardPackGuarantedSkinIds = ParseCardIds(CardPackGuarantedSkinsInOrderJson);
    _cardPackSkinPoolIds = ParseCardIds(CardPackSkinsPoolJson);
    _cardPackConfigParsed = true;
}

void SkinMissionsRemoteConfig::EnsureSkinMissionsParsed() {
    if (!_skinMissionsParsed) ParseSkinMissions();
}
void SkinMissionsRemoteConfig::EnsureCardPackConfigParsed() {
    if (!_cardPackConfigParsed) ParseCardPackConfig();
}

const std::vector<SkinMission>& SkinMissionsRemoteConfig::GetSkinMissions() {
    EnsureSkinMissionsParsed();
    return _skinMissions;
}

const SkinMission* SkinMissionsRemoteConfig::GetSkinMission(std::string_view skinId) {
    EnsureSkinMissionsParsed();
    return SkinMissionsActive ? FindSkinRow(_skinMissions, skinId) : nullptr;
}

int SkinMissionsRemoteConfig::GetSkinMissionShopOrder(std::string_view skinId) {
    EnsureSkinMissionsParsed();
    const SkinMission* const row = FindSkinRow(_shopOrder, skinId);
    return row ? int(row - _shopOrder.data()) : INT_MAX;
}

const std::vector<std::string>& SkinMissionsRemoteConfig::GetCardPackGuarantedSkinIds() {
    EnsureCardPackConfigParsed();
    return _cardPackGuarantedSkinIds;
}
const std::vector<std::string>& SkinMissionsRemoteConfig::GetCardPackSkinPoolIds() {
    EnsureCardPackConfigParsed();
    return _cardPackSkinPoolIds;
}
const std::vector<MainMenuMission>& SkinMissionsRemoteConfig::GetMainMenuMissions() {
    EnsureCardPackConfigParsed();
    return _mainMenuMissions;
}

}  // namespace flumeway
