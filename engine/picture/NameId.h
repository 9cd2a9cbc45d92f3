// A text that is looked up again and again (a shader's value, an animator's state), as a small number.
// Made from a text anywhere; keep it in a constant where it is used every frame.
#pragma once

#include <compare>
#include <string>
#include <string_view>

namespace engine {

class NameId {
public:
    constexpr NameId() = default;  // of the empty text
    NameId(std::string_view text);
    NameId(const char* text) : NameId(std::string_view(text)) {}
    NameId(const std::string& text) : NameId(std::string_view(text)) {}

    std::string_view Text() const;
    constexpr int Number() const { return number; }  // from 0, in order of first use
    constexpr auto operator<=>(const NameId&) const = default;

private:
    int number = 0;
};

}  // namespace engine
