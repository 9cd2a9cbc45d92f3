/*
 * Counts up from 1, so that 0 can mean no token.
 */
#include "engine/core/Event.h"

namespace engine {

uint64_t NextEventToken() {
    static uint64_t last = 0;
    return ++last;
}

}  // namespace engine
