/*
 * Gives each distinct text one small number under a single lock, and finds the text again from it.
 * The table is never freed, so a view from Text() can be kept.
 */
#include "engine/picture/NameId.h"

#include <deque>
#include <mutex>
#include <string>
#include <unordered_map>

namespace engine {
namespace {

// Numbers stay for the whole run: constants hold them.
struct Names {
    std::mutex lock;
    // A deque leaves its strings in place as it grows, so the views in `numbers` stay valid.
    std::deque<std::string> texts{""};
    std::unordered_map<std::string_view, int> numbers{{"", 0}};
};
Names& KnownNames() {
    static auto* const names = new Names;
    return *names;
}

}  // namespace

NameId::NameId(std::string_view text) {
    Names& names = KnownNames();
    const std::scoped_lock guard(names.lock);
    const auto found = names.numbers.find(text);
    if (found != names.numbers.end()) {
        number = found->second;
        return;
    }
    number = int(names.texts.size());
    names.numbers.emplace(names.texts.emplace_back(text), number);
}

std::string_view NameId::Text() const {
    Names& names = KnownNames();
    const std::scoped_lock guard(names.lock);
    return names.texts[size_t(number)];
}

}  // namespace engine
