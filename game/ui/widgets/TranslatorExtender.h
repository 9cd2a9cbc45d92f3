// A translated label with something before and behind it that no language changes.
#pragma once

#include "game/foundation/texts/Translator.h"

namespace flumeway {

class TranslatorExtender : public Translator {
    COMPONENT_TYPE(TranslatorExtender, Translator)

public:
    std::string prefix;
    std::string suffix;

    void Translate(std::string_view languageCode = {}, bool forceAutoSize = false) override;
};

}  // namespace flumeway
