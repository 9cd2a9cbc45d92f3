// Texts with places: "{0}", "{1:F1}", "{0:0.##}", "{0:N0}". Never throws, whatever the pattern
// says: a place without a value is left out, a broken one stands as written. Numbers are written
// the same in every language; FormatCulture.h has those that players read.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>

namespace engine {

class Culture;

class FormatValue {
public:
    enum class Kind : uint8_t { Text, Boolean, Integer, Unsigned, Single, Double };

    FormatValue(std::string_view text) : text(text), kind(Kind::Text) {}
    FormatValue(const std::string& text) : text(text), kind(Kind::Text) {}
    FormatValue(const char* text) : text(text ? text : ""), kind(Kind::Text) {}
    FormatValue(bool value) : integer(value), kind(Kind::Boolean) {}
    FormatValue(float value) : number(value), kind(Kind::Single) {}
    FormatValue(double value) : number(value), kind(Kind::Double) {}
    template <class T>
    requires(std::is_integral_v<T> || std::is_enum_v<T>) FormatValue(T value)
        : integer(int64_t(value)), kind(std::is_unsigned_v<T> ? Kind::Unsigned : Kind::Integer) {}

    bool IsNumber() const { return kind != Kind::Text && kind != Kind::Boolean; }
    void AppendTo(std::string& out, std::string_view pattern) const;

private:
    std::string_view text;
    union {
        int64_t integer;
        double number;
    };
    Kind kind;
};

std::string FormatList(std::string_view pattern, std::span<const FormatValue> values, const Culture* culture = nullptr);

template <class... Args>
std::string Format(std::string_view pattern, const Args&... args) {
    if constexpr (sizeof...(Args) == 0) return FormatList(pattern, {});
    else {
        const FormatValue values[] = {FormatValue(args)...};
        return FormatList(pattern, values);
    }
}

// Shortest text that reads back as the same number.
std::string ToText(float value);
std::string ToText(double value);

}  // namespace engine
