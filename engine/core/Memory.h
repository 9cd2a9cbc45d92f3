// Keeps frames from waiting for the system's memory.
#pragma once

#include <cstdint>

namespace engine {

// Has the system bring memory on another thread before it is needed. Otherwise each page comes when it is first written
// to, and a frame that builds much waits for pages longer than it works. For the program's start and the end of each
// frame; it costs nothing while the heap has not grown.
void FetchMemoryAhead();
void ExpectMemoryUse(int megabytes);  // at the start: so much is fetched at once

// How often this thread has asked for memory with `new`. Stays 0 under the sanitizer, which has its own operators.
inline thread_local int64_t allocations = 0;

int64_t HeapInUse();  // bytes; 0 where the system does not tell
int LivingObjects();  // of every kind: scene objects, components, assets, materials, textures

}  // namespace engine
