#include "engine/data/AssetTable.h"

namespace engine {
namespace {

std::string WithRowName(std::string pattern, const std::string& name) {
    const size_t star = pattern.find('*');
    return star == pattern.npos ? pattern : pattern.replace(star, 1, name);
}

Json AssetOfRow(const Json& shared, const std::string& name, const Json& own) {
    Json asset = shared;
    for (const std::string& key : shared.Keys())
        if (shared[key].AsText().find('*') != std::string::npos)
            asset.Set(key, WithRowName(shared[key].AsText(), name));
    for (const std::string& key : own.Keys()) asset.Set(key, own[key]);
    return asset;
}

}  // namespace

std::vector<JsonFile> RowsOfTable(const JsonFile& table) {
    if (!table.json.IsArray()) throw JsonError("expected a list of groups", table.json.Line(), 1);
    std::vector<JsonFile> files;
    for (const Json& group : table.json.Elements()) {
        const Json& rows = group["rows"];
        if (!group["address"].IsText() || !group["asset"]["type"].IsText() || !(rows.IsArray() || rows.IsObject()))
            throw JsonError("a group needs an address, an asset with a type, and rows", group.Line(), 1);
        for (size_t i = 0; i < rows.Size(); ++i) {
            const std::string& name = rows.IsObject() ? rows.Keys()[i] : rows[i].AsText();
            files.push_back(
                {table.path, WithRowName(group["address"].AsText(), name), AssetOfRow(group["asset"], name, rows[i])});
        }
    }
    return files;
}

}  // namespace engine
