// The folder in which events wait for their upload: files of one JSON object a line. One is being written, the others
// are closed and queued. Safe from any thread; what fails is logged on the main thread.
#pragma once

#include <deque>
#include <fstream>
#include <mutex>
#include <string>
#include <vector>

namespace flumeway {

class EventFiles {
public:
    static constexpr int FLUSH_BATCH_SIZE = 10;  // events
    static constexpr size_t EVENT_FILE_STREAM_BUFFER_CHARS = 65536;

    struct Limits {
        int events = 0;   // in one file
        int seconds = 0;  // for which one is written to
    };
    struct Content {
        std::vector<std::string> events;
        int malformed = 0;  // lines
    };

    explicit EventFiles(std::string folder);  // queues what earlier runs have left, the oldest first
    ~EventFiles();

    void Append(std::string line, Limits limits);
    void Flush();
    std::deque<std::string> CloseAndTakeAll();  // paths
    void PutBack(std::string path);

    static Content Read(const std::string& path);                // throws where it cannot
    static bool IsOlderThan(const std::string& path, int days);  // also where it is gone
    static void Delete(const std::string& path);

private:
    bool Open();
    void Write();
    void Close();

    const std::string SaveFolder;
    std::mutex CurrentFileLock;    // guards all below
    std::string _currentFilePath;  // empty: none is open
    std::ofstream _currentFileWriter;
    std::string buffer;                 // what is not flushed yet
    int64_t _currentFileTimeStamp = 0;  // seconds since 1970
    int _currentFileEventCount = 0;
    int _unflushedEventCount = 0;
    int64_t _fileSequence = 0;
    std::deque<std::string> _eventFilesToSend;
};

void LogTrackerFailure(std::exception_ptr failure);  // from any thread

}  // namespace flumeway
