// How far the mission of one locked card has come. The card holds it; reaching the goal queues the card as a reward.
#pragma once

#include "game/foundation/data/PlayerPrefsVar.h"
#include "game/meta/missions/MissionsReport.h"
#include "game/meta/missions/MissionsSettings.h"

namespace flumeway {

class CardData;
struct SkinMission;

class SkinMissionProgress {
public:
    SkinMissionProgress(engine::Ref<CardData> cardData, const MissionsSettings& settings, const SkinMission& row);
    static std::string ProgressKey(std::string_view cardId);

    const MissionsSettings& MissionSettings() const { return _missionSettings; }
    int Goal() const { return goal; }  // at least 1
    int GetProgress() const { return _progress.Value(); }
    float GetFillAmount() const;  // 0 to 1
    bool IsComplete() const;      // also where the card came another way
    const std::string& GetDescription() const;

    bool CanAcceptProgress(MissionsType type) const { return type == _missionSettings.Type() && !IsComplete(); }
    void TryReport(const MissionsReport& report);
    void AddProgress(int amount);
    void SetProgress(int value);
    void ResetProgress();
    void ForceComplete();

private:
    std::string Describe() const;
    std::string WantedName() const;  // of a card or league; empty where it asks for none
    bool ValidateGenericParam(const MissionsReport& report) const;

    const engine::Ref<CardData> _cardData;
    const MissionsSettings& _missionSettings;
    const int goal;
    const std::string goalParam;  // a card's id or a league; may be empty
    const PlayerPrefsInt _progress;
    mutable std::string description, describedIn;  // kept for a language: a list that scrolls asks again and again
};

}  // namespace flumeway
