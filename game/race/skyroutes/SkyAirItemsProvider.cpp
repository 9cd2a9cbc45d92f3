/*
 * Turns the remote configuration's air item text into the plans of one race. The provider keeps
 * the outcome of the text it read last, good or refused, in one static cache, so the same text is
 * neither parsed nor reported again. The capture awaits the templates of the configured items and
 * then works in a fixed order: build the plans, scale the chances by progress, apply the item
 * tutorial, the shape tutorial and the debug force mode. Steps that come later overwrite chances
 * set before them, so the order decides which rule wins.
 */
#include "game/race/skyroutes/SkyAirItemsProvider.h"

#include "engine/core/Static.h"
#include "engine/data/Json.h"
#include "game/foundation/records/TrackRecords.h"
#include "game/race/flow/mechanics/LevelMechanics.h"
#include "game/race/flow/phases/RaceInCups.h"
#include "game/race/skyroutes/FlyingRouteRules.h"

#include <algorithm>
#include <stdexcept>

namespace flumeway {

using namespace engine;

namespace {

// Owns the parsed configuration, which is destroyed with the cache and at each change of text. A
// Ref taken from Get must therefore not be relied on after a Get with another text. Copying is
// forbidden, since two copies would destroy the same object.
struct Cache {
    Cache() = default;
    Cache(const Cache&) = delete;
    ~Cache() { Destroy(configuration); }
    std::optional<std::string> text;  // the last one that was read, good or not
    Ref<SkyAirItemsConfiguration> configuration;
    std::vector<std::string> reportedIds;  // without a template
};
Static<Cache> cache;
Static<SkyAirItemsProvider::ErrorCallback> onError;

}  // namespace

Ref<SkyAirItemsConfiguration> SkyAirItemsProvider::Get(const std::string& json) {
    if (json.empty()) return nullptr;
    // An unset text equals no string, so the first call after ClearCache parses. A refused text is
    // stored as well, with no configuration beside it, and so its fault is not reported at every
    // call.
    if (cache->text != json) {
        // Must come before the new text is stored, as it resets the text. It also forgets the
        // reported ids, so a new text may report the same missing template once more.
        ClearCache();
        cache->text = json;
        std::string reason;
        cache->configuration = TryParse(json, reason);
        if (!cache->configuration) Report("AirItemsJson rejected: " + reason);
    }
    return cache->configuration;
}

void SkyAirItemsProvider::ClearCache() {
    Destroy(cache->configuration);
    cache->text.reset();
    cache->reportedIds.clear();
}

// Reading would take a null for an entry with all its defaults.
static std::string FindMissingEntry(const Json& configuration) {
    const Json* const items = configuration.Find("items");
    // A missing list, or one that is no array, counts as no null entry here. Indices in the
    // message start at 0: a null in second place among the first item's effects gives effects[1]
    // of items[0].
    for (size_t i = 0; items && items->IsArray() && i < items->Size(); ++i) {
        const Json& item = (*items)[i];
        if (item.IsNull()) return Format("items[{0}] is null", i);
        const Json *const effects = item.Find("effects"), *const id = item.Find("id");
        for (size_t j = 0; effects && effects->IsArray() && j < effects->Size(); ++j)
            if ((*effects)[j].IsNull())
                return Format("items[{0}] {1}: effects[{2}] is null", i, id ? id->AsText("") : "", j);
    }
    return {};
}

// Gives either a configuration with an empty reason, or null with the reason filled in. The caller
// owns the result and has to destroy it.
Ref<SkyAirItemsConfiguration> SkyAirItemsProvider::TryParse(const std::string& json, std::string& reason) {
    if (json.empty()) return reason = "empty", nullptr;
    const Ref<SkyAirItemsConfiguration> parsed = new SkyAirItemsConfiguration;
    try {
        reason = FindMissingEntry(Json::Parse(json));
        if (reason.empty()) {
            // The qualified name calls this very import and bypasses virtual dispatch.
            parsed->DataAsset::ImportFromJson(json);
            reason = parsed->FindFault();
        }
    } catch (const JsonError&) { reason = "not valid JSON"; }
    if (reason.empty()) return parsed;
    Destroy(parsed);
    return nullptr;
}

void SkyAirItemsProvider::ReportMissingPrefab(const std::string& id) {
    if (std::ranges::count(cache->reportedIds, id) > 0) return;
    cache->reportedIds.push_back(id);
    Report("Air item has no prefab in FlyingRouteRules: " + id);
}

void SkyAirItemsProvider::Report(const std::string& message) {
    if (*onError) (*onError)(message);
    else FlyingRouteRules::ReportSafely(std::make_exception_ptr(std::logic_error(message)));
}

void SkyAirItemsProvider::SetErrorCallback(ErrorCallback callback) { onError = std::move(callback); }

// For a race.

Task<SkyRoutePlanSettings> SkyAirItemsCapture::CaptureAsync(SkyRoutePlanSettings settings,
                                                            FlyingCollectiblesRemoteConfig record,
                                                            Ref<FlyingRouteRules> rules) {
    const Ref<SkyAirItemsConfiguration> configuration = SkyAirItemsProvider::Get(record.AirItemsJson);
    if (configuration) {
        std::vector<std::string> ids;
        for (const SkyAirItemSettings& item : configuration->items) ids.push_back(item.id);
        const Task<> loading = rules->EnsureAirItemPrefabsLoadedAsync(std::move(ids));
        co_await loading;
    }
    // Capture looks the configuration up again, because a Get with another text during the wait
    // would have destroyed the one held here.
    Capture(settings, record, *rules);
    co_return settings;
}

void SkyAirItemsCapture::Capture(SkyRoutePlanSettings& settings, const FlyingCollectiblesRemoteConfig& record,
                                 FlyingRouteRules& rules) {
    const Ref<SkyAirItemsConfiguration> configuration = SkyAirItemsProvider::Get(record.AirItemsJson);
    const std::optional<RaceInCups>& now = RaceInCups::Current();
    // Outside a race the number is -1, which switches both tutorials off, as they need a level of
    // at least 1.
    const int race = now ? now->raceNumber : -1, shapesFrom = record.ShapeFirstTimeAppearance;
    if (configuration && now) {
        Plans plans = BuildAll(*configuration, rules);
        // A chance of 0.4 at progress 0.5 becomes 0.2. This has to precede the tutorial and the
        // force mode, whose chances of 0 and 1 are meant to stay unscaled.
        for (SkyAirItemPlan& plan : plans) plan.maxChancePerRoute *= configuration->GetProgress(race);
        ApplyAirItemTutorial(plans, race, shapesFrom);
        ApplyShapeTutorial(settings, plans, race, shapesFrom);
        ApplyForceMode(plans);
        settings.airItems = std::move(plans);
        settings.airProgress = 1;  // it is in the chances already
    } else {
        // Without plans no item can have its debut, so only the shapes' own first race matters.
        // The air items in the settings stay as they were passed in.
        ApplyShapeTutorial(settings, {}, race, shapesFrom);
    }
    // The tutorial brings shapes even where shape routes are disabled; otherwise they must be
    // enabled and not suppressed.
    const bool hasShapes =
        settings.shapeTutorialActive || (settings.shapeRoutesEnabled && !settings.shapeTutorialSuppressed);
    if (rules.chainCollectOnCentre && hasShapes) rules.EnsureChainCollectSfxLoadedAsync();
}

SkyAirItemsCapture::Plans SkyAirItemsCapture::BuildAll(const SkyAirItemsConfiguration& configuration,
                                                       const FlyingRouteRules& rules) {
    const LevelMechanicType active = LevelMechanicsManager::Instance()->GetActiveLevelMechanics();
    Plans plans;
    for (size_t i = 0; i < configuration.items.size(); ++i) {
        const SkyAirItemSettings& item = configuration.items[i];
        // An item without a template, or one for which CreatePlan gives nothing, is left out. The
        // index passed on is the place in the configuration, so it can differ from the place in
        // the plans.
        if (!rules.TryGetAirItemPrefab(item.id)) SkyAirItemsProvider::ReportMissingPrefab(item.id);
        else if (auto plan = item.CreatePlan(int(i), active)) plans.push_back(std::move(*plan));
    }
    return plans;
}

// In its first race an item has the sky for itself; before that it does not come.
void SkyAirItemsCapture::ApplyAirItemTutorial(Plans& plans, int level, int shapeFirstTimeAppearance) {
    if (level < 1) return;
    // If two items have their debut in the same race, the first in the list is taken and the other
    // gets chance 0.
    const auto debut = std::ranges::find(plans, level, &SkyAirItemPlan::firstTimeAppearance);
    // With debuts at races 3, 5 and 8, race 5 forces the second item and sets the others to 0. In
    // race 6 the first two keep their chances and the third stays at 0. The shapes' first race
    // silences all items but a debuting one.
    for (auto plan = plans.begin(); plan != plans.end(); ++plan) {
        if (plan == debut) {
            plan->maxChancePerRoute = 1;
            plan->isForced = true;
        } else if (debut != plans.end() || level == shapeFirstTimeAppearance || level < plan->firstTimeAppearance) {
            plan->maxChancePerRoute = 0;
        }
    }
}

void SkyAirItemsCapture::ApplyShapeTutorial(SkyRoutePlanSettings& settings, const Plans& plans, int level,
                                            int shapeFirstTimeAppearance) {
    // With shapes first at race 4 and an item's debut at 6, shapes are suppressed in races 1 to 3,
    // active as a tutorial in 4, suppressed again in 6 and ordinary in 5 and 7. If both fall on
    // one race, the shapes are not suppressed.
    const bool isItemTutorial = std::ranges::count(plans, level, &SkyAirItemPlan::firstTimeAppearance) > 0;
    settings.shapeTutorialActive = level >= 1 && level == shapeFirstTimeAppearance;
    settings.shapeTutorialSuppressed =
        level >= 1 && (level < shapeFirstTimeAppearance || (level > shapeFirstTimeAppearance && isItemTutorial));
}

void SkyAirItemsCapture::ApplyForceMode(Plans& plans) {
    const ESkyForceMode mode = FlyingRoutesDebug::Current().ForceMode;
    if (mode == ESkyForceMode::NONE) return;
    // Overwrites whatever the tutorial decided: a plan that fits the mode gets chance 1 and any
    // other gets 0.
    for (SkyAirItemPlan& plan : plans) {
        plan.isForced = mode == ESkyForceMode::ALL || (mode == ESkyForceMode::BOOSTERS && plan.id == "air_booster") ||
                        (mode == ESkyForceMode::OBSTACLES && plan.id == "air_obstacle");
        plan.maxChancePerRoute = plan.isForced ? 1 : 0;
    }
}

}  // namespace flumeway
