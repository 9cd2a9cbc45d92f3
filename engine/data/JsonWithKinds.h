// For readers that tell a number's kind by how it is written.
#pragma once

#include "engine/data/Json.h"

namespace engine {

// As Json::ToText on one line, but a number that is no integer by its kind never looks like one: 3.0, not 3.
std::string ToTextWithKinds(const Json& json);

}  // namespace engine
