// Ogg Vorbis files.
#pragma once

#include "tools/soundmaker/Sound.h"

#include <filesystem>

namespace soundmaker {

// Several sounds in one file are its takes; where they are climbing, a mark in the file says so.
void WriteVorbis(const std::vector<Sound>& takes, bool areClimbing, const std::filesystem::path& path);

}  // namespace soundmaker
