// Moves the objects below it by clips, chosen by a state machine that designers own. States, transitions
// and events go on without a window; bones are written only where somebody could see them, or asks.
//
//     animator->SetBool("boost", true);
//     animator->CrossFade("idle", 0.2f);
//
// Calls with unknown names, or on an inactive animator, do nothing.
#pragma once

#include "engine/data/DataAsset.h"
#include "engine/picture/NameId.h"
#include "engine/scene/Component.h"

#include <memory>
#include <string>
#include <vector>

namespace engine {

// Keys for the place, turn and size of objects, by name.
class AnimationClip : public Object {
    OBJECT_TYPE(AnimationClip, Object)

public:
    struct Track {
        enum class Kind : uint8_t { Position, Rotation, Scale };
        NameId object;
        Kind kind = Kind::Position;
        std::vector<float> times;
        std::vector<Vector4> values;  // rotations as x, y, z, w
        Vector4 At(float time) const;
    };
    std::vector<Track> tracks;
    float length = 0;  // seconds
};

// All clips of one model file.
class ClipSet : public Object {
    OBJECT_TYPE(ClipSet, Object)

public:
    std::vector<std::unique_ptr<AnimationClip>> clips;
    Ref<AnimationClip> Find(std::string_view name) const;
};

struct AnimationEvent {
    float time = 0;      // seconds in the clip
    std::string method;  // of a component on the animator's object, see METHODS
    static const FieldTable& Fields();
};

enum class AnimatorParameterKind { Float, Int, Bool, Trigger };
ENUM_NAMES(AnimatorParameterKind, Float, Int, Bool, Trigger)

struct AnimatorParameter {
    std::string name;
    AnimatorParameterKind kind = AnimatorParameterKind::Bool;
    float value = 0;  // at the start
    static const FieldTable& Fields();
};

enum class AnimatorTest { If, IfNot, Greater, Less, Equals, NotEqual };
ENUM_NAMES(AnimatorTest, If, IfNot, Greater, Less, Equals, NotEqual)

struct AnimatorCondition {
    std::string parameter;
    AnimatorTest test = AnimatorTest::If;
    float value = 0;
    static const FieldTable& Fields();
};

struct AnimatorState {
    std::string name;
    std::string clip;  // none: holds the rest pose
    float speed = 1;
    std::string speedParameter;  // multiplies the speed
    bool loop = true;
    float seconds = 0;  // the length where the clip is missing; 0: one second
    std::vector<AnimationEvent> events;
    static const FieldTable& Fields();
};

struct AnimatorTransition {
    std::string from;  // "*": from any other state
    std::string to;
    float seconds = 0.15f;
    float exitTime = -1;                        // share of the clip that must be over; below 0: none
    float offset = 0;                           // where in the new clip it begins, as a share
    std::vector<AnimatorCondition> conditions;  // all must hold; without any, exitTime decides
    static const FieldTable& Fields();
};

struct AnimatorLayer {
    std::string name = "Base";
    std::string mask;  // moves only this object and what is below it
    float weight = 1;
    std::vector<AnimatorState> states;            // the first is where it begins
    std::vector<AnimatorTransition> transitions;  // the first that holds is taken
    static const FieldTable& Fields();
};

class AnimatorController : public DataAsset {
    OBJECT_TYPE(AnimatorController, DataAsset)

public:
    std::vector<Ref<ClipSet>> clips;
    std::vector<AnimatorParameter> parameters;
    std::vector<AnimatorLayer> layers;

    Ref<AnimationClip> FindClip(std::string_view name) const;
    int Version() const { return version; }  // animators start anew when the data changed

protected:
    void OnLoaded() override { ++version; }

private:
    int version = 0;
};

struct AnimatorStateInfo {
    NameId name;               // empty: none
    float normalizedTime = 0;  // rises above 1 while it loops
    float length = 0;          // seconds, at the speed of the state
    bool loop = false;
    bool Is(NameId state) const { return name == state; }
};

struct PlayingClip {
    Ref<AnimationClip> clip;
    float weight = 0;
};

class Animator : public Component {
    COMPONENT_TYPE(Animator, Component)

public:
    float speed = 1;
    bool applyRootMotion = false;  // the clip's track of the animator's own object moves it
    bool unscaledTime = false;     // goes on while the game is paused
    bool alwaysAnimate = false;    // writes bones although nobody sees them

    Ref<AnimatorController> Controller() const { return controller; }
    void SetController(Ref<AnimatorController> value);  // starts anew
    bool HasController() const { return bool(controller); }
    Animator();
    ~Animator() override;

    bool HasParameter(NameId name) const;
    bool HasParameter(NameId name, AnimatorParameterKind kind) const;
    void SetFloat(NameId name, float value);
    void SetFloat(NameId name, float value, float dampSeconds, float deltaSeconds);
    void SetInt(NameId name, int value);
    void SetBool(NameId name, bool value);
    void SetTrigger(NameId name);
    void ResetTrigger(NameId name);
    float GetFloat(NameId name) const;
    int GetInt(NameId name) const;
    bool GetBool(NameId name) const;

    bool HasState(NameId state, int layer = 0) const;
    void Play(NameId state, int layer = 0, float normalizedTime = 0);  // at once; shows at the next Advance
    void CrossFade(NameId state, float seconds, int layer = 0, float normalizedTime = 0);
    AnimatorStateInfo CurrentState(int layer = 0) const;
    AnimatorStateInfo NextState(int layer = 0) const;  // while in transition
    bool IsInTransition(int layer = 0) const;
    std::vector<PlayingClip> CurrentClips(int layer = 0) const;
    std::vector<PlayingClip> NextClips(int layer = 0) const;

    void Advance(float seconds);  // and writes the bones: 0 shows the pose of this moment
    void Rebind();                // all as at the start; finds the objects again

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnFieldsRead() override;

private:
    friend class Animation;
    struct Machine;
    Machine* The() const;
    Ref<AnimatorController> controller;
    mutable std::unique_ptr<Machine> machine;
};

// One clip on an animator's objects, outside its state machine, which rests meanwhile. Ends with the
// animator, or when told to.
class ClipPlayer {
public:
    ClipPlayer() = default;
    ClipPlayer(Animator& animator, AnimationClip& clip);
    bool IsValid() const;
    float Time() const;
    void SetTime(float seconds);
    void SetSpeed(float speed);
    void Evaluate(float seconds);  // moves on by so much, and writes the bones
    void End();

private:
    friend class Animation;
    static bool Move(Animator& animator, float seconds);  // false: no player has it
    struct State;
    std::shared_ptr<State> state;
};

}  // namespace engine
