/*
 * Moves a camera inside a box by dragging, by gliding after a release, or by a timed focus.
 * OnFrame chooses between them: a focus, a disabled camera or blocked input drops the drag and its
 * speed; otherwise a press starts a drag, holding continues it, releasing ends it, and without a
 * drag the camera glides. Targets pass through Bounded, so the limits have to be set before the
 * camera is moved.
 */
#include "game/meta/missions/leagues/tower/ScrollCamera.h"

#include "engine/core/Time.h"
#include "engine/input/Screen.h"
#include "engine/interface/EventSystem.h"
#include "game/presentation/camera/CameraFOVAdjustment.h"
#include "game/race/riders/GameInputManager.h"

namespace flumeway {

using namespace engine;

FIELDS(ScrollCamera, cam, verticalScrollEnabled, horizontalScrollEnabled, minCameraPosition, maxCameraPosition,
       sensitivity, decelerationRate)

void ScrollCamera::Enable() {
    cam->SetEnabled(true);
    CancelFocus();
    isDragging = false;
    velocity = {};
}

void ScrollCamera::Disable() {
    cam->SetEnabled(false);
    CancelFocus();
}

// Starts from the present place, so a locked axis and the depth stay as they are. That is why
// callers may pass 0 for z.
Vector3 ScrollCamera::Bounded(Vector3 wanted) const {
    Vector3 place = Position();
    if (horizontalScrollEnabled) place.x = Clamp(wanted.x, minCameraPosition.x, maxCameraPosition.x);
    if (verticalScrollEnabled) place.y = Clamp(wanted.y, minCameraPosition.y, maxCameraPosition.y);
    return place;
}

void ScrollCamera::FocusOnPosition(Vector3 position, float duration) {
    // Two tweens would otherwise both write the position. The new one ignores the time scale, so
    // it also runs while the game is paused that way.
    CancelFocus();
    const auto move = [this](Vector3 place) { cam->Owner().SetPosition(place); };
    if (duration <= 0) move(Bounded(position));
    else
        _focusHandle =
            Tween(Position(), Bounded(position), duration, move).Ease(Ease::InOutCubic).Unscaled().Link(*this).Start();
}

// From a minimum of 10 to a maximum of 110, a t of 0.25 gives a height of 35.
void ScrollCamera::SetNormalizedPositionY(float t) {
    cam->Owner().SetPosition(Bounded({Position().x, Lerp(minCameraPosition.y, maxCameraPosition.y, t), 0}));
}

float ScrollCamera::GetVisibleHalfHeightAt(Vector3 position) const {
    if (cam->orthographic) return cam->orthographicSize;
    const Ref<CameraFOVAdjustment> adjustment = cam->GetComponent<CameraFOVAdjustment>();
    // A positive target from the adjustment goes before the camera's own angle.
    const float fieldOfView = adjustment && adjustment->TargetFOV() > 0 ? adjustment->TargetFOV() : cam->fieldOfView;
    // Depth times the tangent of half the angle: at a depth of 10 and 60 degrees, about 5.77. Abs
    // makes the sign of the depth in view space irrelevant.
    return Abs(cam->ToView().Point(position).z) * Tan(fieldOfView / 2 * DegreesToRadians);
}

Vector2 ScrollCamera::GetNormalizedInputPosition(Vector2 screenPosition) {
    return {screenPosition.x / float(Screen::Width()), screenPosition.y / float(Screen::Height())};
}

void ScrollCamera::OnFrame() {
    if (!cam->IsEnabled() || IsFocusing() || !isInputEnabled) {
        isDragging = false;
        velocity = {};
        return;
    }
    const Ref<GameInputManager> input = GameInputManager::Instance();
    const Vector2 position = GetNormalizedInputPosition(input->PointerPosition);
    // A press that begins on the interface leaves isDragging false, so holding and releasing it do
    // nothing here either.
    if (input->PointerDown && !EventSystem::IsOverInterface(input->PointerPosition)) StartDrag(position);
    else if (isDragging && input->PointerHeld) Drag(position);
    else if (isDragging) EndDrag(position);
    if (!isDragging) Glide();
}

void ScrollCamera::StartDrag(Vector2 position) {
    isDragging = true;
    dragExceededThreshold = false;
    startDragPosition = lastDragPosition = position;
    velocity = {};
    Touched.Raise(true);
}

void ScrollCamera::Drag(Vector2 position) {
    constexpr float tapThreshold = 0.01f;  // a tenth of the screen, squared
    // The exchange stores the new position and yields the old one, so the step is old minus new:
    // the camera moves against the pointer and the scene seems to follow the finger.
    const Vector2 step = (std::exchange(lastDragPosition, position) - position) * sensitivity,
                  way = position - startDragPosition;
    // Once set, this stays set until the next press, so a drag that returns to its start is still
    // no tap. A way of (0.05, 0.05) gives 0.005 and remains a tap; (0.1, 0.05) gives 0.0125 and
    // scrolls.
    dragExceededThreshold |= Dot(way, way) >= tapThreshold;
    if (dragExceededThreshold)
        cam->Owner().SetPosition(Bounded(Position() + cam->Owner().Right() * step.x + cam->Owner().Up() * step.y));
}

void ScrollCamera::EndDrag(Vector2 position) {
    isDragging = false;
    // A tap leaves the speed at the zero set by StartDrag. Otherwise only the movement since the
    // last drag frame counts, so a pointer held still before release gives no glide. Tapped is
    // raised before Touched tells the end.
    if (!dragExceededThreshold) Tapped.Raise();
    else if (Time::Delta() > 0) velocity = (lastDragPosition - position) / Time::Delta();
    Touched.Raise(false);
}

void ScrollCamera::Glide() {
    if (velocity == Vector2()) return;
    cam->Owner().SetPosition(Bounded(Position() + Vector3{velocity.x, velocity.y, 0}));
    // At a rate of 0.135 and a frame of 0.02 seconds, 0.9973 of the speed remains. The lower limit
    // of 0 keeps a very long frame from turning the glide round.
    velocity = velocity * Max(1 - decelerationRate * Time::Delta(), 0.0f);
}

}  // namespace flumeway
