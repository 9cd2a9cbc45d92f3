// Some records carry a whole table as one JSON text, so that remote configuration can replace it. The tables that they
// start with are files in content/config/tables.
#pragma once

#include <string>
#include <string_view>

namespace flumeway {

std::string RecordTable(std::string_view name);  // empty, and reported, where the file is missing or broken

}  // namespace flumeway
