#include "game/sdk/analytics/EventFiles.h"

#include "engine/core/Format.h"
#include "engine/data/Json.h"
#include "game/sdk/TolvexBrume.h"
#include "game/sdk/analytics/AnalyticsLogger.h"
#include "game/sdk/core/Extensions.h"
#include "game/sdk/core/UnityThreadExecutor.h"

#include <filesystem>

namespace flumeway {

using namespace engine;

namespace {

namespace fs = std::filesystem;

fs::filesystem_error FileError(const char* what, const std::string& path) {
    return fs::filesystem_error(what, path, std::error_code(errno, std::generic_category()));
}

bool IsCompleteObject(std::string_view line) {
    try {
        return Json::Parse(line).IsObject();
    } catch (const JsonError&) { return false; }
}

}  // namespace

void LogTrackerFailure(std::exception_ptr failure) {
    UnityThreadExecutor::Execute([failure] {
        try {
            std::rethrow_exception(failure);
        } catch (const std::system_error&) {
            AnalyticsLogger::WrappedCustomLogException("Tracker", failure);
        } catch (...) { TolvexBrume::LogException(failure); }
    });
}

EventFiles::EventFiles(std::string folder) : SaveFolder(std::move(folder)) {
    std::error_code ignored;
    fs::create_directories(SaveFolder, ignored);
    // The length goes before the name, so that the tenth file of one moment follows the ninth.
    std::vector<std::tuple<fs::file_time_type, size_t, std::string>> found;
    for (const fs::directory_entry& file : fs::directory_iterator(SaveFolder, ignored))
        if (file.is_regular_file(ignored) && !file.path().filename().string().starts_with("."))
            found.emplace_back(file.last_write_time(ignored), file.path().string().size(), file.path());
    std::ranges::sort(found);
    for (const auto& [written, length, path] : found) _eventFilesToSend.push_back(path);
}

EventFiles::~EventFiles() { Close(); }

bool EventFiles::Open() {
    std::error_code ignored;
    fs::create_directories(SaveFolder, ignored);  // a wipe of all data takes it along
    const int64_t now = TimeUtils::NowInMilliseconds();
    std::string path;
    do path = Format("{0}events_{1}_{2}.json", SaveFolder, now, ++_fileSequence);
    while (fs::exists(path, ignored));  // after a clock was set back
    _currentFileWriter = std::ofstream(path, std::ios::binary);
    if (!_currentFileWriter) {
        LogTrackerFailure(std::make_exception_ptr(FileError("cannot be made", path)));
        return false;
    }
    _currentFilePath = path;
    _currentFileTimeStamp = now / 1000;
    _currentFileEventCount = 0;
    return true;
}

void EventFiles::Write() {
    _unflushedEventCount = 0;
    if (buffer.empty()) return;
    const bool isWritten = bool(_currentFileWriter << buffer << std::flush);
    buffer.clear();
    if (isWritten) return;
    LogTrackerFailure(std::make_exception_ptr(FileError("cannot be written", _currentFilePath)));
    Close();  // it may end in a torn line, which must not take the next one with it
}

void EventFiles::Close() {
    Write();
    if (_currentFilePath.empty()) return;
    _currentFileWriter.close();
    _eventFilesToSend.push_back(std::exchange(_currentFilePath, {}));
}

void EventFiles::Append(std::string line, Limits limits) {
    std::erase(line, '\n');
    if (line.empty()) return;
    const std::lock_guard guard(CurrentFileLock);
    if (_currentFileEventCount >= limits.events ||
        TimeUtils::NowInMilliseconds() / 1000 > _currentFileTimeStamp + limits.seconds)
        Close();
    if (buffer.size() + line.size() >= EVENT_FILE_STREAM_BUFFER_CHARS) Write();
    if (_currentFilePath.empty() && !Open()) return;
    buffer.append(line).push_back('\n');
    ++_currentFileEventCount;
    if (++_unflushedEventCount >= FLUSH_BATCH_SIZE || buffer.size() >= EVENT_FILE_STREAM_BUFFER_CHARS) Write();
}

void EventFiles::Flush() {
    const std::lock_guard guard(CurrentFileLock);
    Write();
}

std::deque<std::string> EventFiles::CloseAndTakeAll() {
    const std::lock_guard guard(CurrentFileLock);
    Close();
    return std::exchange(_eventFilesToSend, {});
}

void EventFiles::PutBack(std::string path) {
    const std::lock_guard guard(CurrentFileLock);
    _eventFilesToSend.push_back(std::move(path));
}

EventFiles::Content EventFiles::Read(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    if (!file) throw FileError("cannot be read", path);
    Content content;
    for (std::string line; std::getline(file, line);) {
        if (IsCompleteObject(line)) content.events.push_back(line);
        else if (!line.empty()) ++content.malformed;
    }
    return content;
}

bool EventFiles::IsOlderThan(const std::string& path, int days) {
    std::error_code error;
    const fs::file_time_type written = fs::last_write_time(path, error);
    return error || std::chrono::duration<double>(fs::file_time_type::clock::now() - written).count() > days * 86400.0;
}

void EventFiles::Delete(const std::string& path) {
    try {
        fs::remove(path);
    } catch (...) { LogTrackerFailure(std::current_exception()); }
}

}  // namespace flumeway
