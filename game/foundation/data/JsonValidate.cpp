#include "game/foundation/data/JsonValidate.h"

#include "engine/core/Log.h"
#include "engine/data/Json.h"

namespace flumeway {

bool JsonValidate::IsValidJson(std::string_view text) {
    const size_t start = text.find_first_not_of(" \t\r\n");
    if (start == std::string_view::npos) return false;
    text = text.substr(start, text.find_last_not_of(" \t\r\n") + 1 - start);
    if (!(text.starts_with('{') && text.ends_with('}')) && !(text.starts_with('[') && text.ends_with(']')))
        return false;
    try {
        engine::Json::Parse(text);
        return true;
    } catch (const engine::JsonError& error) {
        engine::Log::Error("JsonError {0}", error.what());
        return false;
    }
}

}  // namespace flumeway
