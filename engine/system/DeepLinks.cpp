#include "engine/system/DeepLinks.h"

#include "engine/system/Program.h"

#include <algorithm>

namespace engine {

const std::string& DeepLinks::LaunchLink() { return Program::Options().link; }

bool DeepLinks::LeadsTo(std::string_view link, std::string_view scheme, std::string_view host) {
    const auto same = [](std::string_view a, std::string_view b) {
        const auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? char(c - 'A' + 'a') : c; };
        return std::ranges::equal(a, b, {}, lower, lower);
    };
    constexpr std::string_view Separator = "://";
    const size_t end = link.find(Separator);
    if (end == link.npos || !same(link.substr(0, end), scheme)) return false;
    std::string_view authority = link.substr(end + Separator.size());
    authority = authority.substr(0, authority.find_first_of("/?#"));
    if (const size_t user = authority.rfind('@'); user != authority.npos) authority.remove_prefix(user + 1);
    return same(authority.substr(0, authority.find(':')), host);
}

}  // namespace engine
