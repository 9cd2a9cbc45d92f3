/*
 * Gives each object an index and a generation, and ends its life by raising the generation kept
 * for that index, so ids handed out before no longer match. Freed indices are stacked and taken
 * again before new ones are made.
 */
#include "engine/core/Object.h"

#include "engine/core/Memory.h"
#include "engine/data/Type.h"

#include <cstdlib>

namespace engine {

constinit Object::Lives Object::lives{};

namespace {
// Indices whose object has ended; used again with the next generation.
constinit uint32_t* freeIndices = nullptr;
constinit uint32_t freeCount = 0;
constinit int created = 0, ended = 0;
}  // namespace

NoneReference::NoneReference(const char* type)
    : std::runtime_error("went through a reference to nothing: Ref<" + std::string(ShortTypeName(type)) + ">") {}

Object::Object() : instanceId(++created) {
    if (freeCount > 0) {
        id.index = freeIndices[--freeCount];
    } else {
        if (lives.size == lives.capacity) {
            lives.capacity = lives.capacity ? lives.capacity * 2 : 4096;
            lives.generations =
                static_cast<uint32_t*>(std::realloc(lives.generations, lives.capacity * sizeof(uint32_t)));
            // Grows along with the generations: an index is in here at most once, so EndLife can
            // push without checking for room.
            freeIndices = static_cast<uint32_t*>(std::realloc(freeIndices, lives.capacity * sizeof(uint32_t)));
            if (!lives.generations || !freeIndices) std::abort();
        }
        id.index = lives.size++;
        // Starts at 1, since 0 stands for none.
        lives.generations[id.index] = 1;
    }
    id.generation = lives.generations[id.index];
}

Object::~Object() { EndLife(); }

int Object::NewestInstanceId() { return created; }

int LivingObjects() { return created - ended; }

void Object::EndLife() {
    // The destructor comes here too; a life ended earlier must not be counted or its index freed
    // twice.
    if (!IsAlive()) return;
    ++ended;
    if (++lives.generations[id.index] == 0) return;  // worn out: never used again
    freeIndices[freeCount++] = id.index;
}

}  // namespace engine
