// Whether a text is an object or a list in JSON. Reader errors are logged.
#pragma once

#include <string_view>

namespace flumeway {

struct JsonValidate {
    static bool IsValidJson(std::string_view text);
};

}  // namespace flumeway
