// One cup in one pass through the list, with the player's progress in it: 0 while it is locked, then the race that is
// being played, from 1, and one more than its races once it is completed. The progress lives in the preference store,
// so a copy of the record still tells the truth after the list was built anew.
#pragma once

#include "game/foundation/data/PlayerPrefsVar.h"
#include "game/meta/cups/cups/CupConfiguration.h"

namespace flumeway {

class CupData {
public:
    struct Options {
        bool isAreaCup = false;
        std::string legacyName;  // under which older versions stored its progress
        std::string progressId;  // empty: its stable id, and older progress is taken over
    };
    CupData(CupSettings settings, int iteration, const Options& options);

    CupSettings Settings;
    bool IsAreaCup() const { return isAreaCup; }
    int Iteration() const { return iteration; }  // the pass, from 1
    std::string GetName() const;                 // with the pass, from the second on
    const std::string& GetNameWithoutIteration() const { return Settings.name; }
    const std::string& GetWorldId() const { return Settings.worldId; }
    const std::string& GetStableId() const { return Settings.worldId.empty() ? Settings.name : Settings.worldId; }
    std::string GetProgressKey(std::string_view id) const;

    int GetProgress() const { return progress.Value(); }
    bool IsUnlocked() const { return GetProgress() > 0; }
    bool IsCompleted() const { return GetProgress() > Settings.levels; }
    bool IsFirstRace() const { return GetProgress() == 1; }
    bool IsLastRace() const { return GetProgress() == Settings.levels; }
    void AddProgress() { SetProgress(GetProgress() + 1); }
    void Complete() { SetProgress(Settings.levels + 1); }
    void ResetProgress(bool lockCup) { SetProgress(lockCup ? 0 : 1); }
    void ForgetAllPasses();  // this one and those before it

private:
    void SetProgress(int value) { progress.SetValue(value); }
    void MigrateLegacyProgress(const std::string& legacyName);
    int GetLegacyProgress(const std::string& name) const;
    void ClampProgressToLevels();

    int iteration;
    bool isAreaCup;
    std::string progressId;
    PlayerPrefsInt progress;
};

}  // namespace flumeway
