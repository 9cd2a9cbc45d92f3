// Pictures that players bring along: PNG and JPEG of any size. Whatever else calls itself a picture is refused.
#pragma once

#include "engine/picture/PictureFile.h"

namespace engine {

// No side longer than `longest` pixels. On any thread; throws std::runtime_error for what cannot be read.
PictureFile ReadPhoto(const std::string& path, int longest);

}  // namespace engine
