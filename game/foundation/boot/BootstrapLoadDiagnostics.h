// The texts of reports about loads that took too long.
#pragma once

#include <string>
#include <string_view>

namespace flumeway {

struct BootstrapLoadDiagnostics {
    static constexpr std::string_view UNKNOWN_CONTEXT = "unknown";
    static std::string FormatWorldTimeout(std::string_view worldId, std::string_view stage, std::string_view address,
                                          int generation, float foregroundSeconds, float wallSeconds, bool focused,
                                          bool paused);
    static std::string FormatLoadingConditionTimeout(std::string_view loadingContext, float timeoutSeconds);
};

}  // namespace flumeway
