#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace flumeway {

// Runs one test of this program, also a disabled one, in a process of its own, and gives the lines that it prints with
// that start. `environment` stands before the command.
std::vector<std::string> LinesOfOwnTest(std::string_view test, std::string_view start,
                                        std::string_view environment = {});

}  // namespace flumeway
