// Small helpers of screens: several labels as one, the device's way to write prices, stored lists of texts.
#pragma once

#include "engine/interface/Label.h"
#include "engine/interface/RectTransform.h"

namespace flumeway {

// The same text on several labels, say a title and its shadow.
class MultiText : public engine::Component {
    COMPONENT_TYPE(MultiText, engine::Component)

public:
    std::vector<engine::Ref<engine::Label>> texts;

    void SetText(const std::string& text);
    void SetColor(engine::Color color);
    void SetFontSize(float size);
    void SetFontStyle(engine::Ref<engine::TextStyle> style);
    void SetFontWeight(engine::Ref<engine::Font> weight);  // each is a font of its own
};

struct LocalizedPriceFormatter {
    // As a culture that pays with the currency writes it, the device's first; "12.50 XYZ" where none does.
    static std::string Format(double amount, std::string_view isoCurrencyCode);
};

// Stored lists of texts: {"items": [...]}.
struct StringListWrapper {
    std::vector<std::string> items;
    static const engine::FieldTable& Fields();
};

}  // namespace flumeway
