/*
 * Loads a JSON table by name and returns it as text written anew from the parsed value, so that
 * broken JSON is caught here and not by its later readers.
 */
#include "game/foundation/records/RecordTable.h"

#include "engine/core/Log.h"
#include "engine/data/Assets.h"
#include "engine/data/Json.h"

namespace flumeway {

std::string RecordTable(std::string_view name) {
    const std::string address = "config/tables/" + std::string(name);
    try {
        return engine::Json::Parse(engine::Assets::Text(address)).ToText();
    } catch (const engine::JsonError& error) {
        engine::Log::Error("The table {0} cannot be read: {1}", address, error.what());
        return {};
    }
}

}  // namespace flumeway
