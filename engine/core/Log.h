// What the program says about itself. Safe from any thread; tests and tools add sinks.
#pragma once

#include "engine/core/Format.h"

#include <exception>
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace engine {

enum class LogLevel { Debug, Info, Warning, Error, Exception, None };

class Log {
public:
    struct Line {
        LogLevel level;
        std::string text;
    };
    using Sink = std::function<void(const Line&)>;

    template <class... Args>
    static void Debug(std::string_view pattern, const Args&... args) {
        Write(LogLevel::Debug, pattern, args...);
    }
    template <class... Args>
    static void Info(std::string_view pattern, const Args&... args) {
        Write(LogLevel::Info, pattern, args...);
    }
    template <class... Args>
    static void Warning(std::string_view pattern, const Args&... args) {
        Write(LogLevel::Warning, pattern, args...);
    }
    template <class... Args>
    static void Error(std::string_view pattern, const Args&... args) {
        Write(LogLevel::Error, pattern, args...);
    }
    // The exception being handled, with where it left ("PathFollower.OnFrame of 'Rider'").
    static void CurrentException(std::string_view origin);
    static void Exception(std::exception_ptr error, std::string_view origin);

    static void SetLevel(LogLevel lowest);
    static int AddSink(Sink sink);
    static void RemoveSink(int handle);

    // Errors and exceptions that no LogCapture has seen. They fail tests and scripted runs.
    struct Faults {
        int count = 0;
        std::vector<std::string> first;  // the texts of the first hundred
    };
    static Faults TakeFaults();  // those since the last call

private:
    template <class... Args>
    static void Write(LogLevel level, std::string_view pattern, const Args&... args) {
        if (!IsOn(level)) return;
        if constexpr (sizeof...(Args) == 0) Put(level, std::string(pattern));
        else Put(level, Format(pattern, args...));
    }
    static bool IsOn(LogLevel level);
    static void Put(LogLevel level, std::string text);
};

// Keeps what is logged during its life, and keeps it from the terminal. Errors that it sees count as meant.
class LogCapture {
public:
    LogCapture();
    ~LogCapture();
    std::vector<Log::Line> Lines() const;
    int Count(std::string_view part) const;  // lines that contain it
    bool Has(std::string_view part) const { return Count(part) > 0; }

private:
    struct State;
    std::shared_ptr<State> state;
    int handle;
};

}  // namespace engine
