// What testers type beside a button. A text that does not fit gives none.
#pragma once

#include "engine/core/Numbers.h"
#include "engine/data/Fields.h"
#include "game/sdk/debugger/Screen.h"

#include <cmath>
#include <optional>

namespace flumeway {

struct CheatInput {
    template <class T>
    static std::optional<T> Number(std::string_view text) {
        while (text.starts_with(' ')) text.remove_prefix(1);
        while (text.ends_with(' ')) text.remove_suffix(1);
        if (text.starts_with('+')) text.remove_prefix(1);
        T value{};
        const auto [end, error] = engine::FromChars(text.data(), text.data() + text.size(), value);
        if (error != std::errc() || end != text.data() + text.size() || !std::isfinite(value)) return std::nullopt;
        return value;
    }

    template <class T>
    static std::optional<T> Enum(std::string_view text) {  // by name or number
        const std::optional<int> number = Number<int>(text);
        return engine::EnumValue<T>(number ? engine::EnumName(T(*number)) : text);
    }

    static std::vector<std::string> Words(std::string_view text) {  // two blanks have an empty one between them
        std::vector<std::string> words(1);
        for (const char letter : text) letter == ' ' ? void(words.emplace_back()) : words.back().push_back(letter);
        return words;
    }

    // A button that takes an integer; an empty field counts as `whenEmpty`.
    static void IntegerButton(debugger::Screen& screen, std::string label, std::string placeholder,
                              std::function<void(int)> action, std::optional<int> whenEmpty = std::nullopt) {
        screen.ButtonWithInput(std::move(label), std::move(placeholder), [=](const std::string& text) {
            if (const std::optional<int> value = text.empty() ? whenEmpty : Number<int>(text)) action(*value);
        });
    }
};

}  // namespace flumeway
