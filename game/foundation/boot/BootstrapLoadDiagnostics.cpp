/*
 * Builds each report as a single line from the values passed in, and keeps nothing.
 */
#include "game/foundation/boot/BootstrapLoadDiagnostics.h"

#include "engine/core/Format.h"

namespace flumeway {

std::string BootstrapLoadDiagnostics::FormatWorldTimeout(std::string_view worldId, std::string_view stage,
                                                         std::string_view address, int generation,
                                                         float foregroundSeconds, float wallSeconds, bool focused,
                                                         bool paused) {
    // Measured as in ForegroundElapsedTimer, wall time above foreground time means that the wait
    // included time without focus, time paused or frames longer than its cap.
    return engine::Format(
        "{0}: world={1}, stage={2}, address={3}, generation={4}, foreground={5:F1}s, wall={6:F1}s, focused={7}, "
        "paused={8}",
        "WorldManager", worldId, stage, address, generation, foregroundSeconds, wallSeconds, focused, paused);
}
std::string BootstrapLoadDiagnostics::FormatLoadingConditionTimeout(std::string_view loadingContext,
                                                                    float timeoutSeconds) {
    // The placeholders are not in the order of the parameters: {1} is the time and {2} the
    // context. An empty context is replaced, so the field is not left blank.
    return engine::Format("{0} timed out after {1:F0}s waiting for load condition (context={2})", "LoadingView",
                          timeoutSeconds, loadingContext.empty() ? UNKNOWN_CONTEXT : loadingContext);
}

}  // namespace flumeway
