#include "game/race/flow/phases/DataManager.h"

#include "engine/data/Json.h"
#include "engine/data/Preferences.h"
#include "game/foundation/data/PlayerPrefsFlush.h"
#include "game/foundation/data/PlayerPrefsVar.h"
#include "game/meta/cups/cups/CupManager.h"
#include "game/meta/missions/leaderboard/Leaderboard.h"
#include "game/meta/missions/leagues/LeaguesManager.h"
#include "game/race/flow/phases/RaceManager.h"

namespace flumeway {

using namespace engine;

FIELDS(RaceSettings, RaceNum, LastGeneratedRaceNum, LastSavedSeed, CuratedSeedSalt, CupRaceSeedsCupNumber, CupRaceSeeds)
FIELDS(DataManager)

namespace {

const PlayerPrefsString nickName("NickName", "", false), raceSettingsText("RaceSettings", "", false);
const PlayerPrefsBool hapticActive("HapticActive", true, false), notificationActive("notificationActive", true, false);

Static<std::optional<RaceSettings>> raceSettings;  // none: not read yet

// A damaged text must not keep the player from every race to come, nor a damaged count leave no room for the next.
RaceSettings Read(const std::string& text) {
    constexpr int MostRaces = 1'000'000'000;
    RaceSettings settings;
    if (text.empty()) return settings;
    try {
        if (!Json::Parse(text).IsObject()) throw JsonError("they are no record", 1, 1);
        OverwriteFromJson(settings, text, "RaceSettings");
        settings.RaceNum = Clamp(settings.RaceNum, 0, MostRaces);
        settings.LastGeneratedRaceNum = Clamp(settings.LastGeneratedRaceNum, -1, MostRaces);
    } catch (const JsonError& error) {
        Log::Error("The stored race settings are damaged and start anew: {0}", error.what());
    }
    return settings;
}

}  // namespace

void DataManager::OnCreate() {
    SingletonMB::OnCreate();
    GetNickName();
    GetRaceSettings();
}

RaceSettings& DataManager::GetRaceSettings() {
    if (!*raceSettings) SetRaceSettings(Read(raceSettingsText.Value()));
    return **raceSettings;
}

void DataManager::SetRaceSettings(const RaceSettings& settings) {
    *raceSettings = RaceSettings(settings);
    raceSettingsText.SetValue(ToJsonText(**raceSettings));
}

std::string DataManager::GetNickName() {
    if (nickName.Value().empty()) nickName.SetValue("Player");
    return nickName.Value();
}

void DataManager::SetNickName(const std::string& nick) {
    nickName.SetValue(nick);
    PlayerPrefsFlush::RequestFlush();
}

bool DataManager::IsHapticActive() { return hapticActive.Value(); }
void DataManager::SetHaptic(bool enabled) {
    hapticActive.SetValue(enabled);
    PlayerPrefsFlush::RequestFlush();
}
bool DataManager::IsNotificationActive() { return notificationActive.Value(); }
void DataManager::SetNotification(bool enabled) {
    notificationActive.SetValue(enabled);
    PlayerPrefsFlush::RequestFlush();
}

void DataManager::ResetProgressForFreeContent() {
    SetRaceSettings({.CuratedSeedSalt = GetRaceSettings().CuratedSeedSalt});
    RaceManager::Instance()->SetRaceNumber(0);
    CupManager::Instance()->HardResetCupProgress();
    LeaguesManager::Instance()->ResetProgress();
    if (const Ref<Leaderboard> leaderboard = Leaderboard::First()) leaderboard->ResetLeaderboardProgress();
}

void DataManager::ClearData() { Preferences::DeleteAll(); }

}  // namespace flumeway
