// Fonts that some languages need beside those of the design. They are loaded when such a language is chosen.
#pragma once

#include "engine/async/Task.h"
#include "engine/data/DataAsset.h"
#include "engine/interface/Font.h"

namespace flumeway {

struct FallbackFontInfo {
    engine::Ref<engine::Font> baseFont;
    std::string fallBackFontAddressablePath;
    std::vector<std::string> languageCodes;  // "*": all
    static const engine::FieldTable& Fields();
};

class FallbackFontsEnabler : public engine::DataAsset {
    OBJECT_TYPE(FallbackFontsEnabler, engine::DataAsset)

public:
    static constexpr float DefaultLoadTimeoutSeconds = 10;
    std::vector<FallbackFontInfo> _fallBackFonts;

    static engine::Ref<FallbackFontsEnabler> Find();  // the asset "texts/FallbackFontsEnabler", where there is one
    engine::Task<> LoadRequiredFallbackFontsAsync(float timeoutSeconds);                         // one after another
    static void AttachFallbackFont(engine::Font& baseFont, engine::Ref<engine::Font> fallback);  // once

private:
    static engine::Task<> Load(FallbackFontInfo info, float timeoutSeconds);
};

}  // namespace flumeway
