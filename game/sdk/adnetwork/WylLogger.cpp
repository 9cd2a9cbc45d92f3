#include "game/sdk/adnetwork/WylLogger.h"

#include "engine/core/Log.h"
#include "engine/core/Static.h"

namespace flumeway {

namespace {

engine::Static<WylLogLevel> currentLogLevel(WylLogLevel::Debug);
engine::Static<std::shared_ptr<IWylCustomLogger>> customLogger;

}  // namespace

WylLogLevel& WylLogger::CurrentLogLevel() { return *currentLogLevel; }
std::shared_ptr<IWylCustomLogger>& WylLogger::CustomLogger() { return *customLogger; }

void WylLogger::Log(std::string_view message, WylLogLevel level) {
    constexpr std::string_view Tag = "[WylSdk]";
    if (*currentLogLevel == WylLogLevel::None || *currentLogLevel < level) return;
    if (*customLogger) (*customLogger)->Log(Tag, message, level);
    else if (level == WylLogLevel::Error) engine::Log::Error("{0} {1}", Tag, message);
    else if (level == WylLogLevel::Warning) engine::Log::Warning("{0} {1}", Tag, message);
    else engine::Log::Info("{0} {1}", Tag, message);
}

}  // namespace flumeway
