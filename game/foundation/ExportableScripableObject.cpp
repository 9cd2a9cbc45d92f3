#include "game/foundation/ExportableScripableObject.h"

#include "engine/core/Log.h"

namespace flumeway {

FIELDS(ExportableScripableObject)

void ExportableScripableObject::ImportFromJson(std::string_view text) {
    try {
        DataAsset::ImportFromJson(text);
    } catch (const engine::JsonError& error) {
        engine::Log::Error("{0} keeps its values, its new text is broken: {1}", GetType().name, error.what());
    }
}

std::string ExportableScripableObject::ExportToJson() const {
    return TextOfFields(GetType().fields(), static_cast<const engine::Object*>(this), false);
}

}  // namespace flumeway
