/*
 * Passes log lines to standard error and to registered sinks, and tallies errors and exceptions
 * until TakeFaults empties the tally. Put does the work: it copies the sink pointers under the
 * lock and calls them after releasing it, so a sink may itself log or remove a sink. A LogCapture
 * registers a sink of its own, and while one lives, lines neither reach standard error nor count
 * as faults.
 */
#include "engine/core/Log.h"

#include "engine/async/Coroutine.h"
#include "engine/core/Exceptions.h"
#include "engine/core/Static.h"

#include <atomic>
#include <cstdio>
#include <mutex>
#include <typeinfo>

#include <cxxabi.h>

namespace engine {
namespace {

struct Sinks {
    std::mutex lock;
    std::vector<std::pair<int, std::shared_ptr<Log::Sink>>> list;
    int next = 1;
    Log::Faults faults;
};
Sinks& TheSinks() {
    static auto* const sinks = new Sinks;  // used to the very end of the program
    return *sinks;
}
std::atomic<LogLevel> lowest = LogLevel::Info;
std::atomic<int> captures = 0;

}  // namespace

// Rethrows the exception to learn its type, so `error` must not be null.
std::string TextOf(std::exception_ptr error) {
    try {
        std::rethrow_exception(std::move(error));
    } catch (const std::exception& e) {
        int status = 0;
        // The demangled name is allocated with malloc, hence the free below; on failure it is null
        // and the raw type name serves instead.
        char* const name = abi::__cxa_demangle(typeid(e).name(), nullptr, nullptr, &status);
        std::string text = std::string(name ? name : typeid(e).name()) + ": " + e.what();
        std::free(name);
        return text;
    } catch (const Cancelled&) { return "cancelled outside a wait"; } catch (...) {
        return "an exception of unknown type";
    }
}

bool Log::IsOn(LogLevel level) { return level >= lowest; }
void Log::SetLevel(LogLevel level) { lowest = level; }

Log::Faults Log::TakeFaults() {
    Sinks& sinks = TheSinks();
    const std::lock_guard guard(sinks.lock);
    return std::exchange(sinks.faults, {});
}

int Log::AddSink(Sink sink) {
    Sinks& sinks = TheSinks();
    const std::lock_guard guard(sinks.lock);
    sinks.list.emplace_back(sinks.next, std::make_shared<Sink>(std::move(sink)));
    return sinks.next++;
}

void Log::RemoveSink(int handle) {
    Sinks& sinks = TheSinks();
    const std::lock_guard guard(sinks.lock);
    std::erase_if(sinks.list, [&](const auto& entry) { return entry.first == handle; });
}

void Log::Put(LogLevel level, std::string text) {
    static const char* const names[] = {"debug: ", "", "warning: ", "error: ", "exception: "};
    const Line line{level, std::move(text)};
    if (!captures) std::fprintf(stderr, "%s%s\n", names[int(level)], line.text.c_str());
    std::vector<std::shared_ptr<Sink>> targets;
    {
        Sinks& sinks = TheSinks();
        const std::lock_guard guard(sinks.lock);
        // The count goes on past 100 while the texts stop there, which bounds the memory.
        if (level >= LogLevel::Error && !captures && ++sinks.faults.count <= 100)
            sinks.faults.first.push_back(line.text);
        if (sinks.list.empty()) return;
        // The shared pointers keep a sink alive for this call even if another thread removes it
        // meanwhile.
        for (const auto& [handle, sink] : sinks.list) targets.push_back(sink);
    }
    for (const auto& sink : targets) (*sink)(line);
}

// Goes to Put without asking IsOn, so an exception is reported whatever level is set.
void Log::Exception(std::exception_ptr error, std::string_view origin) {
    Put(LogLevel::Exception, TextOf(std::move(error)) + " (in " + std::string(origin) + ")");
}
void Log::CurrentException(std::string_view origin) { Exception(std::current_exception(), origin); }

// Owned by the capture and its sink together, so a Put still running when the capture ends has
// somewhere to write.
struct LogCapture::State {
    std::mutex lock;
    std::vector<Log::Line> lines;
};

LogCapture::LogCapture() : state(std::make_shared<State>()) {
    ++captures;
    handle = Log::AddSink([state = state](const Log::Line& line) {
        const std::lock_guard guard(state->lock);
        state->lines.push_back(line);
    });
}
LogCapture::~LogCapture() {
    Log::RemoveSink(handle);
    --captures;
}
std::vector<Log::Line> LogCapture::Lines() const {
    const std::lock_guard guard(state->lock);
    return state->lines;
}
int LogCapture::Count(std::string_view part) const {
    int count = 0;
    // A line counts once, however often it contains the part.
    for (const Log::Line& line : Lines()) count += line.text.find(part) != std::string::npos;
    return count;
}

}  // namespace engine
