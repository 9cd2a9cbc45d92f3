// A few settings of the player, and the record of the races, all kept in the preference store. They can be read before
// any scene is loaded.
#pragma once

#include "game/foundation/SingletonMB.h"

#include <string>

namespace flumeway {

// The fields' order is that of the stored text.
struct RaceSettings {
    int RaceNum = 0;                // races passed outside cups
    int LastGeneratedRaceNum = -1;  // the race that the last track was made for
    int LastSavedSeed = 0;          // of its level
    int CuratedSeedSalt = 0;        // the player's own; 0: not drawn yet
    int CupRaceSeedsCupNumber = 0;  // the cup that the next list belongs to
    std::vector<int> CupRaceSeeds;  // by race of the cup; 0: none yet

    int ComingRace() const { return RaceNum + 1; }  // from 1
    static const engine::FieldTable& Fields();
};

class DataManager : public SingletonMB<DataManager> {
    COMPONENT_TYPE(DataManager, SingletonMB<DataManager>)

public:
    static RaceSettings& GetRaceSettings();  // changes are stored by the next one
    static void SetRaceSettings(const RaceSettings& settings);

    static std::string GetNickName();
    static void SetNickName(const std::string& nick);
    static bool IsHapticActive();
    static void SetHaptic(bool enabled);
    static bool IsNotificationActive();
    static void SetNotification(bool enabled);
    // Of the oldest upgrades. The real balance is the currency manager's: this one cannot be earned or spent.
    static float GetCoins() { return -1; }
    static void AddCoins(int) {}

    static void ResetProgressForFreeContent();  // races, cups, league and rank; balances and cards stay
    static void ClearData();                    // everything that is stored

protected:
    void OnCreate() override;
};

}  // namespace flumeway
