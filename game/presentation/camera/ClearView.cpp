/*
 * Shifts and turns the drawn figures of rivals, not their bodies, to clear the view of the watched
 * rider. Each frame Keep measures the camera into a View and hands every rival off the tubes to
 * GiveWay. There Invite may give him a seat, WayAside or WayOut tells how far he should be
 * shifted, and the shift is eased and written to his SmoothMotion. Seats, shifts and clocks live
 * in rivals from frame to frame until End undoes them and empties the list.
 */
#include "game/presentation/camera/ClearView.h"

#include "engine/core/Time.h"
#include "engine/picture/Camera.h"
#include "engine/scene/SmoothMotion.h"
#include "game/presentation/camera/WatchedRider.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/CharVisualController.h"
#include "game/race/riders/HumanoidController.h"
#include "game/race/rivals/BotCharController.h"
#include "game/race/rivals/BotController.h"
#include "game/race/rivals/BotManager.h"

namespace flumeway {

using namespace engine;

// The order counts, since Invite picks a pose by a seat's index. The third seat, for example, lies
// 42% of the way from the middle to the left edge, 2.6 metres up and 5.5 metres beyond the rider.
const std::array<ClearView::Seat, 4> ClearView::Company{
    {{0.68f, 0, 1.5f}, {-0.72f, 0, 2.5f}, {-0.42f, 2.6f, 5.5f}, {0.45f, 3, 7}}};

void ClearView::FindRivals() {
    for (const Ref<BotController>& bot : BotManager::Instance()->Bots) {
        CharController& racer = *bot->characterController;
        rivals.push_back({&racer, racer.CharVisualContainer->GetComponent<SmoothMotion>()});
    }
}

void ClearView::Keep(const Camera& camera, const WatchedRider& rider, bool isInAir) {
    if (!SmoothMotion::IsShown()) return;
    // An empty list is filled here, so the first frame after End gathers the rivals anew, without
    // seats.
    if (rivals.empty()) FindRivals();
    const SceneObject& eye = camera.Owner();
    // Half the picture's width grows with distance: 90 degrees and an aspect of 0.5 give Tan(45) *
    // 0.5 = 0.5, which is 5 metres at a distance of 10.
    const View view{eye, Tan(camera.fieldOfView * 0.5f * DegreesToRadians) * camera.Aspect(),
                    eye.ToLocal(rider.Body().Position()).z, rider.Body().Position().y, isInAir};
    for (Rival& rival : rivals)
        if (rival.racer && rival.figure && !rival.racer->IsOnTube()) GiveWay(rival, view);
}

// Who flies near him takes a free seat, on his own side where there is one.
void ClearView::Invite(Rival& rival, Vector3 seen, const View& view) {
    constexpr float Near = 18;  // metres
    // A seat once given is kept until End. Nearness is measured to the point straight ahead of the
    // camera at the rider's depth, not to the rider himself.
    if (rival.seat || rival.racer->enteredPool() || seen.z < 0 || Distance(seen, {0, 0, view.depth}) > Near) return;
    const auto isTaken = [this](const Seat& seat) {
        return std::ranges::any_of(rivals, [&](const Rival& other) { return other.seat == &seat; });
    };
    // The first free seat is only a fallback, and each later free one on his own side replaces it.
    // With all four free, a rival at x = 2 gets the first and then the fourth, and keeps the
    // fourth.
    for (const Seat& seat : Company)
        if (!isTaken(seat) && (!rival.seat || seat.aside * seen.x > 0)) rival.seat = &seat;
    if (!rival.seat) return;
    // Starts the soft beginning of the shift and the turn to the camera over again.
    rival.seconds = 0;
    using Pose = HumanoidController::DivePose;
    // One pose for each seat, in Company's order: a seat added there needs a pose here.
    constexpr std::array Poses{Pose::Star, Pose::Curled, Pose::Running, Pose::Star};
    if (const Ref<HumanoidController> figure = rival.racer->charVisualController->humanoidController)
        figure->SetDivePose(Poses[size_t(rival.seat - Company.data())]);
}

// Beside him or far behind him. His company falls as he does: who sank earlier would do so in the podium.
Vector3 ClearView::WayAside(const Rival& rival, Vector3 seen, const View& view) {
    constexpr float Far = 20, Free = 0.3f;  // metres; part of half the picture's width round him
    if (const Seat* const seat = rival.seat) {
        const float away = view.depth + seat->behind;
        // He is raised to the rider's height but not lowered to it: 3 metres below him, with a
        // seat 2.6 above, makes 5.6.
        const float up = Max(view.height - rival.racer->GetCurrentPosition().y, 0.0f) + seat->above;
        const Vector3 forward = view.eye.Forward();
        const float level = Vector3(forward.x, 0, forward.z).Length();
        // The shift runs along the world's up and the level forward, so what the rise alone adds
        // to the depth is taken off first. With forward.y = -0.6, level = 0.8, up = 2 and 1 metre
        // of depth wanted, it is (1 + 1.2) / 0.8 = 2.75.
        return {seat->aside * view.width * away - seen.x, up, (away - seen.z - up * forward.y) / level};
    }
    const float away = Max(seen.z, view.depth + Far);
    // Scaling by away / seen.z keeps his place in the picture while he shrinks. With width 0.5,
    // depth 8 and a rival at x = 1, z = 7, away is 28 and aside is the larger of 4 and 4.2.
    // GiveWay sends nobody without a seat here unless seen.z is above 2.
    const float aside = Max(Abs(seen.x) * away / seen.z, Free * view.width * away);
    return {Sign(seen.x) * aside - seen.x, 0, away - seen.z};
}

// Out of the picture, if he would be before him.
Vector3 ClearView::WayOut(const Rival& rival, Vector3 seen, const View& view) {
    constexpr float Size = 1.6f, Behind = 4;      // metres: round a rival, the camera
    constexpr float Touching = 1, Beyond = 2.5f;  // and the rider
    const float outside = Max(seen.z, 0.0f) * view.width + Size;
    // Positions are those of the body, which stays in the way. Once shifted, a rival therefore
    // counts as near wherever his body is across the picture, or he would swing back and forth at
    // the edge.
    const bool isNear = seen.z > -Behind && (rival.moved.x != 0 || Abs(seen.x) < outside);
    // Full up to a metre beyond the rider, then fading over 2.5: at depth 5 it is whole until z =
    // 6 and gone from 8.5.
    const float before = isNear ? 1 - SmoothStep(0, 1, (seen.z - view.depth - Touching) / Beyond) : 0;
    // The side is held while he is shifted, so a body that crosses the middle does not throw its
    // figure across the picture.
    const float side = Sign(rival.moved.x != 0 ? rival.moved.x : seen.x);
    return {side * Max(outside - side * seen.x, 0.0f) * before, 0, 0};
}

// The others dive head first.
Quaternion ClearView::TurnToCamera(const Rival& rival, const View& view) {
    constexpr float Turning = 0.6f;  // seconds
    if (!rival.seat || !view.isInAir) return {};
    const Vector3 way = view.eye.Position() - rival.racer->GetCurrentPosition();
    const Quaternion facing = Quaternion::LookRotation(Vector3(way.x, 0, way.z));
    // The lean is relative to the body, so the body's own rotation is taken out. It grows from
    // none to a full turn in the 0.6 seconds after he got his seat.
    return Slerp({}, rival.racer->charRigidContainer->Rotation().Inverse() * facing,
                 SmoothStep(0, 1, rival.seconds / Turning));
}

void ClearView::GiveWay(Rival& rival, const View& view) {
    constexpr float Slow = 0.15f, Quick = 0.02f, Start = 0.4f;  // seconds: at first softly, then at once
    constexpr float Before = 2, Least = 0.01f;                  // metres: nearer ones could not be seen whole
    // True only in the one frame in which the view changes from air to water. The shift from the
    // air is then dropped, and the new one applies at once.
    const bool isCut = std::exchange(rival.isInAir, view.isInAir) && !view.isInAir;  // to the view below the surface
    if (isCut) rival.moved = {};
    rival.seconds += Time::Delta();
    const Vector3 seen = view.eye.ToLocal(rival.racer->GetCurrentPosition());
    if (view.isInAir) Invite(rival, seen, view);
    const Vector3 way =
        view.isInAir && (rival.seat || seen.z > Before) ? WayAside(rival, seen, view) : WayOut(rival, seen, view);
    // The share of the old shift that remains. In a frame of 0.02 seconds it is Exp(-0.13) = 0.88
    // at the start, and Exp(-1) = 0.37 once Start has passed.
    const float left = isCut ? 0 : Exp(-Time::Delta() / Lerp(Slow, Quick, rival.seconds / Start));
    rival.moved = Lerp(way, rival.moved, left);
    // Easing alone would never quite reach zero, and WayOut takes any sideways rest for a rival
    // who is still giving way.
    if (rival.moved.Length() < Least) rival.moved = {};
    const Vector3 forward = view.eye.Forward(), level = Vector3(forward.x, 0, forward.z).Normalized();
    // The three parts of the shift have axes of their own: the camera's right, the world's up and
    // the level forward. Their sum is turned into the body's space for the figure.
    rival.figure->aside = rival.racer->charRigidContainer->DirectionToLocal(
        view.eye.Right() * rival.moved.x + Vector3::Up() * rival.moved.y + level * rival.moved.z);
    rival.figure->lean = TurnToCamera(rival, view);
    // Up to a metre his effects still fit the figure. Beyond that the water effects are switched
    // off in every frame, the trails only once, and End allows the trails again.
    if (rival.moved.Length() <= 1) return;
    CharRigidController& body = *rival.racer->charRigidController;
    if (body.PoolWaterEffects) body.PoolWaterEffects->SetActive(false);
    if (!std::exchange(rival.hasLostTrails, true)) body.SetNewVfxCharacterTrailSuppressed(true);
}

void ClearView::End() {
    for (const Rival& rival : rivals) {
        if (rival.figure) rival.figure->aside = {}, rival.figure->lean = {};
        if (rival.hasLostTrails && rival.racer)
            rival.racer->charRigidController->SetNewVfxCharacterTrailSuppressed(false);
        // Only those who had a seat were given a pose by Invite, so only they are stretched again.
        if (rival.seat && rival.racer && rival.racer->charVisualController->humanoidController)
            rival.racer->charVisualController->humanoidController->SetDivePose(HumanoidController::DivePose::Stretched);
    }
    rivals.clear();
}

}  // namespace flumeway
