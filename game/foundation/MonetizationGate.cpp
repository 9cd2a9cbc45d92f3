/*
 * Keeps one lock, in shared state, for whichever flow runs. TryBegin takes it, numbers the flow,
 * disables the selected control and tells the listeners; End undoes this. A flow that may end late
 * reads Flow after TryBegin succeeds and passes that number to End.
 */
#include "game/foundation/MonetizationGate.h"

#include "engine/core/Time.h"
#include "engine/interface/EventSystem.h"
#include "engine/interface/Selectable.h"

namespace flumeway {

using namespace engine;

namespace {

struct Gate {
    bool _isBusy = false;
    int flow = 0;  // the number of the newest
    double _busySinceUnscaledTime = 0;
    Ref<Selectable> _lockedSelectable;
};
Static<Gate> gate;

// One that its owner has switched off already is also the owner's to switch on, at whatever moment.
void LockPressedControl() {
    const Ref<EventSystem> events = EventSystem::Current();
    const Ref<SceneObject> selected = events ? events->Selected() : nullptr;
    const Ref<Selectable> control = selected ? selected->GetComponent<Selectable>() : nullptr;
    gate->_lockedSelectable = control && control->Interactable() ? control : nullptr;
    if (gate->_lockedSelectable) gate->_lockedSelectable->SetInteractable(false);
}

}  // namespace

bool MonetizationGate::IsBusy() { return gate->_isBusy; }

bool MonetizationGate::TryBegin() {
    if (gate->_isBusy) {
        // Measured in unscaled time, which a paused game doesn't stop. A try after 119 seconds is
        // refused; at 120 the old flow is ended first, so its control is switched on again and
        // listeners hear false before true.
        if (Time::UnscaledNow() - gate->_busySinceUnscaledTime < double(MaxFlowDurationSeconds)) return false;
        Log::Warning("[MonetizationGate] Previous flow never completed; releasing the lock.");
        End();
    }
    gate->_isBusy = true;
    ++gate->flow;
    gate->_busySinceUnscaledTime = Time::UnscaledNow();
    LockPressedControl();
    BusyChanged.Raise(true);
    return true;
}

int MonetizationGate::Flow() { return gate->_isBusy ? gate->flow : 0; }
void MonetizationGate::End(int flow) {
    // If flow 3 was taken over by flow 4, a late End(3) doesn't match and changes nothing.
    if (flow == Flow()) End();
}

void MonetizationGate::End() {
    if (!std::exchange(gate->_isBusy, false)) return;
    if (const Ref<Selectable> locked = std::exchange(gate->_lockedSelectable, nullptr)) locked->SetInteractable(true);
    BusyChanged.Raise(false);
}

}  // namespace flumeway
