// Memory that is freed stays with the program. Tracks, meshes and screens come and go in pieces of some hundred
// kilobytes; handing those back to the system each time, and fetching them again page by page, takes longer than
// building what stands in them.
#include <cstdlib>

#ifdef __GLIBC__
#include <malloc.h>

namespace engine {
namespace {

[[maybe_unused]] const bool keepsMemory = [] {
    mallopt(M_TRIM_THRESHOLD, 256 << 20);
    mallopt(M_MMAP_THRESHOLD, 32 << 20);
    return true;
}();

}  // namespace
}  // namespace engine
#endif
