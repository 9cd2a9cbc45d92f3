/*
 * Looks at the outer brackets of the trimmed text first, so an empty text or a bare 12 is refused
 * without parsing or logging; only then does the parser decide.
 */
#include "game/foundation/data/JsonValidate.h"

#include "engine/core/Log.h"
#include "engine/data/Json.h"
#include "game/foundation/texts/PlainText.h"

namespace flumeway {

bool JsonValidate::IsValidJson(std::string_view text) {
    text = PlainText::Trim(text);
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
