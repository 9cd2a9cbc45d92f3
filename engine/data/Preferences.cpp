// The values live in memory; a thread of its own writes them. What it has not yet written waits as one
// set of changes that always ends at a frame's end, so the file never holds half of a call chain.
//
// A second file holds the values as they were at the last sound start or end; a damaged store is restored from it.
#include "engine/data/Preferences.h"

#include "engine/core/Log.h"
#include "engine/core/Static.h"
#include "engine/scene/Loop.h"

#include <condition_variable>
#include <filesystem>
#include <mutex>
#include <optional>
#include <thread>
#include <unordered_map>
#include <variant>

#include <fcntl.h>
#include <sqlite3.h>
#include <sys/file.h>
#include <unistd.h>

namespace engine {
namespace {

using Value = std::variant<int, float, std::string>;
struct KeyHash : std::hash<std::string_view> {
    using is_transparent = void;
};
template <class T>
using ByKey = std::unordered_map<std::string, T, KeyHash, std::equal_to<>>;
using Changes = ByKey<std::optional<Value>>;  // nothing: deleted

constexpr auto RetryAfter = std::chrono::seconds(5);

// The file is no store any more, as opposed to one that cannot be reached or written right now.
struct Damaged : std::runtime_error {
    using runtime_error::runtime_error;
};
// SQLite refuses to write it, which one wrong byte of its header is enough for.
struct ReadOnly : std::runtime_error {
    using runtime_error::runtime_error;
};

// The file, used by one thread at a time. Throws what SQLite says.
class Database {
public:
    explicit Database(const std::string& path) {
        const int opened =
            sqlite3_open_v2(path.c_str(), &database, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE, nullptr);
        closer.reset(database);
        if (opened != SQLITE_OK) Fail();
        // Exclusive: the write-ahead log needs no shared memory then. Full: on disk when a commit returns.
        Run("PRAGMA locking_mode=EXCLUSIVE; PRAGMA journal_mode=WAL; PRAGMA synchronous=FULL;"
            "CREATE TABLE IF NOT EXISTS preferences(key TEXT PRIMARY KEY, value) WITHOUT ROWID");
        const Statement check(*this, "PRAGMA quick_check(1)");
        if (check.Next() && check.Text(0) != "ok") throw Damaged(check.Text(0));
    }

    ByKey<Value> ReadAll() {
        ByKey<Value> all;
        const Statement rows(*this, "SELECT key, value FROM preferences");
        while (rows.Next()) {
            Value value;
            const int kind = sqlite3_column_type(rows.statement, 1);
            if (kind == SQLITE_INTEGER) value = int(sqlite3_column_int64(rows.statement, 1));
            else if (kind == SQLITE_FLOAT) value = float(sqlite3_column_double(rows.statement, 1));
            else if (kind == SQLITE_NULL) value = std::numeric_limits<float>::quiet_NaN();  // SQLite keeps no NaN
            else value = rows.Text(1);
            all.emplace(rows.Text(0), std::move(value));
        }
        return all;
    }

    // SQLite notices damage to its structure only. A store without a sum (user_version 0) is taken as it is.
    bool MatchesItsSum() {
        const Statement stored(*this, "PRAGMA user_version");
        const int sum = stored.Next() ? sqlite3_column_int(stored.statement, 0) : 0;
        return sum == 0 || sum == Sum();
    }
    void TryWriting() { Run("DELETE FROM preferences WHERE 0"); }
    bool IsGone() const {  // deleted or moved away under its open file, which takes values all the same
        int hasMoved = 0;
        sqlite3_file_control(database, "main", SQLITE_FCNTL_HAS_MOVED, &hasMoved);
        return hasMoved != 0;
    }

    void Write(const Changes& changes) {
        Run("BEGIN IMMEDIATE");
        try {
            // By their names: a later version's table may have more columns, which keep what they hold.
            const Statement put(*this,
                                "INSERT INTO preferences(key, value) VALUES(?, ?) "
                                "ON CONFLICT(key) DO UPDATE SET value = excluded.value");
            const Statement remove(*this, "DELETE FROM preferences WHERE key = ?");
            for (const auto& [key, value] : changes) {
                const Statement& use = value ? put : remove;
                use.Bind(1, key);
                if (value) std::visit([&](const auto& plain) { use.Bind(2, plain); }, *value);
                use.Next();
                sqlite3_reset(use.statement);
            }
            Run(Format("PRAGMA user_version={0}; COMMIT", Sum()).c_str());
        } catch (...) {
            sqlite3_exec(database, "ROLLBACK", nullptr, nullptr, nullptr);  // fails where SQLite did it already
            throw;
        }
    }

private:
    struct Statement {
        Statement(Database& owner, const char* text) : owner(owner) {
            if (sqlite3_prepare_v2(owner.database, text, -1, &statement, nullptr) != SQLITE_OK) owner.Fail();
        }
        Statement(const Statement&) = delete;
        ~Statement() { sqlite3_finalize(statement); }
        bool Next() const {
            const int result = sqlite3_step(statement);
            if (result != SQLITE_ROW && result != SQLITE_DONE) owner.Fail();
            return result == SQLITE_ROW;
        }
        void Bind(int place, int value) const { sqlite3_bind_int(statement, place, value); }
        void Bind(int place, float value) const { sqlite3_bind_double(statement, place, double(value)); }
        void Bind(int place, const std::string& value) const {
            sqlite3_bind_text64(statement, place, value.data(), value.size(), SQLITE_STATIC, SQLITE_UTF8);
        }
        std::string Text(int column) const {
            const auto* const text = reinterpret_cast<const char*>(sqlite3_column_text(statement, column));
            return text ? std::string(text, size_t(sqlite3_column_bytes(statement, column))) : std::string();
        }
        Database& owner;
        sqlite3_stmt* statement = nullptr;
    };

    int Sum() {
        uint32_t sum = 2166136261;  // FNV-1a
        const Statement rows(*this, "SELECT key, value FROM preferences");
        while (rows.Next()) {
            const int kind = sqlite3_column_type(rows.statement, 1);
            const std::string value =
                kind == SQLITE_FLOAT ? ToText(sqlite3_column_double(rows.statement, 1)) : rows.Text(1);
            for (const char byte : rows.Text(0) + char(kind) + value) sum = (sum ^ uint8_t(byte)) * 16777619;
        }
        return int(sum >> 1 | 1);
    }
    void Run(const char* text) {
        if (sqlite3_exec(database, text, nullptr, nullptr, nullptr) != SQLITE_OK) Fail();
    }
    [[noreturn]] void Fail() const {
        const int problem = sqlite3_errcode(database);
        const std::string text = sqlite3_errmsg(database);
        if (problem == SQLITE_NOTADB || problem == SQLITE_CORRUPT || problem == SQLITE_ERROR) throw Damaged(text);
        if (problem == SQLITE_READONLY) throw ReadOnly(text);
        throw std::runtime_error(text);
    }
    struct Closer {
        void operator()(sqlite3* open) const { sqlite3_close_v2(open); }
    };
    sqlite3* database = nullptr;
    std::unique_ptr<sqlite3, Closer> closer;
};

std::string StorePath(const std::string& folder) { return folder + "/preferences.db"; }
std::string CopyPath(const std::string& folder) { return folder + "/preferences.copy.db"; }

// A store with just these values takes the place of what is there, whole or not at all.
void WriteStore(const std::string& path, const ByKey<Value>& values) {
    const std::string fresh = path + ".new";
    for (const char* const ending : {"", "-wal", "-journal"}) std::filesystem::remove(fresh + ending);
    Database(fresh).Write({values.begin(), values.end()});
    if (std::filesystem::exists(fresh + "-wal")) throw std::runtime_error("there is no room to finish " + fresh);
    std::filesystem::remove(path + "-wal");
    std::filesystem::rename(fresh, path);
}

// Without touching it or its folder: SQLite needs to write beside a file even to read it.
std::optional<ByKey<Value>> ReadStore(const std::string& path) {
    std::error_code problem;
    std::string folder = (std::filesystem::temp_directory_path(problem) / "preferences-XXXXXX").string();
    if (std::filesystem::file_size(path, problem) == 0 || problem || !mkdtemp(folder.data())) return {};
    std::optional<ByKey<Value>> values;
    try {
        for (const char* const ending : {"", "-wal"}) {
            if (!std::filesystem::exists(path + ending)) continue;
            std::filesystem::copy_file(path + ending, StorePath(folder) + ending);
            std::filesystem::permissions(StorePath(folder) + ending, std::filesystem::perms::owner_all);
        }
        values = Database(StorePath(folder)).ReadAll();
    } catch (const std::exception& error) { Log::Warning("{0} cannot be read: {1}", path, error.what()); }
    std::filesystem::remove_all(folder, problem);
    return values;
}

struct Store {
    std::string folder;
    int lockFile = -1;
    ByKey<Value> values;
    Changes changes;  // since the last snapshot
    bool saveAsked = false;
    int saves = 0;

    // Shared with the writing thread.
    std::mutex lock;
    std::condition_variable wake, written;
    Changes pending;  // snapshots that are not on disk yet
    bool writing = false, closing = false, hurry = false, failed = false;
    std::unique_ptr<Database> database;  // the writer's alone while it runs
    std::thread writer;
};
Store& The() {
    static auto* const store = new Store;
    return *store;
}

// By whoever uses the database at that time.
void KeepCopy() {
    const std::string path = CopyPath(The().folder);
    try {
        const ByKey<Value> values = The().database->ReadAll();
        if (!values.empty() || std::filesystem::exists(path)) WriteStore(path, values);
    } catch (const std::exception& error) { Log::Warning("The copy {0} was not renewed: {1}", path, error.what()); }
}

// The open file still knows all values. By whoever uses the database at that time.
void BringBackIfGone() {
    Store& store = The();
    if (!store.database->IsGone()) return;
    const std::string path = StorePath(store.folder);
    std::filesystem::create_directories(store.folder);
    WriteStore(path, store.database->ReadAll());
    store.database = std::make_unique<Database>(path);
    Log::Warning("{0} had been taken away while the game ran; it was written anew", path);
}

void WriteChanges() {
    Store& store = The();
    KeepCopy();
    std::unique_lock guard(store.lock);
    for (;;) {
        store.wake.wait(guard, [&] { return store.closing || !store.pending.empty(); });
        if (store.pending.empty()) return;
        const Changes batch = std::exchange(store.pending, {});
        store.writing = true;
        guard.unlock();
        std::string problem;
        try {
            store.database->Write(batch);
            BringBackIfGone();
        } catch (const std::exception& error) { problem = error.what(); }
        guard.lock();
        store.writing = false;
        const bool failedBefore = std::exchange(store.failed, !problem.empty());
        if (store.failed) {
            for (const auto& [key, value] : batch) store.pending.emplace(key, value);  // newer values stay
            if (!failedBefore) Log::Error("The stored values could not be written and are tried again: {0}", problem);
        } else if (failedBefore) {
            Log::Info("The stored values are written again");
        }
        store.hurry = false;
        store.written.notify_all();
        if (!store.failed) continue;
        if (store.closing) return;
        store.wake.wait_for(guard, RetryAfter, [&] { return store.closing || store.hurry; });
    }
}

void TakeSnapshot(bool hurry) {
    Store& store = The();
    store.saveAsked = false;
    if (!store.writer.joinable()) return store.changes.clear();
    const std::lock_guard guard(store.lock);
    for (auto& [key, value] : std::exchange(store.changes, {})) store.pending.insert_or_assign(key, std::move(value));
    store.hurry |= hurry;
    store.wake.notify_one();
}

void AtEndOfFrame() {
    if (The().saveAsked) TakeSnapshot(false);
}

// A restart of the engine begins without an opened store.
struct ClosedAtRestart {
    ClosedAtRestart() = default;
    ClosedAtRestart(const ClosedAtRestart&) = delete;
    ~ClosedAtRestart() { Preferences::Close(); }
};
Static<ClosedAtRestart> closedAtRestart;

void SetAside(const std::string& path, std::string_view problem) {
    std::string aside;
    for (int i = 1; std::filesystem::exists(aside = path + ".damaged" + std::to_string(i)); ++i) {}
    std::error_code ignored;
    std::filesystem::rename(path, aside, ignored);
    std::filesystem::rename(path + "-wal", aside + "-wal", ignored);
    Log::Error("The stored values are damaged ({0}); they were set aside as {1}", problem, aside);
}

std::unique_ptr<Database> OpenForWriting(const std::string& path, ByKey<Value>& values) {
    auto database = std::make_unique<Database>(path);
    values = database->ReadAll();
    database->TryWriting();
    return database;
}

void RestoreFromCopy(const std::string& folder) {
    const std::optional<ByKey<Value>> values = ReadStore(CopyPath(folder));
    if (!values) return;
    WriteStore(StorePath(folder), *values);
    Log::Warning("The stored values were restored from {0}", CopyPath(folder));
}

// Mends what can be mended. Whenever the process dies on the way, the next start finds the store or its copy.
std::unique_ptr<Database> OpenOrRestore(const std::string& folder, ByKey<Value>& values) {
    const std::string path = StorePath(folder);
    try {
        if (std::filesystem::exists(path) && !std::filesystem::is_empty(path)) {
            auto database = OpenForWriting(path, values);
            if (database->MatchesItsSum() || !ReadStore(CopyPath(folder))) return database;  // better than nothing
            throw Damaged("a value is not what was written");
        }
    } catch (const Damaged& damage) { SetAside(path, damage.what()); } catch (const ReadOnly& refusal) {
        const std::optional<ByKey<Value>> readable = access(path.c_str(), W_OK) == 0 ? ReadStore(path) : std::nullopt;
        if (!readable) throw;
        WriteStore(CopyPath(folder), *readable);
        SetAside(path, refusal.what());
    }
    RestoreFromCopy(folder);
    return OpenForWriting(path, values);
}

template <class T>
T Get(std::string_view key, T otherwise) {
    const auto found = The().values.find(key);
    const T* const value = found == The().values.end() ? nullptr : std::get_if<T>(&found->second);
    return value ? *value : std::move(otherwise);
}

template <class T>
void Set(std::string_view key, T value) {
    Store& store = The();
    const auto found = store.values.find(key);
    if (found == store.values.end()) {
        store.values.emplace(key, value);
    } else {
        const T* const before = std::get_if<T>(&found->second);
        if (before && *before == value) return;
        found->second = value;
    }
    if (const auto changed = store.changes.find(key); changed != store.changes.end())
        changed->second = std::move(value);
    else store.changes.emplace(key, std::move(value));
}

}  // namespace

bool Preferences::Open(const std::string& folder) {
    Close();
    Store& store = The();
    store.folder = folder;
    std::error_code problem;
    std::filesystem::create_directories(folder, problem);
    store.lockFile = open((folder + "/lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0644);
    if (store.lockFile >= 0 && flock(store.lockFile, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK) {
        Log::Error("Another running game uses the stored values in {0}", folder);
        Close();
        return false;
    }
    try {
        store.database = OpenOrRestore(folder, store.values);
        store.writer = std::thread(WriteChanges);
    } catch (const std::exception& error) {
        Log::Error("Nothing can be stored in {0}; this run will be forgotten: {1}", folder, error.what());
        std::optional<ByKey<Value>> values = ReadStore(StorePath(folder));
        if (!values) values = ReadStore(CopyPath(folder));
        if (values) store.values = std::move(*values);
    }
    Loop::Ended().Remove(&AtEndOfFrame);
    Loop::Ended().Add(&AtEndOfFrame);
    return true;
}

void Preferences::Close() {
    Store& store = The();
    if (store.writer.joinable()) {
        SaveNow();
        {
            const std::lock_guard guard(store.lock);
            store.closing = true;
            store.wake.notify_one();
        }
        store.writer.join();
        try {
            BringBackIfGone();
        } catch (const std::exception& error) { Log::Error("The stored values are lost: {0}", error.what()); }
        if (!store.failed) KeepCopy();
    }
    store.database.reset();
    if (store.lockFile >= 0) close(store.lockFile);
    store.lockFile = -1;
    store.values.clear();
    store.changes.clear();
    store.pending.clear();
    store.folder.clear();
    store.saveAsked = store.closing = store.hurry = store.failed = false;
    store.saves = 0;
}

bool Preferences::Has(std::string_view key) { return The().values.contains(key); }
int Preferences::GetInt(std::string_view key, int otherwise) { return Get<int>(key, otherwise); }
float Preferences::GetFloat(std::string_view key, float otherwise) { return Get<float>(key, otherwise); }
std::string Preferences::GetText(std::string_view key, std::string_view otherwise) {
    return Get(key, std::string(otherwise));
}
std::string_view Preferences::PeekText(std::string_view key) {
    const auto found = The().values.find(key);
    const std::string* const text = found == The().values.end() ? nullptr : std::get_if<std::string>(&found->second);
    return text ? *text : std::string_view();
}
void Preferences::SetInt(std::string_view key, int value) { Set(key, value); }
void Preferences::SetFloat(std::string_view key, float value) { Set(key, value); }
void Preferences::SetText(std::string_view key, std::string_view value) { Set(key, std::string(value)); }

void Preferences::Delete(std::string_view key) {
    Store& store = The();
    const auto found = store.values.find(key);
    if (found == store.values.end()) return;
    store.changes.insert_or_assign(found->first, std::nullopt);
    store.values.erase(found);
}
void Preferences::DeleteAll() {
    Store& store = The();
    for (const auto& [key, value] : store.values) store.changes.insert_or_assign(key, std::nullopt);
    store.values.clear();
}

void Preferences::Save() {
    The().saveAsked = true;
    ++The().saves;
}

bool Preferences::SaveNow() {
    ++The().saves;
    TakeSnapshot(true);
    return AwaitWriting();
}

bool Preferences::AwaitWriting() {
    Store& store = The();
    if (!store.writer.joinable()) return false;
    std::unique_lock guard(store.lock);
    store.written.wait(guard,
                       [&] { return !store.writing && (store.pending.empty() || (store.failed && !store.hurry)); });
    return store.pending.empty();
}

int Preferences::SaveCount() { return The().saves; }
const std::string& Preferences::Folder() { return The().folder; }

}  // namespace engine
