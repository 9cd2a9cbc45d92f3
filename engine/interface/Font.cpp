#include "engine/interface/Font.h"

#include "engine/core/Static.h"
#include "engine/data/Assets.h"
#include "engine/scene/Ownership.h"

namespace engine {

FIELDS(Font, family, bold, scale, lineHeight, fallbacks)
FIELDS(TextStyle, outline, outlineColor, shadow, shadowColor, hasGradient, gradientTop, gradientBottom)

static Static<std::string> language;
void Font::SetLanguage(std::string_view code) { language = std::string(code); }
const std::string& Font::Language() { return *language; }

Ref<Font> Font::Default() {
    static Static<Ref<Font>> found;
    if (!*found && Assets::Exists("ui/fonts/text")) found = Assets::Get<Font>("ui/fonts/text");
    if (!*found) found = Ref(&UntilRestart(*new Font));
    return *found;
}

}  // namespace engine
