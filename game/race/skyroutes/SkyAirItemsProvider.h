// Reads the remote configuration's air items once for each new text, and turns them into a race's plan settings. Main
// thread. Nothing that is wrong with them stops a race: it goes without them, and each fault is reported once.
#pragma once

#include "engine/async/Task.h"
#include "game/race/skyroutes/SkyAirItemsConfiguration.h"
#include "game/race/skyroutes/planning/SkyRoutePlan.h"

#include <functional>

namespace flumeway {

class FlyingRouteRules;
struct FlyingCollectiblesRemoteConfig;

struct SkyAirItemsProvider {
    using ErrorCallback = std::function<void(const std::string& message)>;

    static engine::Ref<SkyAirItemsConfiguration> Get(const std::string& json);  // none for an empty or a refused text
    static engine::Ref<SkyAirItemsConfiguration> TryParse(const std::string& json, std::string& reason);
    static void ClearCache();
    static void ReportMissingPrefab(const std::string& id);
    static void Report(const std::string& message);
    static void SetErrorCallback(ErrorCallback callback);  // in place of crash reports
};

struct SkyAirItemsCapture {
    static engine::Task<SkyRoutePlanSettings> CaptureAsync(SkyRoutePlanSettings settings,
                                                           FlyingCollectiblesRemoteConfig record,
                                                           engine::Ref<FlyingRouteRules> rules);
    // What CaptureAsync does once the items' templates are there.
    static void Capture(SkyRoutePlanSettings& settings, const FlyingCollectiblesRemoteConfig& record,
                        FlyingRouteRules& rules);

private:
    using Plans = std::vector<SkyAirItemPlan>;
    static Plans BuildAll(const SkyAirItemsConfiguration& configuration, const FlyingRouteRules& rules);
    static void ApplyAirItemTutorial(Plans& plans, int level, int shapeFirstTimeAppearance);
    static void ApplyShapeTutorial(SkyRoutePlanSettings& settings, const Plans& plans, int level,
                                   int shapeFirstTimeAppearance);
    static void ApplyForceMode(Plans& plans);
};

}  // namespace flumeway
