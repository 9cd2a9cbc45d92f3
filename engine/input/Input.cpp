/*
 * Turns reports about pointers and keys into a state that holds still for a frame. Press(),
 * Move(), PressKey() and their like only queue a Report. Sample() ends what lasted one frame,
 * takes reports in order until one has to wait, and then derives the pointers from the touches.
 * The queries read that result, so a report shows at the next Sample() at the earliest. A press
 * and release that arrive together are spread over two frames, and whatever was queued behind the
 * release waits with it.
 */
#include "engine/input/Input.h"

#include "engine/core/Static.h"

#include <bitset>

namespace engine {
namespace {

constexpr int PointerKinds = 3;
using KeySet = std::bitset<size_t(Key::Count)>;

struct Report {
    enum class Kind : uint8_t { Press, Move, Release, Cancel, PressKey, ReleaseKey, Type, LoseFocus };
    Kind kind;
    PointerKind pointer = PointerKind::Touchscreen;
    Key key = Key::None;
    int64_t contact = 0;
    Vector2 position;
    std::string text;
};

struct Devices {
    // Of() uses the kind as an index, so this order must match the values of PointerKind.
    Pointer pointers[PointerKinds] = {{PointerKind::Pen}, {PointerKind::Mouse}, {PointerKind::Touchscreen}};
    PointerKind current = PointerKind::Mouse;
    std::vector<PointerTouch> touches;
    std::vector<int64_t> contacts;  // of the touches, in the same order
    KeySet held, down, up;
    std::string typed;
    std::vector<Report> reports;

    Pointer& Of(PointerKind kind) { return pointers[size_t(kind)]; }

    void Use(const Report& report) {
        Pointer& pointer = Of(report.pointer);
        pointer.isUsable = true;
        current = report.pointer;
    }

    int Find(PointerKind pointer, int64_t contact) const {
        for (size_t i = 0; i < touches.size(); ++i)
            if (touches[i].pointer == pointer && contacts[i] == contact) return int(i);
        return -1;
    }

    // The lowest number not in use: with fingers 0 and 2 down, the next is 1. A touch that has
    // ended keeps its number until BeginFrame() removes it.
    int FreeFinger() const {
        int finger = 0;
        while (std::ranges::find(touches, finger, &PointerTouch::fingerIndex) != touches.end()) ++finger;
        return finger;
    }

    void Press(const Report& report) {
        Use(report);
        touches.push_back({FreeFinger(), TouchPhase::Began, report.position, {}, report.pointer});
        contacts.push_back(report.contact);
    }

    void Move(const Report& report) {
        const int index = Find(report.pointer, report.contact);
        if (index < 0 && report.pointer == PointerKind::Touchscreen) return;  // its press was cancelled
        Use(report);
        if (index < 0) {  // a mouse that only hovers
            // No touch exists here from which UpdatePointers() could take the position, so it is
            // set directly.
            Of(report.pointer).position = report.position;
            return;
        }
        PointerTouch& touch = touches[size_t(index)];
        // Several moves in one frame add up: from x = 10 to 14 and on to 20 gives 4 + 6 = 10. The
        // delta has to be taken before the position is overwritten.
        touch.delta += report.position - touch.position;
        touch.position = report.position;
        if (touch.phase == TouchPhase::Stationary) touch.phase = TouchPhase::Moved;
    }

    // Never waits, unlike a release. A key pressed in this same frame therefore counts as down and
    // up at once, and is no longer held.
    void LoseFocus() {
        for (PointerTouch& touch : touches) touch.phase = TouchPhase::Cancelled;
        up |= held;
        held.reset();
    }

    // False when the report has to wait, because it would hide another one of this frame.
    bool Take(const Report& report) {
        const int index = Find(report.pointer, report.contact);
        const size_t key = size_t(report.key);
        switch (report.kind) {
            case Report::Kind::Press:
                // The contact's former touch has ended in this frame and must be seen to do so
                // first. If the touch is still active, the repeated press is dropped.
                if (index >= 0 && touches[size_t(index)].IsOver()) return false;
                if (index < 0) Press(report);
                return true;
            case Report::Kind::Move:
                if (index >= 0 && touches[size_t(index)].phase == TouchPhase::Began)
                    return false;  // where it began is seen
                if (index < 0 || !touches[size_t(index)].IsOver()) Move(report);
                return true;
            case Report::Kind::Release:
            case Report::Kind::Cancel:
                // A release without a touch, or a second one, has nothing to end and is used up.
                if (index < 0 || touches[size_t(index)].IsOver()) return true;
                if (touches[size_t(index)].phase == TouchPhase::Began) return false;
                touches[size_t(index)].phase =
                    report.kind == Report::Kind::Release ? TouchPhase::Ended : TouchPhase::Cancelled;
                return true;
            case Report::Kind::PressKey:
                // A repeated press of a held key is dropped, so down is set only when the key
                // really goes down.
                if (held[key]) return true;
                // Pressing again in the frame of the release would set held once more and hide
                // that the key was let go. The next BeginFrame() clears up, and the press is then
                // taken.
                if (up[key]) return false;
                held[key] = down[key] = true;
                return true;
            case Report::Kind::ReleaseKey:
                if (!held[key]) return true;
                if (down[key]) return false;
                held[key] = false;
                up[key] = true;
                return true;
            case Report::Kind::Type: typed += report.text; return true;
            case Report::Kind::LoseFocus: LoseFocus(); return true;
        }
        return true;
    }

    void BeginFrame() {
        // Runs backwards because erasing shifts the later elements. Both vectors lose the same
        // index, which keeps each contact beside its touch.
        for (size_t i = touches.size(); i-- > 0;) {
            if (touches[i].IsOver()) {
                touches.erase(touches.begin() + ptrdiff_t(i));
                contacts.erase(contacts.begin() + ptrdiff_t(i));
            } else {
                touches[i].phase = TouchPhase::Stationary;
                touches[i].delta = {};
            }
        }
        down.reset();
        up.reset();
        typed.clear();
    }

    // Each follows the finger that came first. Where that one goes and another rests, it is lifted and pressed again there:
    // nobody has drawn from one thumb to the other.
    void UpdatePointers() {
        // Touches stand in order of arrival, so the first match is the oldest. In the frame it
        // ends, isPressed is false; in the next it has been removed, and a second finger that
        // still rests becomes the match, pressed at its own position. With no touch left, the last
        // position stays.
        for (Pointer& pointer : pointers) {
            const auto touch = std::ranges::find(touches, pointer.kind, &PointerTouch::pointer);
            pointer.isPressed = touch != touches.end() && !touch->IsOver();
            if (touch != touches.end()) pointer.position = touch->position;
        }
    }
};
Static<Devices> devices;

void Add(Report report) { devices->reports.push_back(std::move(report)); }

}  // namespace

std::span<const Pointer> Input::Pointers() { return devices->pointers; }
std::span<const PointerTouch> Input::Touches() { return devices->touches; }

// The kind used last wins. The starting value, the mouse, may never have reported, so the first
// usable pointer is taken instead, and null is returned until some pointer has been used.
const Pointer* Input::CurrentPointer() {
    if (devices->Of(devices->current).isUsable) return &devices->Of(devices->current);
    for (const Pointer& pointer : devices->pointers)
        if (pointer.isUsable) return &pointer;
    return nullptr;
}

bool Input::IsKeyHeld(Key key) { return devices->held[size_t(key)]; }
bool Input::IsKeyDown(Key key) { return devices->down[size_t(key)]; }
bool Input::IsKeyUp(Key key) { return devices->up[size_t(key)]; }
std::string_view Input::TypedText() { return devices->typed; }

void Input::Sample() {
    // Has to come first: it clears each condition that makes Take() refuse a report. The report at
    // the front is thus always taken, and the queue cannot get stuck.
    devices->BeginFrame();
    std::vector<Report>& reports = devices->reports;
    size_t taken = 0;
    while (taken < reports.size() && devices->Take(reports[taken])) ++taken;
    // Reports not yet taken stay at the front, in order, for the next call.
    reports.erase(reports.begin(), reports.begin() + ptrdiff_t(taken));
    devices->UpdatePointers();
}

void Input::Press(Vector2 position, int64_t contact, PointerKind pointer) {
    Add({.kind = Report::Kind::Press, .pointer = pointer, .contact = contact, .position = position});
}
void Input::Move(Vector2 position, int64_t contact, PointerKind pointer) {
    Add({.kind = Report::Kind::Move, .pointer = pointer, .contact = contact, .position = position});
}
void Input::Release(int64_t contact, PointerKind pointer) {
    Add({.kind = Report::Kind::Release, .pointer = pointer, .contact = contact});
}
void Input::Cancel(int64_t contact, PointerKind pointer) {
    Add({.kind = Report::Kind::Cancel, .pointer = pointer, .contact = contact});
}
void Input::PressKey(Key key) { Add({.kind = Report::Kind::PressKey, .key = key}); }
void Input::ReleaseKey(Key key) { Add({.kind = Report::Kind::ReleaseKey, .key = key}); }
void Input::Type(std::string_view text) { Add({.kind = Report::Kind::Type, .text = std::string(text)}); }
void Input::LoseFocus() { Add({.kind = Report::Kind::LoseFocus}); }

}  // namespace engine
