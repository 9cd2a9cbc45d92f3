// Links that lead into the game, such as flumeway://slingshot. One may have started it (--link), others arrive while it
// runs (the script step "link"). They are outside input: compare them, never open them.
#pragma once

#include "engine/core/StaticEvent.h"

#include <string>
#include <string_view>

namespace engine {

struct DeepLinks {
    static const std::string& LaunchLink();  // empty where the game was started without one
    inline static StaticEvent<std::string_view> Activated;

    // Whether it is an absolute address with this scheme and host, in any case. What follows the host does not matter.
    static bool LeadsTo(std::string_view link, std::string_view scheme, std::string_view host);
};

}  // namespace engine
