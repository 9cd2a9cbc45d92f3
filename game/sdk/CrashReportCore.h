// Where reports of faults go. This base takes every call and does nothing.
#pragma once

#include <exception>
#include <string>
#include <string_view>

namespace flumeway {

class CrashReportCore {
public:
    virtual ~CrashReportCore() = default;
    virtual void Initialize() {}
    virtual int GetCrashReporter() const { return 1; }
    virtual void ForceCrashReporter(int) {}
    virtual void LogLevelStart(std::string_view) {}
    virtual void LogLevelFinish(std::string_view) {}
    virtual void LogException(std::exception_ptr) {}
    virtual void SetCustomData(std::string_view, std::string_view) {}  // goes with every later report
    virtual void Log(std::string_view) {}
    virtual void LogAdEvent(std::string_view) {}
    virtual void SetUserId(std::string_view) {}
    virtual void SetUserProfile(std::string_view) {}
    virtual int GetUserPercentage() const { return 0; }
    virtual std::string IntegrationCheck() const { return {}; }
};

}  // namespace flumeway
