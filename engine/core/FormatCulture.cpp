/*
 * Writes and reads numbers, money and month names by ICU's data for a locale. Find turns a name
 * into a full locale and keeps one Culture for it in a map, from which Current and
 * FirstWithCurrency take theirs too. Number starts from the common form of FormatValue and
 * exchanges the signs; ReadNumber goes the other way. Money and MonthName open an ICU formatter at
 * each call.
 */
#include "engine/core/FormatCulture.h"

#include "engine/core/Numbers.h"
#include "engine/core/Static.h"
#include "engine/core/Utf8.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdlib>
#include <functional>
#include <map>
#include <memory>

#include <unicode/uchar.h>
#include <unicode/ucurr.h>
#include <unicode/udat.h>
#include <unicode/uloc.h>
#include <unicode/unum.h>
#include <unicode/utf16.h>

namespace engine {
namespace {

// What one of ICU's functions writes into a buffer; empty where it fails.
template <class Write>
std::string IcuName(Write write) {
    char name[ULOC_FULLNAME_CAPACITY];
    UErrorCode status = U_ZERO_ERROR;
    const int length = write(name, int(std::size(name)), &status);
    // The returned length is used, not a closing null, which ICU leaves out with a mere warning
    // when the name just fills the buffer.
    return U_SUCCESS(status) ? std::string(name, size_t(length)) : std::string();
}
template <class Write>
std::string IcuText(Write write) {
    constexpr UChar32 NarrowSpace = 0x202F, WholeSpace = 0xA0;  // few fonts have the first
    UChar units[400];
    UErrorCode status = U_ZERO_ERROR;
    const int length = write(units, int(std::size(units)), &status);
    std::string text;
    // A text longer than the buffer sets a failure, so the loop doesn't start and the result is
    // empty. U16_NEXT moves on by one or two units, keeping surrogate pairs together.
    for (int at = 0; U_SUCCESS(status) && at < length;) {
        UChar32 letter = 0;
        U16_NEXT(units, at, length, letter);
        Utf8::Append(text, char32_t(letter == NarrowSpace ? WholeSpace : letter));
    }
    return text;
}

using NumberStyle = std::unique_ptr<UNumberFormat, decltype(&unum_close)>;
NumberStyle OpenNumberStyle(UNumberFormatStyle style, const std::string& locale) {
    UErrorCode status = U_ZERO_ERROR;
    return {unum_open(style, nullptr, 0, (locale + "@numbers=latn").c_str(), nullptr, &status), &unum_close};
}

std::string DateWord(const std::string& locale, UDateFormatSymbolType kind, int index) {
    return IcuText([&](UChar* into, int room, UErrorCode* status) {
        // The calendar is fixed because some locales default to another one, with other months.
        // ICU's functions do nothing once status holds a failure, so a failed open ends as an
        // empty text.
        UDateFormat* const dates =
            udat_open(UDAT_NONE, UDAT_LONG, (locale + "@calendar=gregorian").c_str(), u"UTC", -1, nullptr, 0, status);
        const int length = udat_getSymbols(dates, kind, index, into, room, status);
        udat_close(dates);
        return length;
    });
}

// Binding the locale leaves the buffer, its size and the status as parameters, which is what
// IcuName and IcuText pass.
std::string LanguageOfLocale(const char* locale) { return IcuName(std::bind_front(uloc_getLanguage, locale)); }
std::string RegionOfLocale(const char* locale) { return IcuName(std::bind_front(uloc_getCountry, locale)); }
std::string CurrencyOfLocale(const char* locale) { return IcuText(std::bind_front(ucurr_forLocale, locale)); }

// Finds just the entries that are a bare language, such as "pt"; a name with a region never
// matches.
bool IsKnownLanguage(const std::string& language) {
    for (int i = 0; i < uloc_countAvailable(); ++i)
        if (language == uloc_getAvailable(i)) return true;
    return false;
}

bool IsDigit(char c) { return c >= '0' && c <= '9'; }

// Letter by letter; bytes that are no letter stay.
std::string Recase(std::string_view text, UChar32 (*recase)(UChar32)) {
    std::string out;
    for (size_t at = 0; at < text.size();) {
        const size_t start = at;
        const char32_t letter = Utf8::Next(text, at);
        if (letter == Utf8::Broken) out += text.substr(start, at - start);
        else Utf8::Append(out, char32_t(recase(UChar32(letter))));
    }
    return out;
}

Static<const Culture*> current{nullptr};

}  // namespace

std::string Culture::DeviceName() {
    for (const char* const variable : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        const char* const value = std::getenv(variable);
        if (!value || !*value) continue;
        std::string name = value;  // pt_BR.UTF-8@euro
        name.resize(std::min(name.find_first_of(".@"), name.size()));
        std::ranges::replace(name, '_', '-');
        // C and POSIX name no language, so the next variable is asked.
        if (name != "C" && name != "POSIX") return name;
    }
    return "en-US";
}

const Culture& Culture::Current() {
    if (!*current) {
        const std::string name = DeviceName();
        const Culture* found = Find(name);
        if (!found) found = Find(std::string_view(name).substr(0, name.find('-')));
        current = found ? found : Find("en-US");
    }
    return **current;
}
// Keeps the address alone, so the culture has to outlive its use; those from Find do.
void Culture::SetCurrent(const Culture& culture) { current = &culture; }

Culture::Culture(std::string icuLocale) : locale(std::move(icuLocale)) {
    // The locale carries a script that the name leaves out: pt_Latn_BR becomes pt-BR.
    name = LanguageOfLocale(locale.c_str()) + "-" + RegionOfLocale(locale.c_str());
    currency = CurrencyOfLocale(locale.c_str());
    const NumberStyle numbers = OpenNumberStyle(UNUM_DECIMAL, locale);
    decimalSign = IcuText(std::bind_front(unum_getSymbol, numbers.get(), UNUM_DECIMAL_SEPARATOR_SYMBOL));
    groupSign = IcuText(std::bind_front(unum_getSymbol, numbers.get(), UNUM_GROUPING_SEPARATOR_SYMBOL));
    groupsByTwo = unum_getAttribute(numbers.get(), UNUM_SECONDARY_GROUPING_SIZE) == 2;
}

const Culture* Culture::Find(std::string_view name) {
    // A map's entries stay in place when others are added, so the pointers handed out remain
    // valid.
    static std::map<std::string, Culture> known;  // never changed once made: they outlive restarts
    const std::string given(name);
    if (!IsKnownLanguage(LanguageOfLocale(given.c_str()))) return nullptr;
    // Completing the name makes "pt" and "pt-BR" the same key, pt_Latn_BR, and so the same
    // Culture.
    const std::string locale = IcuName(std::bind_front(uloc_addLikelySubtags, given.c_str()));
    if (locale.empty()) return nullptr;
    auto found = known.find(locale);
    if (found == known.end()) found = known.emplace(locale, Culture(locale)).first;
    return &found->second;
}

const Culture* Culture::FirstWithCurrency(std::string_view currency) {
    // CurrencyOfLocale is empty where ICU fails, so an empty currency would match such a locale.
    if (currency.empty()) return nullptr;
    for (int i = 0; i < uloc_countAvailable(); ++i) {
        const char* const locale = uloc_getAvailable(i);
        if (!RegionOfLocale(locale).empty() && CurrencyOfLocale(locale) == currency) return Find(locale);
    }
    return nullptr;
}

// From the common form, 1,234.5. Signs that stand beside no digit are the pattern's own words.
std::string Culture::Number(const FormatValue& value, std::string_view pattern) const {
    std::string plain, out;
    value.AppendTo(plain, pattern);
    if (!value.IsNumber()) return plain;
    const size_t firstGroup = groupsByTwo ? plain.find(',') : std::string::npos;
    if (firstGroup != std::string::npos) {
        // Regroups from the point, first by three and then by two: 1,234,567.8 loses its commas,
        // gets one at 4 and one at 2, and ends as 12,34,567.8. The point is looked up again
        // because removing commas moves it.
        size_t end = std::min(plain.find('.', firstGroup), plain.size());
        plain.erase(std::remove(plain.begin(), plain.begin() + ptrdiff_t(end), ','), plain.begin() + ptrdiff_t(end));
        end = std::min(plain.find('.'), plain.size());
        const size_t start = std::min(plain.find_first_of("0123456789"), end);
        for (size_t step = 3; end > start + step; step = 2) plain.insert(end -= step, 1, ',');
    }
    // Writes into a second text, since the signs may trade places: 1,234.5 becomes 1.234,5 in
    // German, and replacing one after the other in place would mix them up.
    for (size_t i = 0; i < plain.size(); ++i) {
        const bool inNumber = i + 1 < plain.size() && IsDigit(plain[i + 1]);
        if (plain[i] == '.' && inNumber) out += decimalSign;
        else if (plain[i] == ',' && inNumber) out += groupSign;
        else out += plain[i];
    }
    return out;
}

std::string Culture::Money(double amount) const {
    const NumberStyle money = OpenNumberStyle(UNUM_CURRENCY, locale);
    // ICU rounds ties to the even digit by default; this way 0.125 with two decimals gives 0.13,
    // not 0.12.
    unum_setAttribute(money.get(), UNUM_ROUNDING_MODE, UNUM_ROUND_HALFUP);
    return IcuText([&](UChar* into, int room, UErrorCode* status) {
        return unum_formatDouble(money.get(), amount, into, room, nullptr, status);
    });
}

std::string Culture::MonthName(int month) const {
    // The standalone form is for a month without a day beside it, which some languages inflect
    // differently. Months out of range become January or December.
    return DateWord(locale, UDAT_STANDALONE_MONTHS, std::clamp(month, 1, 12) - 1);
}

std::string Culture::ToUpper(std::string_view text) const {
    if (!name.starts_with("tr")) return engine::ToUpper(text);
    std::string dotted;
    // Has to come before the common recasing, which would turn i into a dotless I. Going by bytes
    // is enough, as no longer UTF-8 sequence contains the byte of an i.
    for (const char c : text) c == 'i' ? dotted += "İ" : dotted += c;
    return engine::ToUpper(dotted);
}

std::optional<double> Culture::ReadNumber(std::string_view text) const {
    std::string plain;
    for (size_t i = 0; i < text.size();) {
        const std::string_view rest = text.substr(i);
        // With German signs 1.234,5 becomes 1234.5. Plain spaces are dropped as well, since a
        // group sign may be a no-break space that players type as a common one.
        if (rest.starts_with(decimalSign)) plain += '.', i += decimalSign.size();
        else if (rest.starts_with(groupSign)) i += groupSign.size();
        else if (rest[0] == ' ' || (rest[0] == '+' && plain.empty())) ++i;
        else plain += text[i++];
    }
    double value = 0;
    const auto read = FromChars(plain.data(), plain.data() + plain.size(), value);
    // The number has to take up the whole text: 12a gives none, as does a text of mere spaces.
    if (plain.empty() || read.ec != std::errc{} || read.ptr != plain.data() + plain.size()) return std::nullopt;
    return value;
}

// Maps one letter to one letter, so ß stays as it is and doesn't become SS.
std::string ToUpper(std::string_view text) { return Recase(text, u_toupper); }
std::string ToLower(std::string_view text) { return Recase(text, u_tolower); }

}  // namespace engine
