/*
 * Filters messages by a category's own switches and by options common to all contexts, puts time,
 * category and tag in front, and hands the text to the category's adapters. Contexts make
 * categories on demand and enter themselves in one list for the whole process. That list and the
 * common options share one lock, while each category's lock guards its adapters. Neither is held
 * while adapters run.
 */
#include "game/sdk/core/LogContext.h"

#include "engine/core/DateTime.h"
#include "engine/core/Exceptions.h"
#include "engine/core/Log.h"

#include <algorithm>

namespace flumeway {

using engine::Log;

namespace {

struct Contexts {
    std::mutex lock;
    std::vector<std::pair<const LogContext*, std::string>> all;
    LogContext::Options options;
};
Contexts& TheContexts() {
    static auto* const contexts = new Contexts;  // contexts are statics that end in any order
    return *contexts;
}

// The text goes in as an argument, not as the format, so braces in a message are not taken for
// placeholders.
void WriteToLog(LogVerbosity verbosity, const std::string& text) {
    switch (verbosity) {
        case LogVerbosity::Debug: return Log::Debug("{0}", text);
        case LogVerbosity::Info: return Log::Info("{0}", text);
        case LogVerbosity::Warning: return Log::Warning("{0}", text);
        case LogVerbosity::Error: return Log::Error("{0}", text);
    }
}

}  // namespace

// Adapters added later write beside the engine's log, not in its place.
LogCategory::LogCategory(std::string name) : name(std::move(name)) { AddAdapter(WriteToLog); }

void LogCategory::AddAdapter(Adapter adapter) {
    const std::lock_guard guard(lock);
    adapters.push_back(std::make_shared<Adapter>(std::move(adapter)));
}

// Nothing is put between message and exception text, so the message brings its own separator.
void LogCategory::ExceptionTag(std::exception_ptr exception, std::string_view tag, std::string_view message) {
    ErrorTag(tag, std::string(message) + engine::TextOf(exception));
}

void LogCategory::Write(LogVerbosity verbosity, std::string_view tag, std::string_view message) {
    if (!Enabled || ChannelType == LogChannelType::None || verbosity < Verbosity) return;
    bool showsTime = ShowsTime;
    {
        const std::lock_guard guard(TheContexts().lock);
        const LogContext::Options& options = TheContexts().options;
        // Both thresholds must be met: with a common lowest of Warning, Info is dropped even if
        // the category allows Debug. A filtered category needs Error whatever the lowest is.
        if (verbosity < (std::ranges::count(options.filteredCategories, name) ? LogVerbosity::Error : options.lowest))
            return;
        showsTime |= options.showsTime;
    }
    std::string text = showsTime ? engine::DateTime::UtcNow().ToText("HH:mm:ss ") : std::string();
    text += "[" + name + "] ";
    if (!tag.empty()) text += "[" + std::string(tag) + "] ";
    text += message;
    // Copied so that an adapter can log or add adapters itself without locking the same mutex
    // twice.
    std::vector<std::shared_ptr<Adapter>> targets;
    {
        const std::lock_guard guard(lock);
        targets = adapters;
    }
    for (const auto& adapter : targets) (*adapter)(verbosity, text);
}

LogContext::LogContext(std::string name) : name(std::move(name)) {
    const std::lock_guard guard(TheContexts().lock);
    // The parameter has been moved from by now, so the entry copies the member.
    TheContexts().all.emplace_back(this, this->name);
}
LogContext::~LogContext() {
    const std::lock_guard guard(TheContexts().lock);
    std::erase_if(TheContexts().all, [this](const auto& entry) { return entry.first == this; });
}

// Search and insertion share one lock, so two threads asking for one name get the same category.
// The reference holds as long as the context lives.
LogCategory& LogContext::GetOrCreateCategory(std::string_view wanted) {
    const std::lock_guard guard(lock);
    const auto found = categories.find(wanted);
    if (found != categories.end()) return *found->second;
    return *categories.emplace(wanted, std::make_unique<LogCategory>(std::string(wanted))).first->second;
}

void LogContext::SetOptionsOfAll(Options options) {
    const std::lock_guard guard(TheContexts().lock);
    TheContexts().options = std::move(options);
}

// Two contexts of the same name are listed twice.
std::vector<std::string> LogContext::Names() {
    const std::lock_guard guard(TheContexts().lock);
    std::vector<std::string> names;
    for (const auto& [context, name] : TheContexts().all) names.push_back(name);
    return names;
}

// Goes out at the engine's info level, past the categories and their filters.
void TolvexLog::LogDebug(std::string_view module, std::string_view tag, std::string_view message) {
    Log::Info("[{0}] [{1}] {2}", module, tag, message);
}
void TolvexLog::LogError(std::string_view module, std::string_view tag, std::string_view message) {
    Log::Error("[{0}] [{1}] {2}", module, tag, message);
}

}  // namespace flumeway
