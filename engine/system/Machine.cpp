#include "engine/system/Machine.h"

#include <SDL2/SDL.h>

namespace engine {

std::string Machine::Platform() { return SDL_GetPlatform(); }
int Machine::MemoryMegabytes() { return SDL_GetSystemRAM(); }
int Machine::ProcessorCount() { return SDL_GetCPUCount(); }

}  // namespace engine
