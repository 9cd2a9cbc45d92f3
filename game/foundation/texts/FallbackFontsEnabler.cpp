#include "game/foundation/texts/FallbackFontsEnabler.h"

#include "engine/core/Time.h"
#include "engine/data/Assets.h"
#include "game/foundation/texts/Localization.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

FIELDS(FallbackFontInfo, baseFont, fallBackFontAddressablePath, languageCodes)
FIELDS(FallbackFontsEnabler, _fallBackFonts)

Ref<FallbackFontsEnabler> FallbackFontsEnabler::Find() {
    constexpr std::string_view address = "texts/FallbackFontsEnabler";
    return Assets::Exists(address) ? Assets::Get<FallbackFontsEnabler>(address) : nullptr;
}

Task<> FallbackFontsEnabler::LoadRequiredFallbackFontsAsync(float timeoutSeconds) {
    const std::vector<FallbackFontInfo> infos = _fallBackFonts;
    for (const FallbackFontInfo& info : infos) {
        const auto needs = [&](std::string_view code) { return std::ranges::count(info.languageCodes, code) > 0; };
        if (!needs(Localization::LanguageCode()) && !needs("*")) continue;
        const Task<> load = Load(info, timeoutSeconds);
        co_await load;
    }
}

Task<> FallbackFontsEnabler::Load(FallbackFontInfo info, float timeoutSeconds) {
    const AssetHandle<Font> load = Assets::Load<Font>(info.fallBackFontAddressablePath);
    const double deadline = Time::RealNow() + double(timeoutSeconds);
    while (!load.IsDone() && Time::RealNow() <= deadline) co_await NextFrame();
    if (!load.IsDone()) Log::Error("Fallback font load timed out: {0}", info.fallBackFontAddressablePath);
    if (load.Succeeded() && info.baseFont) {
        AttachFallbackFont(*info.baseFont, load.Result());
    } else {
        Log::Error("Base font or fallback font is null. Base font: {0}, Fallback font: {1}, Status: {2}",
                   info.baseFont ? info.baseFont->Name() : "none", load.Succeeded() ? load.Result()->Name() : "none",
                   load.Succeeded() ? "Succeeded"
                   : load.IsDone()  ? "Failed"
                                    : "None");
    }
}

void FallbackFontsEnabler::AttachFallbackFont(Font& baseFont, Ref<Font> fallback) {
    const auto hasName = [&](const Ref<Font>& font) { return font && font->Name() == fallback->Name(); };
    if (std::ranges::none_of(baseFont.fallbacks, hasName)) baseFont.fallbacks.push_back(fallback);
}

}  // namespace flumeway
