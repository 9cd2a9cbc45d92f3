// Distances, amounts and places in a race, as players read them.
#pragma once

#include <string>

namespace flumeway {

struct FormatUtils {
    static std::string FormatDistance(float distance);  // "1,235 m"; in the United States "ft", for the same number
    static std::string FormatAmount(int amount);        // "9999", "12,345"
    static std::string FormatPosition(int position);    // "1st", "12th"; "1" in other languages
};

}  // namespace flumeway
