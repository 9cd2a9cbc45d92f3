#include "game/sdk/adnetwork/WylSignalRecords.h"

#include "engine/data/Preferences.h"

namespace flumeway {

using namespace engine;

Json WylSignalsStorage::Get(std::string_view key) {
    try {
        return Json::Parse(Preferences::GetText(key, "null"));
    } catch (const JsonError&) { return {}; }
}

void WylSignalsStorage::Save(std::string_view key, const Json& value) { Preferences::SetText(key, value.ToText()); }

}  // namespace flumeway
