// The diagnostics of the maker's services. A context names a module; its categories can be switched off, filtered and
// sent elsewhere one by one. Safe from any thread.
#pragma once

#include <atomic>
#include <exception>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

namespace flumeway {

enum class LogChannelType { None = 0, Local = 1, Remote = 2, All = 3 };
enum class LogVerbosity { Debug = 0, Info = 1, Warning = 2, Error = 3 };

class LogCategory {
public:
    using Adapter = std::function<void(LogVerbosity, const std::string& text)>;

    explicit LogCategory(std::string name);  // writes into the engine's log
    const std::string& Name() const { return name; }
    std::atomic<bool> Enabled = true;
    std::atomic<LogChannelType> ChannelType = LogChannelType::All;
    std::atomic<LogVerbosity> Verbosity = LogVerbosity::Debug;  // the lowest that is written
    std::atomic<bool> ShowsTime = false;
    void AddAdapter(Adapter adapter);

    void Debug(std::string_view message) { Write(LogVerbosity::Debug, {}, message); }
    void DebugTag(std::string_view tag, std::string_view message) { Write(LogVerbosity::Debug, tag, message); }
    void Info(std::string_view message) { Write(LogVerbosity::Info, {}, message); }
    void Warn(std::string_view message) { Write(LogVerbosity::Warning, {}, message); }
    void Error(std::string_view message) { Write(LogVerbosity::Error, {}, message); }
    void ErrorTag(std::string_view tag, std::string_view message) { Write(LogVerbosity::Error, tag, message); }
    void Exception(std::exception_ptr exception) { ExceptionTag(exception, {}, {}); }
    void ExceptionTag(std::exception_ptr exception, std::string_view tag, std::string_view message);

private:
    void Write(LogVerbosity verbosity, std::string_view tag, std::string_view message);

    const std::string name;
    std::mutex lock;
    std::vector<std::shared_ptr<Adapter>> adapters;
};

class LogContext {
public:
    explicit LogContext(std::string name);
    LogContext(const LogContext&) = delete;
    ~LogContext();
    LogCategory& GetOrCreateCategory(std::string_view name);
    static std::vector<std::string> Names();  // of all contexts

    struct Options {
        bool showsTime = false;
        LogVerbosity lowest = LogVerbosity::Debug;
        std::vector<std::string> filteredCategories;  // these write errors only
    };
    static void SetOptionsOfAll(Options options);  // beside each category's own

private:
    const std::string name;
    std::mutex lock;
    std::map<std::string, std::unique_ptr<LogCategory>, std::less<>> categories;
};

// The older log of the same services.
struct TolvexLog {
    static void LogDebug(std::string_view module, std::string_view tag, std::string_view message);
    static void LogError(std::string_view module, std::string_view tag, std::string_view message);
};

}  // namespace flumeway
