// The program's options as they are typed; `flumeway --help` lists them.
#pragma once

#include "engine/system/Program.h"

namespace engine {

// An exit code, after a message, where the game is not to run.
std::optional<int> ReadCommandLine(int argc, const char* const* argv, ProgramOptions& options);

}  // namespace engine
