#include "game/foundation/MonetizationGate.h"

#include "engine/core/Time.h"
#include "engine/interface/EventSystem.h"
#include "engine/interface/Selectable.h"

namespace flumeway {

using namespace engine;

namespace {

struct Gate {
    bool isBusy = false;
    int flow = 0;  // the number of the newest
    double busySinceUnscaledTime = 0;
    Ref<Selectable> lockedSelectable;
    bool lockedSelectableWasInteractable = false;
};
Static<Gate> gate;

void LockPressedControl() {
    gate->lockedSelectable = nullptr;
    const Ref<EventSystem> events = EventSystem::Current();
    const Ref<SceneObject> selected = events ? events->Selected() : nullptr;
    if (selected) gate->lockedSelectable = selected->GetComponent<Selectable>();
    if (!gate->lockedSelectable) return;
    gate->lockedSelectableWasInteractable = gate->lockedSelectable->Interactable();
    gate->lockedSelectable->SetInteractable(false);
}

}  // namespace

bool MonetizationGate::IsBusy() { return gate->isBusy; }

bool MonetizationGate::TryBegin() {
    if (gate->isBusy) {
        if (Time::UnscaledNow() - gate->busySinceUnscaledTime < double(MaxFlowDurationSeconds)) return false;
        Log::Warning("[MonetizationGate] Previous flow never completed; releasing the lock.");
        End();
    }
    gate->isBusy = true;
    ++gate->flow;
    gate->busySinceUnscaledTime = Time::UnscaledNow();
    LockPressedControl();
    BusyChanged.Raise(true);
    return true;
}

int MonetizationGate::Flow() { return gate->isBusy ? gate->flow : 0; }
void MonetizationGate::End(int flow) {
    if (flow == Flow()) End();
}

void MonetizationGate::End() {
    if (!std::exchange(gate->isBusy, false)) return;
    if (const Ref<Selectable> locked = std::exchange(gate->lockedSelectable, nullptr))
        locked->SetInteractable(gate->lockedSelectableWasInteractable);
    BusyChanged.Raise(false);
}

}  // namespace flumeway
