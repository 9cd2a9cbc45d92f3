// Measurements by which levels, brightness and loop seams can be judged unheard.
#pragma once

#include "tools/soundmaker/Sound.h"

#include <string>

namespace soundmaker {

std::string Report(const std::string& name, const Sound& sound, bool isLoop);  // one line

}  // namespace soundmaker
