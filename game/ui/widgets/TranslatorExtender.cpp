#include "game/ui/widgets/TranslatorExtender.h"

#include "game/foundation/texts/Localization.h"

namespace flumeway {

FIELDS(TranslatorExtender, prefix, suffix)

void TranslatorExtender::Translate(std::string_view languageCode, bool) {
    TextMesh()->SetText(prefix + Localization::GetTranslation(key, languageCode) + suffix);
}

}  // namespace flumeway
