#include "engine/scene/Component.h"

#include "engine/core/Log.h"
#include "engine/scene/Lifecycle.h"

namespace engine {

FIELDS(Component, enabled)

Component::Component() {
    static uint64_t last = 0;
    serial = ++last;
}
Component::~Component() = default;

void Component::SetEnabled(bool value) {
    if (enabled == value) return;
    enabled = value;
    if (dying || !owner->activeInTree) return;
    if (!value) Hooks::Disable(*this);
    else if (!owner->dying) Hooks::Enable(*this);  // no frame may reach what is about to be freed
}

RoutineHandle Component::StartRoutine(Routine routine) {
    if (dying || !owner->activeInTree) {
        Log::Debug("{0} of '{1}' is not active: its routine does not start", GetType().name, owner->Name());
        return {};
    }
    std::erase_if(routines, [](const auto& record) { return !record->promise; });
    return std::move(routine).Start(this);
}

void Component::StopRoutine(RoutineHandle& routine) { routine.Stop(); }

void Component::StopAllRoutines() {
    for (const auto& record : std::exchange(routines, {})) record->Stop();
}

}  // namespace engine
