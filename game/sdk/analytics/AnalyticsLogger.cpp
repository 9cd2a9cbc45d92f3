#include "game/sdk/analytics/AnalyticsLogger.h"

#include "engine/core/Static.h"
#include "game/sdk/core/LogContext.h"

namespace flumeway {

namespace {

LogCategory& Category() {
    static LogContext context("TolvexBrume");  // outlives restarts
    return context.GetOrCreateCategory("Analytics");
}
engine::Static<AnalyticsEventLogger> instance;

}  // namespace

void AnalyticsLogger::WrappedLog(std::string_view tag, std::string_view message) { Category().DebugTag(tag, message); }
void AnalyticsLogger::WrappedLogError(std::string_view tag, std::string_view message) {
    Category().ErrorTag(tag, message);
}
void AnalyticsLogger::WrappedCustomLogException(std::string_view tag, std::exception_ptr exception) {
    Category().ExceptionTag(exception, tag, "Exception happened on Analytics Module: ");
}

AnalyticsEventLogger& AnalyticsEventLogger::GetInstance() { return *instance; }

void AnalyticsEventLogger::Log(const std::vector<std::string>& events, DebugAnalyticsStateEnum state,
                               const std::string& error) {
    for (const std::string& event : events) records.push_back({"TolvexAnalytics", event, state, error});
    if (records.size() > Kept) records.erase(records.begin(), records.end() - ptrdiff_t(Kept));
}

}  // namespace flumeway
