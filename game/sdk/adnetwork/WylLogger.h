// The ad network's log. It is set up on the main thread before the plug-in starts, and written to from any.
#pragma once

#include <memory>
#include <string_view>

namespace flumeway {

enum class WylLogLevel { None = 0, Error = 1, Warning = 2, Debug = 3 };

class IWylCustomLogger {
public:
    virtual ~IWylCustomLogger() = default;
    virtual void Log(std::string_view tag, std::string_view message, WylLogLevel level) = 0;
};

struct WylLogger {
    static WylLogLevel& CurrentLogLevel();                     // what lies above it is dropped
    static std::shared_ptr<IWylCustomLogger>& CustomLogger();  // none: the engine's log

    static void Log(std::string_view message, WylLogLevel level);
    static void LogError(std::string_view message) { Log(message, WylLogLevel::Error); }
    static void LogWarning(std::string_view message) { Log(message, WylLogLevel::Warning); }
    static void LogDebug(std::string_view message) { Log(message, WylLogLevel::Debug); }
};

}  // namespace flumeway
