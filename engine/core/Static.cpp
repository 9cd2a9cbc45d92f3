/*
 * Links each static into one list as it is constructed, and resets them all, the newest first.
 */
#include "engine/core/Static.h"

namespace engine {

static constinit StaticValue* first = nullptr;

StaticValue::StaticValue() : next(first) { first = this; }

void StaticValue::ResetAll() {
    for (StaticValue* value = first; value; value = value->next) value->Reset();
}

}  // namespace engine
