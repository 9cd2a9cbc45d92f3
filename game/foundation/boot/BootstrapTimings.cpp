/*
 * Collects the lengths of the boot's phases and hands them out once as JSON. Mark() measures from
 * the mark before it, so each phase must be marked when it ends, in order.
 */
#include "game/foundation/boot/BootstrapTimings.h"

#include "engine/core/Maths.h"
#include "engine/data/Json.h"

namespace flumeway {

using engine::Json;

void BootstrapTimings::Mark(std::string_view phaseKey, double nowSeconds) {
    // Marks at 1.2 and 3.0 seconds store 1200 and 1800; the first counts from 0. A repeated key
    // overwrites its earlier time.
    _phases[std::string(phaseKey)] = ToMilliseconds(nowSeconds - std::exchange(_lastMarkSeconds, nowSeconds));
}

std::optional<Json> BootstrapTimings::TryTakeContext(double interactableSeconds, std::string_view graphicsApi,
                                                     std::string_view qualityLevel, std::string_view renderResolution) {
    if (std::exchange(_taken, true)) return std::nullopt;
    Json context = Json::Object();
    for (const auto& [key, milliseconds] : _phases) context.Set(key, milliseconds);
    // The total comes from the caller's clock, not from the sum of the phases, so it includes
    // unmarked time.
    context.Set(KEY_TOTAL, ToMilliseconds(interactableSeconds));
    context.Set(KEY_KVY_WATCHDOG, int(kvyWatchdog));
    context.Set(KEY_WAS_PAUSED, int(wasPaused));
    context.Set(KEY_GRAPHICS_API, graphicsApi);
    context.Set(KEY_QUALITY_LEVEL, qualityLevel);
    context.Set(KEY_RENDER_RESOLUTION, renderResolution);
    return context;
}

int BootstrapTimings::ToMilliseconds(double seconds) { return engine::RoundToInt(engine::Max(seconds, 0.0) * 1000); }

}  // namespace flumeway
