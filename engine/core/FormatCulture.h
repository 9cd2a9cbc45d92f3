// Numbers, money and month names as players of a language and region read them. What is stored, compared
// or sent never uses this: see Format.h. The facts are ICU's, fetched when a culture is first asked for; digits are
// Latin ones everywhere.
#pragma once

#include "engine/core/Format.h"

#include <optional>

namespace engine {

class Culture {
public:
    static const Culture& Current();  // the device's; American English where it is not known
    static void SetCurrent(const Culture& culture);
    static std::string DeviceName();                    // "pt-BR", as the device says it, known or not
    static const Culture* Find(std::string_view name);  // "pt-BR", or "pt" for its main region; any case; null: unknown
    static const Culture* FirstWithCurrency(std::string_view currency);  // in ICU's order; null where there is none

    std::string name;      // "pt-BR"
    std::string currency;  // "BRL"

    std::string Number(const FormatValue& value, std::string_view pattern = {}) const;  // "N0", "0.#"
    std::string Money(double amount) const;
    std::string MonthName(int month) const;  // from 1
    std::string ToUpper(std::string_view text) const;
    std::optional<double> ReadNumber(std::string_view text) const;  // as it is typed there, with or without groups

private:
    explicit Culture(std::string locale);

    std::string locale;  // as ICU names it
    std::string decimalSign;
    std::string groupSign;
    bool groupsByTwo = false;  // 12,34,567
};

// Formats as Format does, with the culture's numbers.
template <class... Args>
std::string FormatFor(const Culture& culture, std::string_view pattern, const Args&... args) {
    const FormatValue values[] = {FormatValue(args)..., FormatValue("")};
    return FormatList(pattern, {values, sizeof...(args)}, &culture);
}

// Any script that has capitals, the same in every culture.
std::string ToUpper(std::string_view text);
std::string ToLower(std::string_view text);

}  // namespace engine
