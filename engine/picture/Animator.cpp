/*
 * Runs animator controllers as state machines and plays single clips, both through a PoseMixer
 * that writes the bones. An Animator builds its Machine when first asked for it, and again when
 * the controller or its version changes. In each frame a ClipPlayer goes first; where there is
 * none, the machine steps its layers, writes the pose if it is wanted, and calls the events last.
 * Setters change parameters, which transitions read in a later step, while Play and CrossFade
 * enter a state at once. An event may destroy the animator or its machine, so neither may be
 * touched after Tell.
 */
#include "engine/picture/Animator.h"

#include "engine/core/Log.h"
#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/picture/Animation.h"
#include "engine/picture/PoseMixer.h"
#include "engine/picture/Renderer.h"
#include "engine/scene/Loop.h"

#include <algorithm>

namespace engine {

FIELDS(AnimationClip, length)
FIELDS(ClipSet)
FIELDS(AnimationEvent, time, method)
FIELDS(AnimatorParameter, name, kind, value)
FIELDS(AnimatorCondition, parameter, test, value)
FIELDS(AnimatorState, name, clip, speed, speedParameter, loop, seconds, events)
FIELDS(AnimatorTransition, from, to, seconds, exitTime, offset, conditions)
FIELDS(AnimatorLayer, name, mask, weight, states, transitions)
FIELDS(AnimatorController, clips, parameters, layers)
FIELDS(Animator, controller, speed, applyRootMotion, unscaledTime, alwaysAnimate)

namespace {
Static<std::vector<Animator*>> active;
}

Ref<AnimationClip> ClipSet::Find(std::string_view name) const {
    for (const auto& clip : clips)
        if (clip->Name() == name) return clip.get();
    return nullptr;
}
Ref<AnimationClip> AnimatorController::FindClip(std::string_view name) const {
    // Where several sets have a clip of this name, the first set wins.
    for (const Ref<ClipSet>& set : clips)
        if (const Ref<AnimationClip> clip = set ? set->Find(name) : nullptr) return clip;
    return nullptr;
}

// The running side of a controller. It keeps names as numbers and finds clips once.
struct Animator::Machine {
    // Every kind is kept as a float: a bool as 0 or 1, a trigger as 1 until a transition uses it
    // up. The velocity belongs to the damped SetFloat and lasts from call to call.
    struct Parameter {
        NameId name;
        AnimatorParameterKind kind;
        float value, velocity = 0;
        bool decides = false;  // a transition has asked for it
    };
    struct Condition {
        int parameter;
        AnimatorTest test;
        float value;
    };
    struct Transition {
        // Points into the controller's own lists, as do the settings of states and layers. The
        // machine must therefore be replaced when these lists change, which The does by comparing
        // versions.
        const AnimatorTransition* settings;
        int to;  // a state
        float exitTime;
        std::vector<Condition> conditions;
    };
    struct State {
        NameId name;
        const AnimatorState* settings;
        Ref<AnimationClip> clip;
        int speedParameter = -1;
        float length = 1;
        std::vector<Transition> transitions;  // that lead out of it
    };
    struct Playing {
        int state = -1;
        float time = 0;  // in the clip; goes on rising
    };
    struct Layer {
        const AnimatorLayer* settings;
        std::vector<State> states;
        float weight = 1;
        Playing current, next;
        int restsIn = -1;  // no way leads out of this state until a parameter changes
        float fade = 0, fadeLength = 0;
        bool fromLast = false;  // fades from the pose that it had, since an earlier fade was not over
    };

    Machine(Animator& animator, const AnimatorController& controller)
        : animator(animator), controller(&controller), version(controller.Version()), pose(animator.Owner()) {
        for (const AnimatorParameter& one : controller.parameters)
            parameters.push_back({one.name, one.kind, one.value});
        for (const AnimatorLayer& settings : controller.layers) {
            Layer& layer = layers.emplace_back(Layer{&settings, {}, settings.weight});
            for (const AnimatorState& one : settings.states) {
                State& state = layer.states.emplace_back(State{one.name, &one, controller.FindClip(one.clip)});
                if (!one.clip.empty() && !state.clip)
                    Log::Warning("the animator '{0}' has no clip '{1}'", controller.Name(), one.clip);
                // Times are divided by the length, so it must stay above 0. A state without a clip
                // lasts for its own seconds, or 1, so that exit times work there too.
                state.length = state.clip ? Max(state.clip->length, 1e-3f) : one.seconds > 0 ? one.seconds : 1;
                if (!one.speedParameter.empty()) state.speedParameter = IndexOf(one.speedParameter);
            }
            // Comes after all states, because transitions look up both their ends by name.
            for (const AnimatorTransition& one : settings.transitions) AddTransition(layer, one);
            // A layer begins in the first state of its list.
            if (!layer.states.empty()) layer.current.state = 0;
        }
        // Gathered once: renderers that are added later don't count for IsSeen until the machine
        // is built anew.
        animator.Owner().CollectComponents(renderers, true);
    }

    // One that leads nowhere, or waits for what doesn't exist, never comes.
    void AddTransition(Layer& layer, const AnimatorTransition& settings) {
        const int from = FindState(layer, settings.from);
        Transition transition{&settings, FindState(layer, settings.to), settings.exitTime, {}};
        if (transition.to < 0 || (settings.conditions.empty() && settings.exitTime < 0)) return;
        for (const AnimatorCondition& condition : settings.conditions) {
            transition.conditions.push_back({IndexOf(condition.parameter), condition.test, condition.value});
            if (transition.conditions.back().parameter < 0) return;
        }
        // A transition from "*" is copied to each state but the one it leads to. An unknown start
        // is -1 and matches none. Each state keeps the order of the data, which decides when
        // several transitions could be taken.
        for (int i = 0; i < int(layer.states.size()); ++i)
            if (settings.from == "*" ? i != transition.to : i == from)
                layer.states[size_t(i)].transitions.push_back(transition);
    }

    int IndexOf(NameId name) const {
        for (size_t i = 0; i < parameters.size(); ++i)
            if (parameters[i].name == name) return int(i);
        return -1;
    }
    Parameter* Find(NameId name) {
        const int index = IndexOf(name);
        return index < 0 ? nullptr : &parameters[size_t(index)];
    }
    static int FindState(const Layer& layer, std::string_view name) {
        for (size_t i = 0; i < layer.states.size(); ++i)
            if (layer.states[i].settings->name == name) return int(i);
        return -1;
    }
    Layer* LayerAt(int index) { return index >= 0 && index < int(layers.size()) ? &layers[size_t(index)] : nullptr; }

    float SpeedOf(const State& state) const {
        return state.settings->speed * (state.speedParameter < 0 ? 1 : parameters[size_t(state.speedParameter)].value);
    }

    void Enter(Layer& layer, int state, float seconds, float share) {
        // The share counts in lengths of the state: 0.5 in a clip of 2 seconds starts at second 1.
        const Playing entered{state, share * layer.states[size_t(state)].length};
        if (seconds <= 0 || layer.current.state < 0) {
            layer.current = entered;
            layer.next = {};
            return;
        }
        if (layer.next.state >= 0) {
            // A fade is still under way. The mixed pose that was last shown becomes the start of
            // the new fade, so that the bones don't jump, and the state that was fading in counts
            // as the current one.
            pose.KeepLast();
            layer.fromLast = true;
            layer.current = layer.next;
        } else {
            layer.fromLast = false;
        }
        layer.next = entered;
        layer.fade = 0;
        layer.fadeLength = seconds;
    }

    void Set(Parameter& parameter, float value) {
        // Resting layers wake only when a value really changes and a transition has looked at it.
        // Other parameters can be set in each frame without a new search.
        if (std::exchange(parameter.value, value) == value || !parameter.decides) return;
        for (Layer& layer : layers) layer.restsIn = -1;
    }

    bool Holds(const Condition& condition) {
        Parameter& parameter = parameters[size_t(condition.parameter)];
        // Tells Set that this parameter matters. Conditions after the first that fails aren't
        // asked and stay unmarked, which is enough: until the failing one changes, they can't make
        // the transition come.
        parameter.decides = true;
        const float value = parameter.value;
        switch (condition.test) {
            case AnimatorTest::If: return value != 0;
            case AnimatorTest::IfNot: return value == 0;
            case AnimatorTest::Greater: return value > condition.value;
            case AnimatorTest::Less: return value < condition.value;
            case AnimatorTest::Equals: return value == condition.value;
            case AnimatorTest::NotEqual: return value != condition.value;
        }
        return false;
    }

    void TakeTransition(Layer& layer, float timeBefore) {
        // Takes it for granted that no way leads out, and returns at once if an earlier step found
        // the same. The loop below takes this back when only an exit time is still to come, as
        // time passes without any parameter changing.
        if (std::exchange(layer.restsIn, layer.current.state) == layer.current.state) return;
        const State& now = layer.states[size_t(layer.current.state)];
        for (const Transition& transition : now.transitions) {
            if (!std::ranges::all_of(transition.conditions, [this](const Condition& one) { return Holds(one); }))
                continue;
            layer.restsIn = -1;
            if (transition.exitTime >= 0) {
                // Counted in lengths from the exit time. In a loop of 2 seconds with exit time
                // 0.75, a step from 1.4 to 1.6 gives -0.05 and 0.05, and the way is open. From 1.6
                // to 1.8 both round down to 0, so it waits until 3.5. Without a loop any moment
                // after the exit time will do.
                const float before = timeBefore / now.length - transition.exitTime,
                            after = layer.current.time / now.length - transition.exitTime;
                if (after < 0 || (now.settings->loop && before >= 0 && Floor(before) == Floor(after))) continue;
            }
            // Triggers are used up only here, when their transition is really taken; one that
            // still waits for its exit time leaves them set.
            for (const Condition& condition : transition.conditions) {
                Parameter& parameter = parameters[size_t(condition.parameter)];
                if (parameter.kind == AnimatorParameterKind::Trigger) Set(parameter, 0);
            }
            Enter(layer, transition.to, transition.settings->seconds, transition.settings->offset);
            return;
        }
    }

    void Move(Layer& layer, Playing& playing, float seconds) {
        const State& state = layer.states[size_t(playing.state)];
        const float before = playing.time;
        playing.time += seconds * SpeedOf(state);
        // No events while the state stands still or runs backwards.
        if (playing.time <= before) return;
        for (const AnimationEvent& event : state.settings->events) {
            // How often the event's moment was passed; once at most in clips that don't loop.
            const float period = state.settings->loop ? state.length : Infinity;
            // For an event at 0.5 in a loop of 2 seconds, the count is 1 at 2.4 and 2 at 2.6, so
            // that step makes it due. A step over several loops still makes it due just once.
            const auto passed = [&](float time) {
                return time < event.time ? 0 : period == Infinity ? 1 : 1 + FloorToInt((time - event.time) / period);
            };
            // An event at 0 counts as passed at time 0 already, so the start of the state needs a
            // case of its own.
            if (passed(playing.time) > passed(before) || (before == 0 && event.time == 0)) due.push_back(&event.method);
        }
    }

    void Step(float seconds) {
        due.clear();
        for (Layer& layer : layers) {
            if (layer.current.state < 0) continue;
            const float before = layer.current.time;
            Move(layer, layer.current, seconds);
            if (layer.next.state >= 0) {
                Move(layer, layer.next, seconds);
                layer.fade += seconds;
                if (layer.fade >= layer.fadeLength) {
                    // The new state keeps the time that it gained during the fade, so its clip
                    // runs on without a jump.
                    layer.current = layer.next;
                    layer.next = {};
                    layer.fromLast = false;
                }
            }
            // Transitions wait until a fade is over; only Play and CrossFade can break into one.
            if (layer.next.state < 0) TakeTransition(layer, before);
        }
    }

    void Tell() {
        if (due.empty()) return;
        // A called method may destroy the animator or replace its machine. Both are checked after
        // each call, before anything of this machine is used again.
        const Ref<Animator> alive = &animator;
        // Goes through a copy, since a method may call Advance, whose step clears the list.
        for (const std::string* const method : std::vector(due)) {
            const std::vector<Component*> components(animator.Owner().Components().begin(),
                                                     animator.Owner().Components().end());
            for (Component* const component : components) {
                const Type::Method call = component->GetType().FindMethod(*method);
                if (!call) continue;
                // A method that throws is logged, and the remaining events still get their turn.
                try {
                    call(component);
                } catch (...) {
                    Log::CurrentException("the animation event " + *method + " of '" + animator.Owner().Name() + "'");
                }
                if (!alive || animator.machine.get() != this) return;
            }
        }
    }

    void AddTo(const Layer& layer, const Playing& playing, float weight) {
        if (playing.state < 0) return;
        const State& state = layer.states[size_t(playing.state)];
        if (!state.clip) return;
        const bool loops = state.settings->loop;
        // The time goes on rising and is brought into the clip only here: second 5 of a clip of 2
        // seconds is 1 in a loop, and otherwise stays at the end, 2.
        pose.Add(*state.clip, loops ? Repeat(playing.time, state.length) : Clamp(playing.time, 0.0f, state.length),
                 weight);
    }

    void Write() {
        pose.Begin();
        for (const Layer& layer : layers) {
            if (layer.weight <= 0) continue;
            // The first layer has none below it to mix with, so it counts in full at any weight
            // above 0.
            pose.BeginLayer(layer.settings->mask, &layer == &layers[0] ? 1 : layer.weight);
            // The pose eases in and out: after a quarter of the fade the new state has about 0.16.
            // CurrentClips and NextClips report the even share instead, 0.25 at that moment.
            const float share = layer.next.state < 0 ? 0 : SmoothStep(0, 1, layer.fade / layer.fadeLength);
            if (layer.fromLast && share < 1) pose.AddLast(1 - share);
            else AddTo(layer, layer.current, 1 - share);
            AddTo(layer, layer.next, share);
            pose.EndLayer();
        }
        pose.Write(animator.applyRootMotion);
    }

    bool IsSeen() const {
        // False where there are no renderers at all. Such an animator stops writing after its
        // first frames unless it is set to animate always.
        return std::any_of(renderers.begin(), renderers.end(),
                           [](const Ref<Renderer>& renderer) { return renderer && renderer->IsVisible(); });
    }

    Animator& animator;
    Ref<const AnimatorController> controller;
    int version;
    std::vector<Parameter> parameters;
    std::vector<Layer> layers;
    std::vector<const std::string*> due;
    std::vector<Ref<Renderer>> renderers;
    PoseMixer pose;
    int written = 0;
};

// Both are defined here, where Machine is complete, because the pointer that owns it must be able
// to delete it.
Animator::Animator() = default;
Animator::~Animator() = default;

void Animator::OnEnable() { active->push_back(this); }
void Animator::OnDisable() { std::erase(*active, this); }

// None while it is inactive, so that calls do nothing then.
Animator::Machine* Animator::The() const {
    if (!IsActiveAndEnabled() || !controller) return nullptr;
    // A new machine starts over, with parameters from the controller and each layer in its first
    // state. Going inactive alone doesn't discard it, so the old state is there again afterwards.
    if (!machine || machine->controller != controller || machine->version != controller->Version())
        machine = std::make_unique<Machine>(const_cast<Animator&>(*this), *controller);
    return machine.get();
}

void Animator::SetController(Ref<AnimatorController> value) {
    if (controller == value) return;
    controller = value;
    machine.reset();
}
void Animator::Rebind() { machine.reset(); }
void Animator::OnFieldsRead() { machine.reset(); }

bool Animator::HasParameter(NameId name) const {
    Machine* const m = The();
    return m && m->Find(name);
}
bool Animator::HasParameter(NameId name, AnimatorParameterKind kind) const {
    Machine* const m = The();
    return m && m->Find(name) && m->Find(name)->kind == kind;
}
// An animator that only rests keeps its values up to date, so that it wakes into the right state.
void Animator::SetFloat(NameId name, float value) {
    // A switched-off animator on an active object offers the machine that it already has. None is
    // built for it, so a value set before there is one is dropped.
    Machine* const m = !IsEnabled() && Owner().IsActiveInTree() ? machine.get() : The();
    if (Machine::Parameter* const parameter = m ? m->Find(name) : nullptr) m->Set(*parameter, value);
}
void Animator::SetFloat(NameId name, float value, float dampSeconds, float deltaSeconds) {
    Machine* const m = The();
    Machine::Parameter* const parameter = m ? m->Find(name) : nullptr;
    // The velocity is carried over in the parameter, so this is meant to be called again and
    // again, with the time since the last call.
    if (parameter)
        m->Set(*parameter,
               SmoothDamp(parameter->value, value, parameter->velocity, dampSeconds, Infinity, deltaSeconds));
}
// Whole numbers travel as floats and are exact up to 16777216.
void Animator::SetInt(NameId name, int value) { SetFloat(name, float(value)); }
void Animator::SetBool(NameId name, bool value) { SetFloat(name, value ? 1.0f : 0.0f); }
void Animator::SetTrigger(NameId name) { SetFloat(name, 1); }
void Animator::ResetTrigger(NameId name) { SetFloat(name, 0); }
float Animator::GetFloat(NameId name) const {
    Machine* const m = The();
    const Machine::Parameter* const parameter = m ? m->Find(name) : nullptr;
    return parameter ? parameter->value : 0;
}
int Animator::GetInt(NameId name) const { return RoundToInt(GetFloat(name)); }
bool Animator::GetBool(NameId name) const { return GetFloat(name) != 0; }

bool Animator::HasState(NameId state, int layer) const {
    Machine* const m = The();
    return m && m->LayerAt(layer) && Machine::FindState(*m->LayerAt(layer), state.Text()) >= 0;
}
void Animator::Play(NameId state, int layer, float normalizedTime) { CrossFade(state, 0, layer, normalizedTime); }
void Animator::CrossFade(NameId state, float seconds, int layer, float normalizedTime) {
    if (!HasState(state, layer)) return;
    // HasState went through The, so the machine exists and is up to date from here on.
    Machine::Layer& on = *machine->LayerAt(layer);
    machine->Enter(on, Machine::FindState(on, state.Text()), seconds, normalizedTime);
}

namespace {

template <class Machine>
AnimatorStateInfo InfoOf(const Machine* machine, const typename Machine::Layer& layer,
                         const typename Machine::Playing& playing) {
    if (playing.state < 0) return {};
    const auto& state = layer.states[size_t(playing.state)];
    // The length is given as it lasts at the present speed: 2 seconds at speed 0.5 take 4, and at
    // speed 0 the state never ends. The time is in lengths and passes 1 when the state loops.
    const float speed = Abs(machine->SpeedOf(state));
    return {state.name, playing.time / state.length, speed > 0 ? state.length / speed : Infinity, state.settings->loop};
}

}  // namespace

AnimatorStateInfo Animator::CurrentState(int layer) const {
    Machine* const m = The();
    return m && m->LayerAt(layer) ? InfoOf(m, *m->LayerAt(layer), m->LayerAt(layer)->current) : AnimatorStateInfo();
}
AnimatorStateInfo Animator::NextState(int layer) const {
    Machine* const m = The();
    return m && m->LayerAt(layer) ? InfoOf(m, *m->LayerAt(layer), m->LayerAt(layer)->next) : AnimatorStateInfo();
}
// Without a fade NextState is empty, and so is its name.
bool Animator::IsInTransition(int layer) const { return !(NextState(layer).name == NameId()); }

std::vector<PlayingClip> Animator::CurrentClips(int layer) const {
    Machine* const m = The();
    const Machine::Layer* const on = m ? m->LayerAt(layer) : nullptr;
    if (!on || on->current.state < 0 || !on->states[size_t(on->current.state)].clip) return {};
    // The fade length is above 0 whenever there is a next state, because Enter switches at once
    // for anything shorter.
    return {{on->states[size_t(on->current.state)].clip, on->next.state < 0 ? 1 : 1 - on->fade / on->fadeLength}};
}
std::vector<PlayingClip> Animator::NextClips(int layer) const {
    Machine* const m = The();
    const Machine::Layer* const on = m ? m->LayerAt(layer) : nullptr;
    if (!on || on->next.state < 0 || !on->states[size_t(on->next.state)].clip) return {};
    return {{on->states[size_t(on->next.state)].clip, on->fade / on->fadeLength}};
}

// Moves the animator by hand, outside its frame. The pose is written whether or not it is in view,
// and events are called as usual.
void Animator::Advance(float seconds) {
    Machine* const m = The();
    if (!m) return;
    m->Step(seconds * speed);
    m->Write();
    m->Tell();
}

// Everybody's bones are written in their first frames: nothing has been in view then.
void Animation::MoveAnimators() {
    static auto* const all = new std::vector<Ref<Animator>>;
    // Events may enable, disable or destroy animators during the loop, so it goes through
    // references of its own. One that was disabled meanwhile gets no machine from The and is
    // passed over.
    all->assign(active->begin(), active->end());
    for (const Ref<Animator>& animator : *all) {
        Animator::Machine* const m = animator ? animator->The() : nullptr;
        if (!m) continue;
        const float seconds = animator->unscaledTime ? Time::UnscaledDelta() : Time::Delta();
        // A ClipPlayer has the animator to itself: the machine's time, transitions and events
        // stand still until it ends.
        if (ClipPlayer::Move(*animator, seconds)) continue;
        m->Step(seconds * animator->speed);
        // Out of view only the bones are left out; states and events go on, so the right pose is
        // there when it comes back into view. Without a window nothing is in view, and only the
        // first two writes or alwaysAnimate count.
        if (animator->alwaysAnimate || m->written < 2 || (!Loop::IsHeadless() && m->IsSeen())) {
            m->Write();
            m->written = Min(m->written + 1, 2);
        }
        m->Tell();
    }
}

// Owned by the ClipPlayer through a shared pointer. The list below holds it weakly, so a player
// that nobody keeps any longer stops by itself.
struct ClipPlayer::State {
    Ref<Animator> animator;
    Ref<AnimationClip> clip;
    PoseMixer pose;
    float time = 0, speed = 1;
    bool ended = false;
    // Needs both the animator and the clip, so callers check IsValid first. Beyond either end of
    // the clip its first or last pose stays.
    void Write() {
        pose.Begin();
        pose.BeginLayer({}, 1);
        pose.Add(*clip, Clamp(time, 0.0f, clip->length), 1);
        pose.EndLayer();
        pose.Write(animator->applyRootMotion);
    }
    bool IsValid() const { return !ended && animator && clip; }
};

namespace {
// The type is left out here, and Move casts it back. That holds as long as only the constructor of
// ClipPlayer adds to the list.
Static<std::vector<std::weak_ptr<void>>> players;
}

ClipPlayer::ClipPlayer(Animator& animator, AnimationClip& clip)
    : state(std::make_shared<State>(State{&animator, &clip, PoseMixer(animator.Owner())})) {
    // Players that are gone are swept out when a new one is made; until then Move passes over
    // them.
    std::erase_if(*players, [](const std::weak_ptr<void>& player) { return player.expired(); });
    players->push_back(state);
}
bool ClipPlayer::IsValid() const { return state && state->IsValid(); }
float ClipPlayer::Time() const { return state ? state->time : 0; }
void ClipPlayer::SetTime(float seconds) {
    if (state) state->time = seconds;
}
void ClipPlayer::SetSpeed(float speed) {
    if (state) state->speed = speed;
}
// Shows the pose at once. After SetTime, which only stores the time, a call with 0 seconds brings
// that moment onto the bones.
void ClipPlayer::Evaluate(float seconds) {
    if (!IsValid()) return;
    state->time += seconds * state->speed;
    state->Write();
}
void ClipPlayer::End() {
    // The bones keep their last pose until an older player of the same animator, or its machine,
    // writes again.
    if (state) state->ended = true;
}

bool ClipPlayer::Move(Animator& animator, float seconds) {
    // From the newest to the oldest: the player made last wins, and older ones for the same
    // animator stand still until it ends.
    for (size_t i = players->size(); i-- > 0;) {
        const auto player = std::static_pointer_cast<State>((*players)[i].lock());
        if (!player || !player->IsValid() || player->animator.Get() != &animator) continue;
        player->time += seconds * player->speed;
        player->Write();
        return true;
    }
    return false;
}

}  // namespace engine
