// Counts how often this thread asks for memory. For one .cpp of a program: it replaces the program's operators.
#pragma once

#include <cstdlib>
#include <new>

[[maybe_unused]] static thread_local int allocations = 0;

#ifndef FLUMEWAY_SANITIZE  // the sanitizer has its own
void* operator new(size_t size) {
    ++allocations;
    if (void* const memory = std::malloc(size ? size : 1)) return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }
#endif
