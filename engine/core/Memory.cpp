// Memory that is freed stays with the program. Tracks, meshes and screens come and go in pieces of some hundred
// kilobytes; handing those back to the system each time, and fetching them again page by page, takes longer than
// building what stands in them.
#include "engine/core/Memory.h"

#include <cstdlib>
#include <new>

#ifndef FLUMEWAY_SANITIZE
#pragma GCC diagnostic ignored "-Wmismatched-new-delete"  // they are replaced together
void* operator new(size_t size) {
    ++engine::allocations;
    if (void* const memory = std::malloc(size ? size : 1)) return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }
#else
// Drivers stay loaded to the end: what their statics hold would count as leaked once they were gone.
extern "C" int dlclose(void*) noexcept { return 0; }
#endif

#ifdef __GLIBC__
#include <malloc.h>
#include <sys/mman.h>
#include <unistd.h>

#include <atomic>
#include <thread>

namespace engine {
namespace {

// The first step is most of what a race needs. What is fetched counts as used, so later ones are small.
constexpr int MegabytesAtFirst = 48, MegabytesAhead = 4;

[[maybe_unused]] const bool keepsMemory = [] {
    mallopt(M_TRIM_THRESHOLD, -1);  // never: Fetch relies on it
    mallopt(M_MMAP_THRESHOLD, 32 << 20);
    return true;
}();

char* fetchedTo = nullptr;

// Others may be writing there already: adding nothing, in one step, changes nothing for them. Virtual machines map a
// page only then, after the system has.
void Fetch(char* from, const char* to) {
    const auto page = uintptr_t(getpagesize());
    from += -reinterpret_cast<uintptr_t>(from) % page;
    if (from < to) madvise(from, size_t(to - from), MADV_HUGEPAGE);  // a wish: they come several times as fast
    // Page by page: asking the system for the whole range would keep other threads from mapping files meanwhile.
    for (; from < to; from += page) std::atomic_ref(*from).fetch_add(0, std::memory_order_relaxed);
}

}  // namespace

void ExpectMemoryUse(int megabytes) {
    if (fetchedTo) return;
    fetchedTo = static_cast<char*>(sbrk(0));
    mallopt(M_TOP_PAD, megabytes << 20);  // the heap grows by so much more than it must
    void* volatile const grown = std::malloc(1 << 20);
    std::free(grown);
    mallopt(M_TOP_PAD, MegabytesAhead << 20);
}

void FetchMemoryAhead() {
    ExpectMemoryUse(MegabytesAtFirst);
    char* const end = static_cast<char*>(sbrk(0));
    if (fetchedTo < end) std::thread(Fetch, fetchedTo, end).detach();
    fetchedTo = end;
}

int64_t HeapInUse() {
    const struct mallinfo2 heap = mallinfo2();
    return int64_t(heap.uordblks + heap.hblkhd);
}

}  // namespace engine
#else
namespace engine {
void FetchMemoryAhead() {}
void ExpectMemoryUse(int) {}
int64_t HeapInUse() { return 0; }
}  // namespace engine
#endif
