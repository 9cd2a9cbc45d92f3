/*
 * Reruns the current executable through the shell with a filter for one test, joins its error
 * stream to its output, and keeps the lines that begin as asked.
 */
#include "tests/support/OwnProcess.h"

#include <cstdio>
#include <filesystem>

namespace flumeway {

std::vector<std::string> LinesOfOwnTest(std::string_view test, std::string_view start, std::string_view environment) {
    const std::string program = std::filesystem::read_symlink("/proc/self/exe");
    const std::string command = std::string(environment) + " " FLUMEWAY_EMULATOR " '" + program +
                                "' --gtest_also_run_disabled_tests '--gtest_filter=" + std::string(test) + "' 2>&1";
    std::vector<std::string> lines;
    FILE* const output = popen(command.c_str(), "r");
    if (!output) return lines;
    // fgets leaves the newline in, so the lines given back carry it too.
    for (char line[256]; std::fgets(line, sizeof line, output);)
        if (std::string_view(line).starts_with(start)) lines.emplace_back(line);
    pclose(output);
    return lines;
}

}  // namespace flumeway
