// An event that outlives scenes: its handlers are forgotten when all statics are reset.
#pragma once

#include "engine/core/Event.h"
#include "engine/core/Static.h"

namespace engine {

template <class... Args>
class StaticEvent final : public Event<Args...>, StaticValue {
    void Reset() override { this->Clear(); }
};

}  // namespace engine
