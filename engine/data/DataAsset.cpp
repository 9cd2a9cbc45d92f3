/*
 * Fills data assets from JSON and clones them, both by the field table of the object's runtime
 * type, so a reference to the base is enough.
 */
#include "engine/data/DataAsset.h"

namespace engine {

const FieldTable& DataAsset::Fields() {
    static const FieldTable table(nullptr, {});
    return table;
}

void DataAsset::ImportFromJson(std::string_view text) {
    OverwriteFromJson(GetType().fields(), static_cast<Object*>(this), text, GetType().name);
    // Runs even when single fields were refused; text that is no JSON throws before this.
    OnLoaded();
}

DataAsset& CopyDataAsset(const DataAsset& original) {
    const Type& type = original.GetType();
    auto& copy = static_cast<DataAsset&>(*type.create());
    CopyFields(type.fields(), static_cast<const Object*>(&original), static_cast<Object*>(&copy), CopyMap());
    copy.SetName(original.Name() + "(Clone)");
    return copy;
}

}  // namespace engine
