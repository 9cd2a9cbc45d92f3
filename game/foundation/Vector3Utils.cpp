/*
 * Turns comma-separated text or a list of numbers into a vector; the text form gathers its values
 * and leaves the count to the list form.
 */
#include "game/foundation/Vector3Utils.h"

#include "engine/core/Numbers.h"

#include <charconv>

namespace flumeway {

using namespace engine;

FIELDS(SerializableVector, x, y, z)

Vector3 Vector3Utils::TryParse(std::string_view text) {
    std::vector<float> values;
    // The <= also reads the empty part after a last comma, so "1,2," gives (1, 2, 0).
    for (size_t start = 0; start <= text.size();) {
        const size_t comma = std::min(text.find(',', start), text.size());
        std::string part(text.substr(start, comma - start));
        std::erase(part, ' ');
        float value = 0;
        const auto [end, error] = FromChars(part.data(), part.data() + part.size(), value);
        // Requiring the end of the part refuses trailing characters: "2m" counts as 0, not 2.
        values.push_back(error == std::errc() && end == part.data() + part.size() ? value : 0);
        start = comma + 1;
    }
    return TryParse(values);
}

Vector3 Vector3Utils::TryParse(const std::vector<float>& values) {
    return values.size() == 3 ? Vector3(values[0], values[1], values[2]) : Vector3();
}

}  // namespace flumeway
