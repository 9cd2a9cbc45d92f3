// What the game runs on. The graphics device is described by Graphics.
#pragma once

#include <string>

namespace engine {

class Machine {
public:
    static std::string Platform();  // "Linux", "Windows", "Android", ...
    static int MemoryMegabytes();
    static int ProcessorCount();
};

}  // namespace engine
