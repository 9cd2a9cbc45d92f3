// How often this thread asks for memory.
#pragma once

#include "engine/core/Memory.h"

using engine::allocations;
