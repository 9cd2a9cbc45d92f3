/*
 * Reads a named configuration into records by type and follows "extends" from file to file, the
 * chosen one first, so that earlier files win over those they build on. If a file in the chain
 * fails, everything is dropped and the shipped configuration is read instead. Fill writes a record
 * over the caller's fields; ToText and FromText carry the merged records without the files.
 */
#include "game/foundation/RemoteProfile.h"

#include "engine/core/DateTime.h"
#include "engine/core/Log.h"
#include "engine/core/Static.h"
#include "engine/data/Assets.h"
#include "engine/system/Program.h"

namespace flumeway {

using namespace engine;

namespace {

// Empty until the first Current or Use. If Use comes first, the program's option isn't consulted.
Static<std::optional<RemoteProfile>> current;

// A server moves the dates of yearly events on by itself; a file says "{year}".
std::string WithThisYear(std::string text) {
    constexpr std::string_view Place = "{year}";
    for (size_t at; (at = text.find(Place)) != text.npos;)
        text.replace(at, Place.size(), std::to_string(DateTime::UtcNow().Year()));
    return text;
}

}  // namespace

const RemoteProfile& RemoteProfile::Current() {
    if (!*current) Use(Program::Options().profile);
    return **current;
}
void RemoteProfile::Use(std::string_view name) { current->emplace(name); }

RemoteProfile::RemoteProfile(std::string_view name) {
    // A failure of the shipped configuration itself has no second try: what was read up to then is
    // kept.
    if (ReadFile(name) || name == Shipped) return;
    // Records from the failed chain must go first, or they would win over the shipped values in
    // the merge.
    records.clear();
    ReadFile(Shipped);
}

bool RemoteProfile::ReadFile(std::string_view name) {
    const auto refuse = [&](std::string_view problem) {
        Log::Error(problem, name);
        return false;
    };
    // `files` holds the chain so far: where A extends B and B extends A, the second A is refused
    // here instead of recursing without end.
    if (std::ranges::count(files, name)) return refuse("The remote configuration {0} builds on itself");
    files.emplace_back(name);
    const std::string address = "config/" + std::string(name);
    if (!Assets::Exists(address)) return refuse("There is no remote configuration named {0}");
    try {
        const Json file = Json::Parse(WithThisYear(Assets::Text(address)));
        if (!file.IsObject()) throw JsonError("expected records by their types", file.Line(), 1);
        for (size_t i = 0; i < file.Size(); ++i) {
            if (file.Keys()[i] == "extends") continue;
            if (file[i].IsArray()) {
                // A list isn't merged entry by entry: if an outer file has this type already, the
                // inner list is ignored.
                records.try_emplace(file.Keys()[i], file[i]);
                continue;
            }
            // An outer record with a = 1 over an inner one with a = 2 and b = 3 ends with a = 1
            // and b = 3.
            Json& record = records.try_emplace(file.Keys()[i], Json::Object()).first->second;
            for (const std::string& field : file[i].Keys())  // what an outer file says holds
                if (!record.Has(field)) record.Set(field, file[i][field]);
        }
        // The base is read only after this file's records are in, which gives them their
        // precedence. A failure further down comes back through each caller to the constructor.
        return !file.Has("extends") || ReadFile(file["extends"].AsText());
    } catch (const JsonError& error) {
        Log::Error("The remote configuration {0} is broken: {1}", name, error.what());
        return false;
    }
}

std::string RemoteProfile::ToText() const {
    Json all = Json::Object();
    for (const auto& [type, record] : records) all.Set(type, record);
    return all.ToText();
}
std::optional<RemoteProfile> RemoteProfile::FromText(std::string_view text) {
    Records records;
    try {
        const Json all = Json::Parse(text);
        if (!all.IsObject()) return {};
        for (const std::string& type : all.Keys()) records.emplace(type, all[type]);
    } catch (const JsonError&) { return {}; }
    return RemoteProfile(std::move(records));
}

int RemoteProfile::Count(std::string_view recordType) const {
    const auto found = records.find(recordType);
    return found == records.end() ? 0 : found->second.IsArray() ? int(found->second.Size()) : 1;
}

void RemoteProfile::Fill(std::string_view recordType, const FieldTable& fields, void* record, int index) const {
    // Count gives 0 for an unknown type, so the lookup below can't miss, and the caller's record
    // keeps its values. A record outside a list counts as 1 and answers to index 0.
    if (index >= Count(recordType)) return;
    const Json& found = records.find(recordType)->second;
    OverwriteFromJson(fields, record, (found.IsArray() ? found[size_t(index)] : found).ToText(), recordType);
}

}  // namespace flumeway
