// The seed that a level is built from, and the sequence of chance that belongs to it. What is drawn while a scope is
// open follows the seed; what is drawn outside doesn't disturb it.
//
//     {
//         const LevelRandom::Scope scope;  // never across a co_await
//         ... engine::Random ...
//     }
#pragma once

#include <cstdint>

namespace flumeway {

class LevelRandom {
public:
    static constexpr uint32_t PoolSize = 1000;

    static uint32_t Seed();  // 1 to 1000; 0: none
    static bool HasSeed() { return Seed() != 0; }
    static uint32_t NewSeed();  // a fresh one; doesn't set it
    static bool IsInPool(uint32_t seed) { return seed >= 1 && seed <= PoolSize; }
    static void Set(uint32_t seed);  // folded into 1 to 1000; ends open scopes

    class Scope {  // nested ones share the sequence
    public:
        Scope() { Open(); }
        ~Scope() { Close(); }
        Scope(const Scope&) = delete;
        Scope& operator=(const Scope&) = delete;
    };

    // A value that follows from the seed and a salt of the caller's own, without drawing anything.
    static int Derive(uint32_t salt, int minInclusive, int maxExclusive);
    static uint64_t Mix(uint64_t x);

private:
    static void Open();
    static void Close();
};

}  // namespace flumeway
