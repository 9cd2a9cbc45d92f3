#include "game/foundation/interface/InterfaceHelpers.h"

#include "engine/core/FormatCulture.h"
#include "engine/core/Random.h"

namespace flumeway {

using namespace engine;

FIELDS(MultiText, texts)
FIELDS(StringListWrapper, items)

float WaitForSecondsCache::QuantizeSeconds(float seconds) {
    return seconds <= 0 ? 0 : Round(seconds * QUANTIZE_SCALE) / QUANTIZE_SCALE;
}
ClockWait WaitForSecondsCache::GetRandom(float minSeconds, float maxSeconds) {
    return Get(Random::Range(minSeconds, maxSeconds));
}

void MultiText::SetText(const std::string& text) {
    for (const Ref<Label>& label : texts) label->SetText(text);
}
void MultiText::SetColor(Color color) {
    for (const Ref<Label>& label : texts) label->SetColor(color);
}
void MultiText::SetFontSize(float size) {
    for (const Ref<Label>& label : texts) label->SetFontSize(size);
}
void MultiText::SetFont(Ref<Font> font) {
    for (const Ref<Label>& label : texts) label->SetFont(font);
}

std::string LocalizedPriceFormatter::Format(double amount, std::string_view isoCurrencyCode) {
    if (Culture::Current().currency == isoCurrencyCode) return Culture::Current().Money(amount);
    for (const Culture& culture : Culture::All())
        if (culture.currency == isoCurrencyCode) return culture.Money(amount);
    return engine::Format("{0:0.00} {1}", amount, isoCurrencyCode);
}

}  // namespace flumeway
