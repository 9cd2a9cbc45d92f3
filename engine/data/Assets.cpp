// One entry for each address and loader. Building is always done on the main thread and in one go, with all that
// the asset refers to; a load in the background first reads all those files on workers.
#include "engine/data/Assets.h"

#include "engine/core/Log.h"
#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/data/AssetTable.h"
#include "engine/data/BackgroundLoading.h"
#include "engine/data/Palette.h"
#include "engine/data/Template.h"
#include "engine/scene/Scene.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <set>
#include <sstream>

namespace engine {
namespace {

// With the point; only one in the last part of the path counts. "ui/ring.png" gives ".png", while
// "v1.2/ring" gives nothing.
std::string EndingOf(std::string_view path) {
    const size_t point = path.rfind('.');
    return point == path.npos || path.find('/', point) != path.npos ? std::string() : std::string(path.substr(point));
}

struct NamedLoader {
    const Type* type;
    Assets::Loader loader;
    bool Reads(std::string_view path) const {
        return std::ranges::find(loader.endings, EndingOf(path)) != loader.endings.end();
    }
};

struct Content {  // of a file, waiting to be built
    std::shared_ptr<void> data;
    std::string problem;  // ":12: what is wrong"; then there is no data
    // False only while the file has not been read: a failed read counts as there, so it is not
    // tried again.
    bool IsThere() const { return data || !problem.empty(); }
};

// The catalogue holds one reference to each entry, every handle and every listing in another's
// `needs` one more. UnloadUnused relies on that sum, so a new place that keeps entries changes
// what it takes for a handle.
struct Entry : AssetShare {
    std::string address, path;
    const NamedLoader* loader = nullptr;
    Content content;
    // `reading` is never taken back: one background read is all an entry gets. `building` stops an
    // asset that leads back to itself from being built within its own build.
    bool reading = false, building = false;
    bool given = false;  // by Get: whoever has it holds no handle
    bool used = false;   // as UnloadUnused last found it
    int neededBy = 0;    // entries; counted by UnloadUnused, and 0 outside it
    Completion<> read;
    std::vector<std::shared_ptr<Entry>> needs;  // that it asked for while it was built
    ~Entry() { Destroy(asset); }
};

struct Catalogue {
    Catalogue() = default;
    Catalogue(const Catalogue&) = delete;
    // Entries that list each other would keep each other alive after the map has gone, and their
    // assets would never be destroyed.
    ~Catalogue() {
        for (const auto& [key, entry] : entries) entry->needs.clear();  // assets may need each other
    }
    std::map<std::string, std::vector<std::string>, std::less<>> files;  // paths by address
    std::map<std::string, std::shared_ptr<JsonFile>> rows;               // of tables, by the path made up for each
    std::map<std::pair<std::string, const NamedLoader*>, std::shared_ptr<Entry>> entries;
    std::vector<Entry*> building;  // the innermost last
    // What was being built from each instance id on: tells which asset an object belongs to, a model for its meshes.
    std::vector<std::pair<int, Entry*>> owners;    // by rising id
    std::vector<std::shared_ptr<Entry>> finished;  // told when the outermost is built
    std::set<std::string, std::less<>> missing;    // reported already
};
Static<Catalogue> catalogue;

std::vector<std::function<void()>>& Checks() {
    static std::vector<std::function<void()>> checks;
    return checks;
}
// Held apart from the catalogue, since a reset of the statics empties that, while RegisterJson
// runs only once. Each loader has its own allocation because entries keep pointers to it, which
// must survive the growth of the list.
std::vector<std::unique_ptr<NamedLoader>>& Loaders() {
    static std::vector<std::unique_ptr<NamedLoader>> loaders;
    return loaders;
}

// An address may say the ending too, where several files share the rest.
std::vector<std::string> FilesOf(std::string_view address) {
    // The address as it stands goes first, so a point in a file's own name does no harm. Otherwise
    // "ui/ring.png" is looked up as "ui/ring", and of its files only the .png is given.
    const auto found = catalogue->files.find(address);
    if (found != catalogue->files.end()) return found->second;
    const std::string ending = EndingOf(address);
    const auto whole = catalogue->files.find(address.substr(0, address.size() - ending.size()));
    if (ending.empty() || whole == catalogue->files.end()) return {};
    for (const std::string& path : whole->second)
        if (EndingOf(path) == ending) return {path};
    return {};
}

std::string ReadFile(const std::string& path) {
    std::ifstream in(path, std::ios::binary);
    std::ostringstream text;
    text << in.rdbuf();
    // An empty file sets the fail state of `text`, not of `in`, and so reads as an empty string;
    // one that cannot be opened throws.
    if (!in) throw std::runtime_error("cannot be read");
    return std::move(text).str();
}

std::shared_ptr<JsonFile> ReadJsonFile(const std::string& path) {
    auto file = std::make_shared<JsonFile>();
    file->path = path;
    file->json = Json::Parse(ReadFile(path));
    return file;
}

void AddToCatalogue(const std::string& address, const std::string& path) {
    std::vector<std::string>& same = catalogue->files[address];
    // Sorted, so that the first path, which PathOf and LoaderFor prefer, is the same on every
    // machine. A path that is met again, as by mounting a folder twice, is not added a second
    // time.
    const auto place = std::ranges::lower_bound(same, path);  // the disk's own order changes
    if (place == same.end() || *place != path) same.insert(place, path);
}

void AddRowsToCatalogue(const std::string& table) {
    try {
        for (JsonFile& row : RowsOfTable(*ReadJsonFile(table))) {
            // Row "ui/ring_duck" of "data/ring.table" gets the path
            // "data/ring.table#ui/ring_duck.json". No such file exists; the ending makes the JSON
            // loaders accept it, and EntryFor finds the row's content by it.
            const std::string path = table + "#" + row.address + ".json";
            AddToCatalogue(row.address, path);
            catalogue->rows[path] = std::make_shared<JsonFile>(std::move(row));
        }
    } catch (const JsonError& error) {
        Log::Error("{0}:{1}: {2}", table, error.line, error.what());
    } catch (const std::exception& error) { Log::Error("{0}: {1}", table, error.what()); }
}

bool AddFolderToCatalogue(const std::filesystem::path& folder) {  // false: there is none
    std::error_code problem;
    std::filesystem::recursive_directory_iterator files(folder, problem), end;
    if (problem) return false;
    // One more for the slash: below "game/content", the file "game/content/ui/ring.png" gets the
    // address "ui/ring". This needs a folder given without a slash at its end.
    const size_t start = folder.native().size() + 1;
    // An error on the way ends the walk, and what was found until then stays in the catalogue.
    for (; !problem && files != end; files.increment(problem)) {
        if (!files->is_regular_file() || files->path().filename().string().starts_with('.')) continue;
        const std::string path = files->path().string(), ending = EndingOf(path);
        if (ending == ".table") AddRowsToCatalogue(path);
        else AddToCatalogue(path.substr(start, path.size() - start - ending.size()), path);
    }
    return true;
}

template <class Build>
Assets::Loader JsonLoader(Build build) {
    // Reading knows just the path and touches nothing shared, so it can run on a worker. The
    // address is filled in when building starts, and the needs can be listed from the parsed file
    // without building anything.
    return {{".json"},
            [](const std::string& path) { return ReadJsonFile(path); },
            [build](std::shared_ptr<void> data, std::string_view address) {
                const auto file = std::static_pointer_cast<JsonFile>(data);
                file->address = address;
                return build(file);
            },
            [](const void* data) { return NeedsOf(*static_cast<const JsonFile*>(data)); }};
}

// Called during a build, this puts the asset into its entry before the loader has returned it.
// Another asset that refers back to it can then get it, since Build leaves an entry alone that is
// already being built.
void Announce(Object* asset) { catalogue->building.back()->asset = asset; }

void RegisterJson() {
    static bool done = false;
    if (std::exchange(done, true)) return;
    using File = std::shared_ptr<JsonFile>;
    Assets::Register(TypeOf<SceneObject>(),
                     JsonLoader([](const File& file) -> Object* { return BuildTemplate(*file, Announce); }));
    Assets::Register(TypeOf<DataAsset>(),
                     JsonLoader([](const File& file) -> Object* { return BuildDataAsset(*file, Announce); }));
    Assets::Register(TypeOf<SceneFile>(), JsonLoader([](const File& file) -> Object* {
                         auto* const scene = new SceneFile;
                         scene->file = file;
                         return scene;
                     }));
}

// The loader made for the type comes before one for its base.
const NamedLoader* LoaderFor(const Type& type, const std::vector<std::string>& files, std::string& path) {
    // The type decides first, then the order of registration, then the order of the paths. `path`
    // is written only when a loader is found.
    for (const Type* wanted = &type; wanted; wanted = wanted->base) {
        for (const auto& loader : Loaders()) {
            if (loader->type != wanted) continue;
            for (const std::string& file : files) {
                if (!loader->Reads(file)) continue;
                path = file;
                return loader.get();
            }
        }
    }
    return nullptr;
}

// Files that refer to what is missing report it themselves, with their line: `quiet`.
std::shared_ptr<Entry> EntryFor(std::string_view address, const Type& type, bool quiet) {
    // One shared entry stands for "nothing": it counts as built and its completion is done, so
    // whoever waits for it goes on at once, without an asset.
    static const auto none = [] {
        auto entry = std::make_shared<Entry>();
        entry->built = true;
        entry->over.Complete();
        return entry;
    }();
    if (address.empty()) return none;
    std::string path;
    const NamedLoader* const loader = LoaderFor(type, FilesOf(address), path);
    if (!loader) {
        // The set remembers type and address together, so each pair is logged once, however often
        // it is asked for.
        if (!quiet && catalogue->missing.insert(Format("{0} {1}", type.name, address)).second)
            Log::Error("There is no {0} at the address '{1}'", type.name, address);
        return none;
    }
    // A reference to the place in the map: filling it below is what enters the new entry.
    std::shared_ptr<Entry>& entry = catalogue->entries[{std::string(address), loader}];
    if (!entry) {
        entry = std::make_shared<Entry>();
        entry->address = address;
        entry->path = path;
        entry->loader = loader;
        // The parsed row is shared with the catalogue, so it is still there if the entry is
        // unloaded and asked for again.
        if (const auto row = catalogue->rows.find(path); row != catalogue->rows.end())
            entry->content.data = row->second;
    }
    return entry;
}

// On any thread.
Content Read(const NamedLoader& loader, const std::string& path) {
    Content content;
    // A failure becomes text instead of leaving the thread as an exception; Build logs it later,
    // behind the path.
    try {
        content.data = loader.loader.read(path);
        if (!content.data) content.problem = ": cannot be read";
    } catch (const JsonError& error) {
        content.problem = Format(":{0}: {1}", error.line, error.what());
    } catch (const std::exception& error) { content.problem = std::string(": ") + error.what(); }
    return content;
}

// While it lives, what is asked for is a need of the entry, and what is made belongs to it.
class Building {
public:
    explicit Building(Entry& entry) {
        catalogue->building.push_back(&entry);
        NoteOwner();
    }
    Building(const Building&) = delete;
    ~Building() {
        catalogue->building.pop_back();
        NoteOwner();
        if (!catalogue->building.empty()) return;
        // The list is taken out before anyone is told, because those who waited may start new
        // builds, which add to it. Waiting for the outermost build means that nobody sees an asset
        // whose neighbours are still half made.
        for (const auto& finished : std::exchange(catalogue->finished, {})) finished->over.Complete();
    }

private:
    // Opens a new range of ids for whatever is innermost now. If A starts when the newest id is
    // 10, B within it at 13, B ends at 20 and A at 25, the list reads 11 A, 14 B, 21 A, 26 nobody;
    // object 15 is B's.
    static void NoteOwner() {
        const int from = Object::NewestInstanceId() + 1;
        auto& owners = catalogue->owners;
        // No object was made since the last note, so its range is empty and is replaced. That
        // keeps the ids strictly rising, as the search in markOwner needs.
        if (!owners.empty() && owners.back().first == from) owners.pop_back();
        owners.emplace_back(from, catalogue->building.empty() ? nullptr : catalogue->building.back());
    }
};

// Does nothing for an entry that is done or under way; the second case is how circles end. The
// loader's finish may ask for further assets, which are then built in here, one level deeper. A
// failure also leaves the entry built, without an asset, so it is reported once and not tried
// again.
void Build(const std::shared_ptr<Entry>& entry) {
    if (entry->built || entry->building) return;
    Content content = std::exchange(entry->content, {});
    if (!content.IsThere()) content = Read(*entry->loader, entry->path);  // what a worker may bring is too late then
    const Building building(*entry);
    entry->building = true;
    if (content.data) {
        try {
            entry->asset = entry->loader->loader.finish(std::move(content.data), entry->address);
        } catch (const std::exception& error) {
            // Announce may have put an unfinished asset here before the loader threw.
            entry->asset = nullptr;
            content.problem = std::string(": ") + error.what();
        }
    }
    if (!content.problem.empty()) Log::Error("{0}{1}", entry->path, content.problem);
    entry->building = false;
    entry->built = true;
    // Must come while `building` lives: its destructor tells the finished ones when this was the
    // outermost build.
    catalogue->finished.push_back(entry);
}

void ReadInBackground(const std::shared_ptr<Entry>& entry) {
    if (entry->built || std::exchange(entry->reading, true)) return;
    if (entry->content.IsThere()) {  // a table's row
        entry->read.Complete();
        return;
    }
    // The worker fills this separate content and never touches the entry. It is handed over
    // afterwards, and dropped if a Build in the meantime has read the file itself.
    const auto content = std::make_shared<Content>();
    RunOnWorker([content, loader = entry->loader, path = entry->path] { *content = Read(*loader, path); },
                [content, entry] {
                    if (!entry->built) entry->content = std::move(*content);
                    entry->read.Complete();
                });
}

// An entry that is already built has given its content away and so names no needs; they were dealt
// with in its build.
std::vector<AssetNeed> NeedsOf(const Entry& entry) {
    if (!entry.content.data || !entry.loader->loader.needs) return {};
    try {
        return entry.loader->loader.needs(entry.content.data.get());
    } catch (const std::exception&) {
        return {};  // building will meet it again and report it
    }
}

// Reads the asset's file and all that it needs, then builds them, the innermost first, a few milliseconds a frame.
Task<> Bring(std::shared_ptr<Entry> wanted) {
    std::vector<std::shared_ptr<Entry>> all{wanted};
    ReadInBackground(wanted);
    // By index, because the list grows while it is walked.
    for (size_t i = 0; i < all.size(); ++i) {
        if (!all[i]->built) co_await all[i]->read;
        for (const AssetNeed& need : NeedsOf(*all[i])) {
            const std::shared_ptr<Entry> entry = EntryFor(need.address, *need.type, true);
            // Looking the entry up in the list lets assets that need each other come to an end.
            // What is missing arrives here as the built entry for nothing and is skipped.
            if (entry->built || std::ranges::find(all, entry) != all.end()) continue;
            all.push_back(entry);
            ReadInBackground(entry);
        }
    }
    double start = Time::RealNow();
    // Backwards, since a need is found after the first asset that names it. If A needs B and C,
    // and B needs D, the list is A, B, C, D and the building order D, C, B, A.
    for (size_t i = all.size(); i-- > 0;) {
        Build(all[i]);
        // The time is looked at between assets only: at least one is built each turn, and a slow
        // one is not interrupted.
        if (Time::RealNow() - start < BackgroundLoading::SecondsPerFrame()) continue;
        co_await NextArrivals();
        start = Time::RealNow();
    }
}

bool MayHoldReferences(const ValueType& type, int depth = 0) {
    constexpr int Deepest = 8;  // a record may hold lists of its own kind
    // Beyond the depth the answer is yes: that costs a needless look at a field, whereas a wrong
    // no could unload an asset still in use.
    if (type.GetKind() == ValueType::Kind::Reference || depth > Deepest) return true;
    if (const ValueType* const element = type.ElementType()) return MayHoldReferences(*element, depth + 1);
    return type.Record() && std::ranges::any_of(type.Record()->All(), [depth](const Field& field) {
               return MayHoldReferences(*field.type, depth + 1);
           });
}

// Finds the entries that are in use. It passes every object of every scene within one frame, so it looks only at
// fields that can refer to something.
class UsedEntries {
public:
    void Mark(Entry* entry) {
        // The flag is set on the way in, so an entry is opened at most once, and circles of needs
        // come to an end.
        if (entry && !std::exchange(entry->used, true)) open.push_back(entry);
    }
    // Call it after all the starting points are marked. It follows needs and fields until no new
    // entry turns up; a list of open ones takes the place of recursion, so long chains do not
    // deepen the stack.
    void MarkWhatTheMarkedUse() {
        while (!open.empty()) {
            Entry* const entry = open.back();
            open.pop_back();
            for (const auto& need : entry->needs) Mark(need.get());
            // A template never changes, so all that it refers to is among its needs.
            if (entry->asset && !dynamic_cast<SceneObject*>(entry->asset.Get())) MarkInFields(*entry->asset);
        }
    }
    void MarkInTree(const SceneObject& tree) {
        for (Component* const component : tree.Components()) MarkInFields(*component);
        for (const SceneObject* const child : tree.Children()) MarkInTree(*child);
    }
    void MarkInFields(Object& object) {
        // The fields worth looking at are worked out once for each type and kept as long as this
        // object lives, which is one pass of UnloadUnused.
        const auto [known, isNew] = referringFields.try_emplace(&object.GetType());
        if (isNew)
            for (const Field& field : object.GetType().fields().All())
                if (MayHoldReferences(*field.type)) known->second.push_back(field);
        for (const Field& field : known->second) field.type->EachReference(field.address(&object), markOwner);
    }

private:
    const std::function<void(Object&)> markOwner = [this](Object& object) {
        const auto& owners = catalogue->owners;
        // Finds the first range that begins after the id; the one before it holds the object. With
        // ranges from 11, 14 and 21, object 15 stops at 21 and belongs to the range from 14. Ids
        // below the first range, or in one without an owner, mark nothing.
        const auto next = std::ranges::upper_bound(owners, object.InstanceId(), {}, &std::pair<int, Entry*>::first);
        if (next != owners.begin()) Mark(std::prev(next)->second);
    };
    std::unordered_map<const Type*, std::vector<Field>> referringFields;
    std::vector<Entry*> open;
};

}  // namespace

void Assets::Mount(const std::string& folder) {
    RegisterJson();
    // With the slash left on, the folder would have no filename for the line with "build", and the
    // addresses would lose their first letter.
    const std::filesystem::path own = folder.ends_with('/') ? folder.substr(0, folder.size() - 1) : folder;
    if (!AddFolderToCatalogue(own)) Log::Error("There is no folder {0} with the game's content", folder);
    // For "game/content" this is "game/build/content". It may be absent, so the result is not
    // looked at. Both folders have to be in the catalogue before the settings below are looked up.
    AddFolderToCatalogue(own.parent_path() / "build" / own.filename());
    if (Exists("settings/palette")) Palette::Read(Text("settings/palette"), PathOf("settings/palette"));
    if (Exists("settings/layers")) Layers::Read(Text("settings/layers"), PathOf("settings/layers"));
}

// Among loaders for the same type, the one registered first wins where both read a file.
void Assets::Register(const Type& type, Loader loader) {
    Loaders().push_back(std::make_unique<NamedLoader>(NamedLoader{&type, std::move(loader)}));
}

std::shared_ptr<AssetShare> Assets::Start(std::string_view address, const Type& type, bool now, bool quiet) {
    const std::shared_ptr<Entry> entry = EntryFor(address, type, quiet);
    // During a build the entry becomes a need of the innermost one, which keeps it loaded as long
    // as that is. Only a direct request from outside marks it as given, and UnloadUnused then
    // never drops it.
    if (!catalogue->building.empty()) catalogue->building.back()->needs.push_back(entry);
    else if (now) entry->given = true;
    if (now) Build(entry);
    else if (!entry->built && !entry->reading) Bring(entry);
    return entry;
}

// Runs `build` as if the entry were being built again: new objects count as its own, and what is
// asked for becomes its needs, in place of the earlier ones. The share has to be one that Start
// returned, because it is cast to an Entry.
void Assets::AsPartOf(const std::shared_ptr<AssetShare>& share, const std::function<void()>& build) {
    auto& entry = static_cast<Entry&>(*share);
    const std::vector<std::shared_ptr<Entry>> before =
        std::exchange(entry.needs, {});  // stays until it is asked for again
    const Building building(entry);
    build();
}

bool Assets::Exists(std::string_view address) { return !FilesOf(address).empty(); }

bool Assets::ExistsAsTemplate(std::string_view address) {
    std::string path;
    if (!LoaderFor(TypeOf<SceneObject>(), FilesOf(address), path)) return false;
    // A loader for any other ending makes nothing but scene objects here. The JSON ending is
    // shared with data assets and scenes, so there the file's content has to decide.
    if (!path.ends_with(".json")) return true;
    try {
        const auto file = ReadJsonFile(path);
        file->address = address;
        return file->GetKind() == JsonFile::Kind::Template;
    } catch (const std::exception&) { return false; }
}

std::vector<std::string> Assets::AddressesBelow(std::string_view folder) {
    std::string start(folder);
    // The slash keeps "ui" from matching "uikit/button". An empty folder stays empty and gives
    // every address.
    if (!start.empty() && !start.ends_with('/')) start += '/';
    std::vector<std::string> found;
    // The map is sorted, so all addresses with the same start lie side by side, and the first that
    // differs ends the search.
    for (auto file = catalogue->files.lower_bound(start);
         file != catalogue->files.end() && file->first.starts_with(start); ++file)
        found.push_back(file->first);
    return found;
}

std::string Assets::PathOf(std::string_view address) {
    const std::vector<std::string> files = FilesOf(address);
    return files.empty() ? std::string() : files.front();
}

// A missing address gives an empty text without a message; a file that is there but cannot be read
// is logged as well.
std::string Assets::Text(std::string_view address) {
    const std::string path = PathOf(address);
    if (path.empty()) return {};
    try {
        return ReadFile(path);
    } catch (const std::exception& error) {
        Log::Error("{0}: {1}", path, error.what());
        return {};
    }
}

// Counts who needs whom, marks what is in use from handles, given assets and scenes onwards, and
// removes the rest. The counts must be complete before the first entry is judged.
void Assets::UnloadUnused() {
    // The catalogue is slow to walk, so it is walked once.
    std::vector<decltype(catalogue->entries)::iterator> all;
    all.reserve(catalogue->entries.size());
    for (auto one = catalogue->entries.begin(); one != catalogue->entries.end(); ++one) {
        all.push_back(one);
        one->second->used = false;
        for (const auto& need : one->second->needs) ++need->neededBy;
    }
    UsedEntries used;
    for (const auto& one : all) {
        const std::shared_ptr<Entry>& entry = one->second;
        // One reference is the catalogue's, and each listing among needs is another: with two of
        // those, a count of 3 means no handle and 4 means there is one. `entry` must stay a
        // reference, as a copy would count too. The exchange sets the number back for the next
        // call.
        const bool hasHandle = entry.use_count() > 1 + std::exchange(entry->neededBy, 0);
        if (entry->given || !entry->built || hasHandle) used.Mark(entry.get());
    }
    // Objects in scenes can refer to assets without a handle, so their fields are searched as
    // well.
    for (const Scene* const scene : Scenes::All()) {
        for (SceneObject* const root : scene->Roots()) used.MarkInTree(*root);
        for (const Ref<DataAsset>& settings : scene->AllSettings()) used.MarkInFields(*settings);
    }
    used.MarkWhatTheMarkedUse();
    auto& owners = catalogue->owners;
    // The owners hold plain pointers, so those to entries about to go are cleared before anything
    // is erased.
    for (auto& [id, entry] : owners)
        if (entry && !entry->used) entry = nullptr;
    // Neighbouring ranges with the same owner become one, and the first keeps its lower id: 11 A,
    // 14 nobody, 21 nobody turns into 11 A, 14 nobody.
    owners.erase(std::ranges::unique(owners, {}, &std::pair<int, Entry*>::second).begin(), owners.end());
    std::erase_if(all, [](const auto& one) { return one->second->used; });
    // First all needs, then the entries: the map still holds each one here, so nothing is
    // destroyed halfway, and entries that need each other are freed by the second loop. Erasing
    // from a map leaves the other iterators valid.
    for (const auto& one : all) one->second->needs.clear();
    for (const auto& one : all) catalogue->entries.erase(one);
}

void Assets::AddCheck(std::function<void()> check) { Checks().push_back(std::move(check)); }

// Builds everything in the catalogue and returns what was logged meanwhile as a warning or worse.
// All that it starts counts as given and therefore stays loaded.
std::vector<std::string> Assets::CheckAll() {
    const auto problems = std::make_shared<std::vector<std::string>>();
    const int sink = Log::AddSink([problems](const Log::Line& line) {
        if (line.level >= LogLevel::Warning) problems->push_back(line.text);
    });
    std::vector<std::shared_ptr<const JsonFile>> scenes;
    for (const auto& [address, paths] : catalogue->files) {
        for (const std::string& path : paths) {
            // A row has no file of its own to read, so its kind comes from the parsed table.
            if (const auto row = catalogue->rows.find(path); row != catalogue->rows.end()) {
                const bool isTemplate = row->second->GetKind() == JsonFile::Kind::Template;
                Start(address, isTemplate ? TypeOf<SceneObject>() : TypeOf<DataAsset>(), true);
                continue;
            }
            if (!path.ends_with(".json")) {
                for (const auto& loader : Loaders())
                    if (loader->Reads(path)) Start(address + EndingOf(path), *loader->type, true);
                continue;
            }
            // Files enter the catalogue only through Mount, which registers the JSON loaders
            // first, so one is always found.
            const auto json = std::ranges::find_if(Loaders(), [&](const auto& loader) { return loader->Reads(path); });
            const Content content = Read(**json, path);
            // Without its content the file's kind is unknown, so it is reported here instead of
            // being started.
            if (!content.data) {
                Log::Error("{0}{1}", path, content.problem);
                continue;
            }
            const auto file = std::static_pointer_cast<JsonFile>(content.data);
            file->address = address;
            switch (file->GetKind()) {
                case JsonFile::Kind::Template: Start(address, TypeOf<SceneObject>(), true); break;
                case JsonFile::Kind::DataAsset: Start(address, TypeOf<DataAsset>(), true); break;
                case JsonFile::Kind::Scene: scenes.push_back(file); break;
                case JsonFile::Kind::Other: break;
            }
        }
    }
    // Scenes wait until every asset has been tried. The added checks follow, with the sink still
    // in place, so what they log is among the problems too.
    CheckScenes(scenes);
    for (const auto& check : Checks()) check();
    Log::RemoveSink(sink);
    return std::move(*problems);
}

}  // namespace engine
