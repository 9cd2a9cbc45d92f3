#include "engine/core/FormatCulture.h"

#include "engine/core/Static.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdlib>

#include <locale.h>
#include <wctype.h>

namespace engine {
namespace {

#define SPACE "\u00a0"  // one that never breaks a line

// The first of each language is what its bare name means, the first of each currency where it is at home.
constexpr Culture cultures[] = {
    {"en-US", "USD", ".", ",", "$#"},
    {"en-GB", "GBP", ".", ",", "£#"},
    {"en-AU", "AUD", ".", ",", "$#"},
    {"en-CA", "CAD", ".", ",", "$#"},
    {"en-IE", "EUR", ".", ",", "€#"},
    {"en-IN", "INR", ".", ",", "₹#", 2, true},
    {"en-NZ", "NZD", ".", ",", "$#"},
    {"en-SG", "SGD", ".", ",", "$#"},
    {"en-ZA", "ZAR", ",", SPACE, "R" SPACE "#"},
    {"de-DE", "EUR", ",", ".", "#" SPACE "€"},
    {"de-AT", "EUR", ",", SPACE, "€" SPACE "#"},
    {"de-CH", "CHF", ".", "’", "CHF" SPACE "#"},
    {"fr-FR", "EUR", ",", SPACE, "#" SPACE "€"},
    {"fr-BE", "EUR", ",", SPACE, "#" SPACE "€"},
    {"fr-CA", "CAD", ",", SPACE, "#" SPACE "$"},
    {"fr-CH", "CHF", ",", SPACE, "#" SPACE "CHF"},
    {"es-ES", "EUR", ",", ".", "#" SPACE "€"},
    {"es-MX", "MXN", ".", ",", "$#"},
    {"es-AR", "ARS", ",", ".", "$" SPACE "#"},
    {"es-CL", "CLP", ",", ".", "$#", 0},
    {"es-CO", "COP", ",", ".", "$" SPACE "#", 0},
    {"es-PE", "PEN", ".", ",", "S/" SPACE "#"},
    {"es-UY", "UYU", ",", ".", "$" SPACE "#"},
    {"pt-BR", "BRL", ",", ".", "R$" SPACE "#"},
    {"pt-PT", "EUR", ",", SPACE, "#" SPACE "€"},
    {"it-IT", "EUR", ",", ".", "#" SPACE "€"},
    {"it-CH", "CHF", ".", "’", "CHF" SPACE "#"},
    {"nl-NL", "EUR", ",", ".", "€" SPACE "#"},
    {"nl-BE", "EUR", ",", ".", "€" SPACE "#"},
    {"ru-RU", "RUB", ",", SPACE, "#" SPACE "₽"},
    {"uk-UA", "UAH", ",", SPACE, "#" SPACE "₴"},
    {"tr-TR", "TRY", ",", ".", "₺#"},
    {"he-IL", "ILS", ".", ",", "#" SPACE "₪"},
    {"ar-SA", "SAR", ".", ",", "#" SPACE "ر.س."},
    {"ar-AE", "AED", ".", ",", "#" SPACE "د.إ."},
    {"ar-EG", "EGP", ".", ",", "#" SPACE "ج.م."},
    {"ar-MA", "MAD", ",", ".", "#" SPACE "د.م."},
    {"th-TH", "THB", ".", ",", "฿#"},
    {"ko-KR", "KRW", ".", ",", "₩#", 0},
    {"ja-JP", "JPY", ".", ",", "¥#", 0},
    {"zh-CN", "CNY", ".", ",", "¥#"},
    {"zh-TW", "TWD", ".", ",", "$#"},
    {"zh-HK", "HKD", ".", ",", "HK$#"},
    {"id-ID", "IDR", ",", ".", "Rp" SPACE "#", 0},
    {"ms-MY", "MYR", ".", ",", "RM" SPACE "#"},
    {"vi-VN", "VND", ",", ".", "#" SPACE "₫", 0},
    {"fil-PH", "PHP", ".", ",", "₱#"},
    {"hi-IN", "INR", ".", ",", "₹#", 2, true},
    {"pl-PL", "PLN", ",", SPACE, "#" SPACE "zł"},
    {"cs-CZ", "CZK", ",", SPACE, "#" SPACE "Kč"},
    {"hu-HU", "HUF", ",", SPACE, "#" SPACE "Ft", 0},
    {"ro-RO", "RON", ",", ".", "#" SPACE "RON"},
    {"bg-BG", "EUR", ",", SPACE, "#" SPACE "€"},
    {"el-GR", "EUR", ",", ".", "#" SPACE "€"},
    {"sv-SE", "SEK", ",", SPACE, "#" SPACE "kr"},
    {"da-DK", "DKK", ",", ".", "#" SPACE "kr."},
    {"nb-NO", "NOK", ",", SPACE, "#" SPACE "kr"},
    {"fi-FI", "EUR", ",", SPACE, "#" SPACE "€"},
};
#undef SPACE

struct Language {
    std::string_view name, months[12], morning = "AM", afternoon = "PM";
};
constexpr Language languages[] = {
    {"en",
     {"January", "February", "March", "April", "May", "June", "July", "August", "September", "October", "November",
      "December"}},
    {"de",
     {"Januar", "Februar", "März", "April", "Mai", "Juni", "Juli", "August", "September", "Oktober", "November",
      "Dezember"}},
    {"fr",
     {"janvier", "février", "mars", "avril", "mai", "juin", "juillet", "août", "septembre", "octobre", "novembre",
      "décembre"}},
    {"es",
     {"enero", "febrero", "marzo", "abril", "mayo", "junio", "julio", "agosto", "septiembre", "octubre", "noviembre",
      "diciembre"},
     "a. m.",
     "p. m."},
    {"pt",
     {"janeiro", "fevereiro", "março", "abril", "maio", "junho", "julho", "agosto", "setembro", "outubro", "novembro",
      "dezembro"}},
    {"it",
     {"gennaio", "febbraio", "marzo", "aprile", "maggio", "giugno", "luglio", "agosto", "settembre", "ottobre",
      "novembre", "dicembre"}},
    {"nl",
     {"januari", "februari", "maart", "april", "mei", "juni", "juli", "augustus", "september", "oktober", "november",
      "december"},
     "a.m.",
     "p.m."},
    {"id",
     {"Januari", "Februari", "Maret", "April", "Mei", "Juni", "Juli", "Agustus", "September", "Oktober", "November",
      "Desember"}},
    {"tr",
     {"Ocak", "Şubat", "Mart", "Nisan", "Mayıs", "Haziran", "Temmuz", "Ağustos", "Eylül", "Ekim", "Kasım", "Aralık"},
     "ÖÖ",
     "ÖS"},
    {"ru",
     {"январь", "февраль", "март", "апрель", "май", "июнь", "июль", "август", "сентябрь", "октябрь", "ноябрь",
      "декабрь"}},
    {"uk",
     {"січень", "лютий", "березень", "квітень", "травень", "червень", "липень", "серпень", "вересень", "жовтень",
      "листопад", "грудень"},
     "дп",
     "пп"},
    {"he",
     {"ינואר", "פברואר", "מרץ", "אפריל", "מאי", "יוני", "יולי", "אוגוסט", "ספטמבר", "אוקטובר", "נובמבר", "דצמבר"},
     "לפנה״צ",
     "אחה״צ"},
    {"ar",
     {"يناير", "فبراير", "مارس", "أبريل", "مايو", "يونيو", "يوليو", "أغسطس", "سبتمبر", "أكتوبر", "نوفمبر", "ديسمبر"},
     "ص",
     "م"},
    {"th",
     {"มกราคม", "กุมภาพันธ์", "มีนาคม", "เมษายน", "พฤษภาคม", "มิถุนายน", "กรกฎาคม", "สิงหาคม", "กันยายน", "ตุลาคม", "พฤศจิกายน",
      "ธันวาคม"},
     "ก่อนเที่ยง",
     "หลังเที่ยง"},
    {"ko", {"1월", "2월", "3월", "4월", "5월", "6월", "7월", "8월", "9월", "10월", "11월", "12월"}, "오전", "오후"},
    {"ja", {"1月", "2月", "3月", "4月", "5月", "6月", "7月", "8月", "9月", "10月", "11月", "12月"}, "午前", "午後"},
    {"zh", {"1月", "2月", "3月", "4月", "5月", "6月", "7月", "8月", "9月", "10月", "11月", "12月"}, "上午", "下午"},
};

const Language& LanguageOf(std::string_view culture) {
    const std::string_view name = culture.substr(0, culture.find('-'));
    const auto* const found = std::ranges::find(languages, name, &Language::name);
    return found == std::end(languages) ? languages[0] : *found;
}

bool IsDigit(char c) { return c >= '0' && c <= '9'; }

// Each character through the tables of the system's own UTF-8, whatever locale the device has.
std::string Recase(std::string_view text, wint_t (*recase)(wint_t, locale_t)) {
    static const locale_t unicode = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    std::string out;
    for (size_t i = 0; i < text.size();) {
        const auto first = uint8_t(text[i]);
        const size_t length = std::min<size_t>(first < 0xC0   ? 1
                                               : first < 0xE0 ? 2
                                               : first < 0xF0 ? 3
                                                              : 4,
                                               text.size() - i);
        wint_t code = length == 1 ? first : first & (0x7Fu >> length);
        for (size_t k = 1; k < length; ++k) code = code << 6 | (uint8_t(text[i + k]) & 0x3F);
        const wint_t other = length == 1 && first >= 0x80 ? code : recase(code, unicode);
        if (other == code || !unicode) {
            out += text.substr(i, length);
        } else if (other < 0x80) {
            out += char(other);
        } else if (other < 0x800) {
            out += char(0xC0 | other >> 6);
            out += char(0x80 | (other & 0x3F));
        } else {
            out += char(0xE0 | other >> 12);
            out += char(0x80 | (other >> 6 & 0x3F));
            out += char(0x80 | (other & 0x3F));
        }
        i += length;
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
        if (name != "C" && name != "POSIX") return name;
    }
    return "en-US";
}

const Culture& Culture::Current() {
    if (!*current) {
        const std::string name = DeviceName();
        const Culture* found = Find(name);
        if (!found) found = Find(std::string_view(name).substr(0, name.find('-')));
        current = found ? found : &cultures[0];
    }
    return **current;
}
void Culture::SetCurrent(const Culture& culture) { current = &culture; }
std::span<const Culture> Culture::All() { return cultures; }

const Culture* Culture::Find(std::string_view name) {
    const std::string wanted = engine::ToLower(name);
    for (const Culture& culture : cultures) {
        const std::string known = engine::ToLower(culture.name);
        if (known == wanted || known.substr(0, known.find('-')) == wanted) return &culture;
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
        size_t end = std::min(plain.find('.', firstGroup), plain.size());
        plain.erase(std::remove(plain.begin(), plain.begin() + ptrdiff_t(end), ','), plain.begin() + ptrdiff_t(end));
        end = std::min(plain.find('.'), plain.size());
        const size_t start = std::min(plain.find_first_of("0123456789"), end);
        for (size_t step = 3; end > start + step; step = 2) plain.insert(end -= step, 1, ',');
    }
    for (size_t i = 0; i < plain.size(); ++i) {
        const bool inNumber = i + 1 < plain.size() && IsDigit(plain[i + 1]);
        if (plain[i] == '.' && inNumber) out += decimalSign;
        else if (plain[i] == ',' && inNumber) out += groupSign;
        else out += plain[i];
    }
    return out;
}

std::string Culture::Money(double amount) const {
    const std::string number = Number(std::abs(amount), "N" + std::to_string(moneyDecimals));
    std::string out(money);
    out.replace(out.find('#'), 1, number);
    return amount < 0 && number.find_first_of("123456789") != std::string::npos ? "-" + out : out;
}

std::string_view Culture::MonthName(int month) const {
    return LanguageOf(name).months[size_t(std::clamp(month, 1, 12)) - 1];
}
std::string_view Culture::HalfDay(bool afternoon) const {
    return afternoon ? LanguageOf(name).afternoon : LanguageOf(name).morning;
}

std::string Culture::ToUpper(std::string_view text) const {
    if (!name.starts_with("tr")) return engine::ToUpper(text);
    std::string dotted;
    for (const char c : text) c == 'i' ? dotted += "İ" : dotted += c;
    return engine::ToUpper(dotted);
}

std::optional<double> Culture::ReadNumber(std::string_view text) const {
    std::string plain;
    for (size_t i = 0; i < text.size();) {
        const std::string_view rest = text.substr(i);
        if (rest.starts_with(decimalSign)) plain += '.', i += decimalSign.size();
        else if (rest.starts_with(groupSign)) i += groupSign.size();
        else if (rest[0] == ' ' || (rest[0] == '+' && plain.empty())) ++i;
        else plain += text[i++];
    }
    double value = 0;
    const auto read = std::from_chars(plain.data(), plain.data() + plain.size(), value);
    if (plain.empty() || read.ec != std::errc{} || read.ptr != plain.data() + plain.size()) return std::nullopt;
    return value;
}

std::string ToUpper(std::string_view text) { return Recase(text, towupper_l); }
std::string ToLower(std::string_view text) { return Recase(text, towlower_l); }

}  // namespace engine
