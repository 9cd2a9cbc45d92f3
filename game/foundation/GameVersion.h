// As players and support read it.
#pragma once

namespace flumeway {

constexpr const char* GameVersion = "1.0.0";

}  // namespace flumeway
