// What the analytics module says about itself, and what became of the events that were sent.
#pragma once

#include <exception>
#include <string>
#include <string_view>
#include <vector>

namespace flumeway {

struct AnalyticsLogger {  // from any thread
    static constexpr std::string_view DefaultTag = "Analytics";
    static void WrappedLog(std::string_view tag, std::string_view message);
    static void WrappedLogError(std::string_view tag, std::string_view message);
    static void WrappedCustomLogException(std::string_view tag, std::exception_ptr exception);
    static void WrappedCustomLogException(std::exception_ptr exception) {
        WrappedCustomLogException(DefaultTag, exception);
    }
};

enum class DebugAnalyticsStateEnum { Sent = 3, SentButErrorFromServer = 4 };

class AnalyticsEventLogger {
public:
    struct Record {
        std::string provider, event;
        DebugAnalyticsStateEnum state;
        std::string error;
    };
    static constexpr size_t Kept = 200;  // the newest records

    static AnalyticsEventLogger& GetInstance();
    void LogEventsSentSuccessfully(const std::vector<std::string>& events) {
        Log(events, DebugAnalyticsStateEnum::Sent, {});
    }
    void LogEventsSentError(const std::vector<std::string>& events, const std::string& error) {
        Log(events, DebugAnalyticsStateEnum::SentButErrorFromServer, error);
    }
    const std::vector<Record>& Records() const { return records; }  // the oldest first

private:
    void Log(const std::vector<std::string>& events, DebugAnalyticsStateEnum state, const std::string& error);
    std::vector<Record> records;
};

}  // namespace flumeway
