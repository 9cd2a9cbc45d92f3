/*
 * Turns each row of a table into a JsonFile of its own. A group is checked first; then each of its
 * rows gets a filled copy of the shared asset, with the row's own fields laid over it. One bad
 * group throws, and the whole table yields no rows.
 */
#include "engine/data/AssetTable.h"

namespace engine {
namespace {

// Only the first star is replaced; a pattern without one comes back unchanged.
std::string WithRowName(std::string pattern, const std::string& name) {
    const size_t star = pattern.find('*');
    return star == pattern.npos ? pattern : pattern.replace(star, 1, name);
}

// What holds no star keeps its line, for messages.
Json FilledForRow(const Json& shared, const std::string& name) {
    if (shared.AsText().find('*') != std::string::npos) return WithRowName(shared.AsText(), name);
    Json filled = shared;
    // Only values are filled; the names of fields stay as they are, star or not.
    for (const std::string& key : shared.Keys()) filled.Set(key, FilledForRow(shared[key], name));
    if (!shared.IsArray()) return filled;
    filled = Json::Array();
    for (const Json& element : shared.Elements()) filled.Add(FilledForRow(element, name));
    // An array is built anew, so the original is returned if nothing in it has changed.
    return filled == shared ? shared : filled;
}

Json AssetOfRow(const Json& shared, const std::string& name, const Json& own) {
    Json asset = FilledForRow(shared, name);
    // A field of the row replaces the shared one whole; nested objects are not merged.
    for (const std::string& key : own.Keys()) asset.Set(key, own[key]);
    return asset;
}

}  // namespace

std::vector<JsonFile> RowsOfTable(const JsonFile& table) {
    if (!table.json.IsArray()) throw JsonError("expected a list of groups", table.json.Line(), 1);
    std::vector<JsonFile> files;
    for (const Json& group : table.json.Elements()) {
        const Json& rows = group["rows"];
        const bool hasAsset = JsonFile{.json = group["asset"]}.GetKind() != JsonFile::Kind::Other;
        if (!group["address"].IsText() || !hasAsset || !(rows.IsArray() || rows.IsObject()))
            throw JsonError("a group needs an address, a template or an asset with a type, and rows", group.Line(), 1);
        for (size_t i = 0; i < rows.Size(); ++i) {
            const std::string& name = rows.IsObject() ? rows.Keys()[i] : rows[i].AsText();
            files.push_back(
                {table.path, WithRowName(group["address"].AsText(), name), AssetOfRow(group["asset"], name, rows[i])});
        }
    }
    return files;
}

}  // namespace engine
