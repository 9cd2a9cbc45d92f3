// Pictures that players bring along: PNG, JPEG and other common kinds, of any size.
#pragma once

#include "engine/picture/PictureFile.h"

namespace engine {

// No side longer than `longest` pixels. On any thread; throws std::runtime_error for what cannot be read.
PictureFile ReadPhoto(const std::string& path, int longest);

}  // namespace engine
