// Counts the play time over all sessions. One day after the first launch, and again after two, it reports that time
// and the number of sessions: each once for an installation.
#pragma once

#include "game/foundation/SingletonMB.h"

namespace flumeway {

class MarketingEventsHandler : public SingletonMB<MarketingEventsHandler> {
    COMPONENT_TYPE(MarketingEventsHandler, SingletonMB<MarketingEventsHandler>)

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    void OnServicesStarted(const struct TolvexBrumeInitCallbackResult& result);
    static void CheckConditions();

    bool isInitialized = false;
    double lastUpdate = 0;  // game time
};

}  // namespace flumeway
