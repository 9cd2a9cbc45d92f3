#include "engine/interface/EventSystem.h"

#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/input/Screen.h"
#include "engine/interface/InterfaceTree.h"
#include "engine/scene/Scene.h"

#include <algorithm>

namespace engine {

FIELDS(EventSystem, dragThreshold)
FIELDS(EventTrigger::Entry, eventID, calls)
FIELDS(EventTrigger, entries)

namespace {

template <class Handler>
Handler* HandlerOn(const SceneObject& object) {
    for (Component* const component : object.Components())
        if (component->IsActiveAndEnabled())
            if (Handler* const handler = ComponentAs<Handler>(component)) return handler;
    return nullptr;
}
// The object itself or the nearest one above it that takes the event.
template <class Handler>
SceneObject* TakerOf(SceneObject* object) {
    for (; object; object = object->Parent().Get())
        if (HandlerOn<Handler>(*object)) return object;
    return nullptr;
}
// All components of that object that take it. A handler may end any of them.
template <class Handler, class Call>
void Tell(const Ref<SceneObject>& object, Call call) {
    if (!object) return;
    const std::vector<Ref<Component>> components(object->Components().begin(), object->Components().end());
    for (const Ref<Component>& component : components) {
        if (!component || !component->IsActiveAndEnabled()) continue;
        Handler* const handler = ComponentAs<Handler>(component.Get());
        if (!handler) continue;
        try {
            call(*handler);
        } catch (...) { Log::CurrentException(Format("a pointer event of '{0}'", component->Owner().Name())); }
    }
}

}  // namespace

static Static<Ref<EventSystem>> current;

void EventSystem::OnEnable() {
    if (!*current) current = Ref(this);
}
Ref<EventSystem> EventSystem::Current() {
    if (!*current || !(*current)->IsActiveAndEnabled()) current = Scenes::FindComponent<EventSystem>();
    return *current;
}

void EventSystem::Select(Ref<SceneObject> object) {
    if (selected == object) return;
    const Ref<SceneObject> before = std::exchange(selected, object);
    Tell<SelectHandler>(before, [](SelectHandler& handler) { handler.OnDeselect(); });
    if (selected == object) Tell<SelectHandler>(object, [](SelectHandler& handler) { handler.OnSelect(); });
}

Ref<Graphic> EventSystem::FrontAt(Vector2 screen) {
    std::vector<Ref<Graphic>> hits;
    InterfaceTree::CollectHits(screen, hits, true);
    return hits.empty() ? nullptr : hits[0];
}

bool EventSystem::TakesPresses(const SceneObject& object) {
    for (const SceneObject* above = &object; above; above = above->Parent().Get()) {
        const PressGuard* const guard = HandlerOn<PressGuard>(*above);
        if (guard && guard->RefusesPresses()) return false;
    }
    return true;
}

EventSystem::Finger& EventSystem::FingerOf(int pointer) {
    for (const auto& finger : fingers)
        if (finger->event.pointer == pointer) return *finger;
    fingers.push_back(std::make_unique<Finger>());
    fingers.back()->event.pointer = pointer;
    return *fingers.back();
}

void EventSystem::EnterAndExit(Finger& finger, SceneObject* next) {
    std::vector<Ref<SceneObject>> chain;
    for (SceneObject* object = next; object; object = object->Parent().Get()) chain.push_back(object);
    const std::vector<Ref<SceneObject>> before = std::exchange(finger.entered, chain);
    for (const Ref<SceneObject>& object : before)
        if (std::find(chain.begin(), chain.end(), object) == chain.end())
            Tell<PointerExitHandler>(object, [&](PointerExitHandler& handler) { handler.OnPointerExit(finger.event); });
    for (const Ref<SceneObject>& object : chain)
        if (object && std::find(before.begin(), before.end(), object) == before.end())
            Tell<PointerEnterHandler>(object,
                                      [&](PointerEnterHandler& handler) { handler.OnPointerEnter(finger.event); });
}

void EventSystem::Press(int pointer, Vector2 position) {
    Finger& finger = FingerOf(pointer);
    if (finger.isDown) Release(pointer, finger.event.position, true);
    PointerEvent& event = finger.event;
    event = {};
    event.pointer = pointer;
    event.position = event.pressPosition = position;
    event.pressTime = Time::UnscaledNow();
    event.mayClick = true;
    finger.isDown = true;
    const Ref<Graphic> front = FrontAt(position);
    event.hit = front ? &front->Owner() : nullptr;
    if (selected && !(event.hit && event.hit->IsBelow(*selected))) Select(nullptr);
    EnterAndExit(finger, event.hit.Get());

    finger.clickTaker = nullptr;
    if (event.hit && !TakesPresses(*event.hit)) return;
    SceneObject* const down = TakerOf<PointerDownHandler>(event.hit.Get());
    finger.clickTaker = TakerOf<PointerClickHandler>(event.hit.Get());
    if (const RectTransform* const rect = finger.clickTaker ? RectTransform::Of(*finger.clickTaker) : nullptr)
        rect->ScreenToLocal(position, finger.clickSpot);
    event.pressed = down ? Ref(down) : finger.clickTaker;
    event.dragged = TakerOf<DragHandler>(event.hit.Get());
    if (event.dragged) Tell<DragHandler>(event.dragged, [&](DragHandler& handler) { handler.OnDragPrepare(event); });
    Tell<PointerDownHandler>(down, [&](PointerDownHandler& handler) { handler.OnPointerDown(event); });
}

// As long as the finger has not wandered off, what it has touched may shrink or slide away under it: the tap counts while
// the touched spot can be reached, or only what the button stands on has come to light.
void EventSystem::Look(Finger& finger) {
    PointerEvent& event = finger.event;
    const Ref<SceneObject> taker = finger.clickTaker;
    const auto isOnTaker = [&](const Ref<Graphic>& front) {  // and on no other button that stands on it
        return front && TakerOf<PointerClickHandler>(&front->Owner()) == taker.Get();
    };
    const Ref<Graphic> front = FrontAt(event.position);
    event.hit = front ? &front->Owner() : nullptr;
    const RectTransform* const rect = taker ? RectTransform::Of(*taker) : nullptr;
    if (rect && !isOnTaker(front) && Distance(event.position, event.pressPosition) < Screen::Pixels(dragThreshold) &&
        ((front && taker->IsBelow(front->Owner())) || isOnTaker(FrontAt(rect->LocalToScreen(finger.clickSpot)))))
        event.hit = taker;
    EnterAndExit(finger, event.hit.Get());
}

void EventSystem::Move(int pointer, Vector2 position) {
    Finger& finger = FingerOf(pointer);
    PointerEvent& event = finger.event;
    if (!finger.isDown || position == event.position) return;
    event.delta = position - event.position;
    event.position = position;
    Look(finger);

    if (!event.isDragging && event.dragged &&
        (!event.usesDragThreshold || Distance(position, event.pressPosition) >= Screen::Pixels(dragThreshold))) {
        event.isDragging = true;
        Tell<DragHandler>(event.dragged, [&](DragHandler& handler) { handler.OnDragBegin(event); });
    }
    if (!event.isDragging || !event.dragged) return;
    if (event.pressed && event.pressed != event.dragged) {  // the press was the beginning of a drag by somebody above
        Tell<PointerUpHandler>(event.pressed, [&](PointerUpHandler& handler) { handler.OnPointerUp(event); });
        event.pressed = nullptr;
        event.mayClick = false;
    }
    Tell<DragHandler>(event.dragged, [&](DragHandler& handler) { handler.OnDrag(event); });
}

void EventSystem::Release(int pointer, Vector2 position, bool cancelled) {
    Finger& finger = FingerOf(pointer);
    if (!finger.isDown) return;
    Move(pointer, position);
    if (!cancelled) Look(finger);  // something may have opened over a finger that rests
    finger.isDown = false;
    PointerEvent& event = finger.event;
    const Ref<SceneObject> pressed = event.pressed;
    Tell<PointerUpHandler>(pressed, [&](PointerUpHandler& handler) { handler.OnPointerUp(event); });
    if (event.pressed && event.mayClick && !cancelled &&
        finger.clickTaker == Ref(TakerOf<PointerClickHandler>(event.hit.Get())))
        Tell<PointerClickHandler>(finger.clickTaker,
                                  [&](PointerClickHandler& handler) { handler.OnPointerClick(event); });
    event.pressed = nullptr;
    if (event.isDragging) Tell<DragHandler>(event.dragged, [&](DragHandler& handler) { handler.OnDragEnd(event); });
    event.isDragging = false;
    event.dragged = nullptr;
    EnterAndExit(finger, nullptr);
    event.hit = nullptr;
}

void EventSystem::OnFrame() {
    for (const PointerTouch& touch : Input::Touches()) {
        switch (touch.phase) {
            case TouchPhase::Began: Press(touch.fingerIndex, touch.position); break;
            case TouchPhase::Moved: Move(touch.fingerIndex, touch.position); break;
            case TouchPhase::Stationary: break;
            case TouchPhase::Ended: Release(touch.fingerIndex, touch.position); break;
            case TouchPhase::Cancelled: Release(touch.fingerIndex, touch.position, true); break;
        }
    }
}

void EventSystem::OnDisable() {
    for (size_t i = 0; i < fingers.size(); ++i)
        if (fingers[i]->isDown) Release(fingers[i]->event.pointer, fingers[i]->event.position, true);
    Select(nullptr);
}

void EventTrigger::Raise(PointerEventKind kind, PointerEvent& event) {
    for (size_t i = 0; i < entries.size(); ++i) {
        if (entries[i].eventID != kind) continue;
        for (const MethodCall& call : std::vector(entries[i].calls)) call();
        if (i < entries.size()) entries[i].callback.Raise(event);
    }
}

}  // namespace engine
