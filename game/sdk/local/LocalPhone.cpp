#include "game/sdk/local/LocalPhone.h"

#include "engine/core/Log.h"
#include "engine/core/Static.h"
#include "engine/data/Json.h"
#include "engine/data/Preferences.h"

#include <filesystem>
#include <fstream>

namespace flumeway {

using namespace engine;

namespace {

using PhoneArguments = AndroidHandle::Arguments;

Static<LocalPhone> phone;
Static<std::map<std::string, Json>> sharedPreferences;  // by the file's name

AndroidHandle::Member Always(AndroidValue value) {
    return [value](const PhoneArguments&) { return value; };
}

std::filesystem::path SharedFile(const std::string& name) {
    return Preferences::Folder().empty() ? "" : Preferences::Folder() + "/shared_prefs/" + name + ".json";
}

Json& SharedValues(const std::string& name) {
    const auto [entry, isNew] = sharedPreferences->try_emplace(name, Json::Object());
    if (std::ifstream file(isNew ? SharedFile(name) : ""); file) {
        try {
            const Json read = Json::Parse(std::string(std::istreambuf_iterator<char>(file), {}));
            if (read.IsObject()) entry->second = read;
        } catch (const JsonError& error) {
            Log::Warning("{0} is damaged: {1}", SharedFile(name).string(), error.what());
        }
    }
    return entry->second;
}

bool CommitShared(const std::string& name, const Json& values) {
    if (phone->failingCommits > 0) return --phone->failingCommits < 0;
    if (const std::filesystem::path path = SharedFile(name); !path.empty()) {
        std::error_code error;
        std::filesystem::create_directories(path.parent_path(), error);
        const std::string next = path.string() + ".new";
        if (!(std::ofstream(next) << values.ToText(true) << std::flush)) return false;
        std::filesystem::rename(next, path, error);
        if (error) return false;
    }
    SharedValues(name) = values;
    return true;
}

AndroidObject SharedEditor(const std::string& name) {
    const auto values = std::make_shared<Json>(SharedValues(name));
    const auto change = [values](auto apply) {
        return [=](const PhoneArguments& given) {
            apply(*values, given);
            return AndroidValue();
        };
    };
    const auto putNumber = change([](Json& all, auto& given) { all.Set(given.at(0).Text(), given.at(1).Number()); });
    const auto commit = [=](const PhoneArguments&) { return CommitShared(name, *values); };
    return AndroidHandle::Make({
        {"putString", change([](Json& all, auto& given) { all.Set(given.at(0).Text(), given.at(1).Text()); })},
        {"putInt", putNumber},
        {"putLong", putNumber},
        {"remove", change([](Json& all, auto& given) { all.Remove(given.at(0).Text()); })},
        {"commit", commit},
        {"apply", commit},
    });
}

AndroidValue SharedPreferences(const PhoneArguments& arguments) {
    const std::string name = arguments.at(0).Text();
    return AndroidHandle::Make({
        {"getString", [=](auto& given) { return SharedValues(name)[given.at(0).Text()].AsText(given.at(1).Text()); }},
        {"getInt", [=](auto& given) { return SharedValues(name)[given.at(0).Text()].AsInteger(given.at(1).Number()); }},
        {"edit", [=](auto&) { return SharedEditor(name); }},
    });
}

AndroidValue ApplicationInfo(const PhoneArguments&) {
    return AndroidHandle::Make(
        {{"flags", Always(phone->applicationFlags)}, {"backupAgentName", Always(phone->backupAgentName)}});
}

AndroidValue QueryServices(const PhoneArguments&) {
    if (phone->servicesId.empty()) return {};
    return AndroidHandle::Make({{"moveToFirst", Always(true)},
                                {"getColumnCount", Always(2)},
                                {"getString", Always(phone->servicesId)},
                                {"close", Always({})}});
}

AndroidValue CurrentActivity(const PhoneArguments&) {
    if (!phone->hasActivity) return {};
    const AndroidObject context =
        AndroidHandle::Make({{"getSharedPreferences", SharedPreferences}, {"getApplicationInfo", ApplicationInfo}});
    const auto run = [](const PhoneArguments& given) { return given.at(0).Object()->Call("run"); };  // one thread here
    return AndroidHandle::Make({{"getApplicationContext", Always(context)},
                                {"runOnUiThread", run},
                                {"getContentResolver", Always(AndroidHandle::Make({{"query", QueryServices}}))}});
}

}  // namespace

LocalPhone& LocalPhone::Get() { return *phone; }

void LocalPhone::AddClasses() {
    const auto add = [](const char* name, const char* member, AndroidHandle::Member call) {
        AndroidBridge::AddClass(name, AndroidHandle::Make({{member, std::move(call)}}));
    };
    const AndroidObject backups = AndroidHandle::Make({{"dataChanged", [](auto&) { return ++phone->backupRequests; }}});
    const AndroidObject drm =
        AndroidHandle::Make({{"getPropertyByteArray", [](auto&) { return phone->drmId; }}, {"close", Always({})}});
    add(AndroidBridge::PlayerClass, "currentActivity", CurrentActivity);
    add("android.app.backup.BackupManager", "new", Always(backups));
    add("android.media.MediaDrm", "new", Always(drm));
    add("android.net.Uri", "parse", Always(AndroidHandle::Make({})));
    add("java.util.UUID", "fromString", Always(AndroidHandle::Make({})));
    add("android.provider.Settings$Secure", "getString", [](auto&) { return phone->androidId; });
}

}  // namespace flumeway
