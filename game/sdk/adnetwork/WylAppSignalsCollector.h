// What the publisher signals tell about the installation and this run of the game.
#pragma once

#include "game/sdk/adnetwork/WylSignalRecords.h"

namespace flumeway {

class WylAppSignalsCollector {
public:
    explicit WylAppSignalsCollector(const IWylAppContextProvider& provider);
    void CountGame(const WylGameOutcome& outcome);
    void SetAttribution(const WylAttributionData& data);  // it is stored
    void SetPerfMetrics(const WylPerfMetrics& metrics) { _perfMetrics = metrics; }
    void RefreshPurchases();
    void AddTo(engine::Json& signals) const;

private:
    const IWylAppContextProvider& _appInfoProvider;
    engine::DateTime _startTime;
    std::string FirstAppLaunchDate;
    std::string UserId;
    std::string PreviousSessionStartDate;
    std::optional<int> AppOpenCountSinceInstall;
    std::string AppStoreId;
    int PlayTime = 0;  // seconds of this run's finished games
    int GameWonCount = 0;
    WylPerfMetrics _perfMetrics;
    WylAttributionData _attributionData;
    std::vector<WylUserPurchase> _userPurchase;
    std::optional<int> _initialGameCount;
};

}  // namespace flumeway
