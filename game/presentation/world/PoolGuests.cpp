#include "game/presentation/world/PoolGuests.h"

#include "engine/core/Time.h"
#include "game/meta/shop/transports/TransportView.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/CharVisualController.h"

namespace flumeway {

using namespace engine;

static Pose LocalPlace(const SceneObject& object) { return {object.LocalPosition(), object.LocalRotation()}; }

PoolGuests::Guest& PoolGuests::Invite(CharController& rider) {
    Guest& guest = guests.emplace_back();
    guest.rider = &rider;
    guest.atHome = guest.held = LocalPlace(*rider.CharVisualContainer);
    guest.since = Time::Now();
    return guest;
}

void PoolGuests::Seat(CharController& rider, Ref<SceneObject> seat, Mood mood) {
    Invite(rider).seat = seat;
    if (const Ref<HumanoidController> figure = rider.charVisualController->humanoidController)
        figure->PodiumShowcase(int(mood));
    const Ref<TransportView> transports = TransportView::Of(rider);
    if (transports && transports->currentBuoy) transports->currentBuoy->Present();
}

bool PoolGuests::Has(const CharController& rider) const {
    return std::ranges::any_of(guests, [&](const Guest& guest) { return guest.rider.Get() == &rider; });
}

void PoolGuests::SendAway(CharController& rider) { Invite(rider); }

void PoolGuests::Hold() {
    constexpr float Bob = 0.45f, Calm = 2.2f, Pace = 8, Swell = 0.04f;  // metres; per second; radians per second
    constexpr Vector3 Away{0, -300, 0};
    for (Guest& guest : guests) {
        if (!guest.rider || !guest.rider->CharVisualContainer) continue;
        SceneObject& picture = *guest.rider->CharVisualContainer;
        if (guest.seat) {
            const auto seconds = float(Time::Now() - guest.since);
            // Never below his rest: foam and water would not cover his ring.
            const float bob = Bob * Exp(-Calm * seconds) * (1 + Cos(Pace * seconds)) / 2;
            const float lift = bob + Swell * (1 + Sin(Pace * 0.3f * seconds));
            picture.SetPlace(guest.seat->Position() + Vector3::Up() * lift, guest.seat->Rotation());
        } else {
            picture.SetPosition(guest.rider->GetCurrentPosition() + Away);
            if (const Ref<SceneObject> splash = guest.rider->charRigidController->PoolWaterEffects)
                splash->SetActive(false);
        }
        guest.held = LocalPlace(picture);
    }
}

// Who has been moved by somebody else meanwhile, races again.
void PoolGuests::Leave() {
    for (const Guest& guest : std::exchange(guests, {})) {
        if (!guest.rider || !guest.rider->CharVisualContainer) continue;
        SceneObject& picture = *guest.rider->CharVisualContainer;
        const Ref<TransportView> transports = TransportView::Of(*guest.rider);
        if (guest.seat && guest.rider->enteredPool() && transports && transports->currentBuoy)
            transports->currentBuoy->DisableModel();
        if (LocalPlace(picture) == guest.held) picture.SetLocalPlace(guest.atHome.position, guest.atHome.rotation);
    }
}

}  // namespace flumeway
