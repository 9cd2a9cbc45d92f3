#include "engine/data/DataAsset.h"

namespace engine {

const FieldTable& DataAsset::Fields() {
    static const FieldTable table(nullptr, {});
    return table;
}

void DataAsset::ImportFromJson(std::string_view text) {
    OverwriteFromJson(GetType().fields(), static_cast<Object*>(this), text, GetType().name);
    OnLoaded();
}

}  // namespace engine
