/*
 * Passes changes on to a group of labels and writes prices in the style of a culture that uses the
 * currency. The culture found for a currency code is cached for later prices.
 */
#include "game/foundation/interface/InterfaceHelpers.h"

#include "engine/core/FormatCulture.h"
#include "engine/core/Static.h"

namespace flumeway {

using namespace engine;

FIELDS(MultiText, texts)
FIELDS(StringListWrapper, items)

void MultiText::SetText(const std::string& text) {
    for (const Ref<Label>& label : texts) label->SetText(text);
}
void MultiText::SetColor(Color color) {
    for (const Ref<Label>& label : texts) label->SetColor(color);
}
void MultiText::SetFontSize(float size) {
    for (const Ref<Label>& label : texts) label->SetFontSize(size);
}
void MultiText::SetFontStyle(Ref<TextStyle> style) {
    for (const Ref<Label>& label : texts) label->SetStyle(style);
}
void MultiText::SetFontWeight(Ref<Font> weight) {
    for (const Ref<Label>& label : texts) label->SetFont(weight);
}

static Static<std::map<std::string, const Culture*>> CultureByIsoCode;

static const Culture* ResolveCulture(std::string_view isoCurrencyCode) {
    if (isoCurrencyCode.empty()) return nullptr;
    // The current culture is entered provisionally and replaced only if it uses another currency.
    // On a device set to dollars, "EUR" therefore ends with the first culture that pays in euros.
    // Later calls reuse the entry, even if it is null or the current culture has changed since.
    const auto [known, isNew] = CultureByIsoCode->try_emplace(std::string(isoCurrencyCode), &Culture::Current());
    if (isNew && known->second->currency != isoCurrencyCode)
        known->second = Culture::FirstWithCurrency(isoCurrencyCode);
    return known->second;
}

std::string LocalizedPriceFormatter::Format(double amount, std::string_view isoCurrencyCode) {
    if (const Culture* const culture = ResolveCulture(isoCurrencyCode)) return culture->Money(amount);
    // Reached for an empty code and for a currency that no culture uses.
    return engine::Format("{0:0.00} {1}", amount, isoCurrencyCode);
}

}  // namespace flumeway
