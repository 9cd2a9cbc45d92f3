// Brings pointers to what lies under them. Touches and the mouse behave alike: a pointer enters at the
// press and leaves at the release. Each event goes to the nearest object, from the hit graphic upwards,
// with a component that takes that kind of event; enter and exit go to all of them.
//
//     press    enter, down          move     exit and enter; after a short way drag begin, then drag
//     release  up, click where it began if no drag took over and nothing has covered it, drag end, exit
#pragma once

#include "engine/core/Event.h"
#include "engine/scene/Component.h"

namespace engine {

class Graphic;

struct PointerEvent {
    int pointer = 0;   // the finger; a mouse alone is 0
    Vector2 position;  // pixels, y upwards
    Vector2 delta;     // since the last event
    Vector2 pressPosition;
    double pressTime = 0;      // unscaled seconds
    Ref<SceneObject> hit;      // the graphic's object under the pointer now
    Ref<SceneObject> pressed;  // took the press, and will get the click; cleared by a handler: no click
    Ref<SceneObject> dragged;  // takes the drag
    bool isDragging = false;
    bool mayClick = false;  // until a drag begins
    bool usesDragThreshold = true;
};

class PointerEnterHandler {
public:
    virtual void OnPointerEnter(PointerEvent& event) = 0;
};
class PointerExitHandler {
public:
    virtual void OnPointerExit(PointerEvent& event) = 0;
};
class PointerDownHandler {
public:
    virtual void OnPointerDown(PointerEvent& event) = 0;
};
class PointerUpHandler {
public:
    virtual void OnPointerUp(PointerEvent& event) = 0;
};
class PointerClickHandler {
public:
    virtual void OnPointerClick(PointerEvent& event) = 0;
};
class DragHandler {
public:
    virtual void OnDragPrepare(PointerEvent&) {}  // at the press, before anybody knows whether it becomes a drag
    virtual void OnDragBegin(PointerEvent&) {}
    virtual void OnDrag(PointerEvent& event) = 0;
    virtual void OnDragEnd(PointerEvent&) {}
};
// Above what is pressed: refuses it, and so the click, for as long as it says, such as a page that is still opening.
class PressGuard {
public:
    virtual bool RefusesPresses() const = 0;
};
class SelectHandler {
public:
    virtual void OnSelect() = 0;
    virtual void OnDeselect() = 0;
};

class EventSystem final : public Component {
    COMPONENT_TYPE(EventSystem, Component)

public:
    static constexpr int ExecutionOrder = -1000;  // events run before the other components' frames
    float dragThreshold = 10;                     // pixels of a screen with 160 dots an inch

    static Ref<EventSystem> Current();                      // the first enabled one; without one, nothing is touchable
    Ref<SceneObject> Selected() const { return selected; }  // what typing goes to
    void Select(Ref<SceneObject> object);

    static Ref<Graphic> FrontAt(Vector2 screen);  // of what stops pointers there
    static bool IsOverInterface(Vector2 screen) { return bool(FrontAt(screen)); }
    static bool TakesPresses(const SceneObject& object);  // no guard above it refuses them now

    // What the frame does with each touch; for tests and scripted runs too.
    void Press(int pointer, Vector2 position);
    void Move(int pointer, Vector2 position);
    void Release(int pointer, Vector2 position, bool cancelled = false);

protected:
    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;

private:
    struct Finger {
        PointerEvent event;
        bool isDown = false;
        Ref<SceneObject> clickTaker;            // found at the press; the release must find it again
        Vector2 clickSpot;                      // where on it the press was
        std::vector<Ref<SceneObject>> entered;  // innermost first
    };
    Finger& FingerOf(int pointer);
    void EnterAndExit(Finger& finger, SceneObject* next);
    void Look(Finger& finger);  // at what lies under it now
    std::vector<std::unique_ptr<Finger>> fingers;
    Ref<SceneObject> selected;
};

// Hands pointer events to functions and to methods that data names.
enum class PointerEventKind { Enter, Exit, Down, Up, Click, DragBegin, Drag, DragEnd };
ENUM_NAMES(PointerEventKind, Enter, Exit, Down, Up, Click, DragBegin, Drag, DragEnd)

class EventTrigger final : public Component,
                           public PointerEnterHandler,
                           public PointerExitHandler,
                           public PointerDownHandler,
                           public PointerUpHandler,
                           public PointerClickHandler,
                           public DragHandler {
    COMPONENT_TYPE(EventTrigger, Component)

public:
    struct Entry {
        PointerEventKind eventID = PointerEventKind::Click;
        std::vector<MethodCall> calls;
        Event<PointerEvent&> callback;
        static const FieldTable& Fields();
    };
    std::vector<Entry> entries;

    void OnPointerEnter(PointerEvent& event) override { Raise(PointerEventKind::Enter, event); }
    void OnPointerExit(PointerEvent& event) override { Raise(PointerEventKind::Exit, event); }
    void OnPointerDown(PointerEvent& event) override { Raise(PointerEventKind::Down, event); }
    void OnPointerUp(PointerEvent& event) override { Raise(PointerEventKind::Up, event); }
    void OnPointerClick(PointerEvent& event) override { Raise(PointerEventKind::Click, event); }
    void OnDragBegin(PointerEvent& event) override { Raise(PointerEventKind::DragBegin, event); }
    void OnDrag(PointerEvent& event) override { Raise(PointerEventKind::Drag, event); }
    void OnDragEnd(PointerEvent& event) override { Raise(PointerEventKind::DragEnd, event); }

private:
    void Raise(PointerEventKind kind, PointerEvent& event);
};

}  // namespace engine
