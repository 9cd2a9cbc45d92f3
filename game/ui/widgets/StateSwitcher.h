// Shows one state of a widget at a time: for each state its data lists what is active, placed, coloured and enabled.
// A switch first applies the old state as left, so places and colours that only the old one lists stay as they are.
//
//     class LampSwitcher : public StateSwitcher<Lamp> { COMPONENT_TYPE(LampSwitcher, StateSwitcher<Lamp>) };
#pragma once

#include "engine/interface/Graphic.h"

namespace flumeway {

struct TransformData {
    engine::Ref<engine::SceneObject> Transform;
    engine::Vector3 Scale{1, 1, 1};
    engine::Vector3 LocalPosition;
    static const engine::FieldTable& Fields();
};

struct ColorData {
    engine::Ref<engine::Graphic> Graphic;
    engine::Color Color;
    static const engine::FieldTable& Fields();
};

template <class StateType, class Entry>
struct StateConfig {
    StateType State{};
    std::vector<Entry> Visualizstion;

    static const engine::FieldTable& Fields() {
        using FieldOwner = StateConfig;
        static const engine::FieldTable table(nullptr, {FLUME_EACH(FLUME_FIELD, State, Visualizstion)});
        return table;
    }
};

template <class StateType>
class StateSwitcher : public engine::Component {
public:
    using Base = engine::Component;
    using ActiveStateConfig = StateConfig<StateType, engine::Ref<engine::SceneObject>>;
    using TransformStateConfig = StateConfig<StateType, TransformData>;
    using ColorStateConfig = StateConfig<StateType, ColorData>;
    using ComponentStateConfig = StateConfig<StateType, engine::Ref<engine::Component>>;

    // Each names a state once at most.
    std::vector<ActiveStateConfig> _states;
    std::vector<TransformStateConfig> _transforms;
    std::vector<ColorStateConfig> _graphics;
    std::vector<ComponentStateConfig> _components;

    // At first nothing is shown and the state counts as the type's first: that one needs ForceSwitch.
    void Switch(StateType state) {
        TryInitialize();
        if (state != _currentState) ForceSwitch(state);
    }
    void ForceSwitch(StateType state) {
        TryInitialize();
        SetVisualisationState(_currentState, false);
        SetVisualisationState(state, true);
        _currentState = state;
    }

    static const engine::FieldTable& Fields() {
        using FieldOwner = StateSwitcher;
        static const engine::FieldTable table(&Base::Fields(),
                                              {FLUME_EACH(FLUME_FIELD, _states, _transforms, _graphics, _components)});
        return table;
    }

protected:
    void OnCreate() override { TryInitialize(); }

    // For switchers that animate.
    virtual void ChangeObjectState(engine::SceneObject& object, bool active) { object.SetActive(active); }
    virtual void ChangeObjectTransform(const TransformData& entry, bool /*active*/) {
        entry.Transform->SetLocalScale(entry.Scale);
        entry.Transform->SetLocalPosition(entry.LocalPosition);
    }
    virtual void ChangeObjectColor(const ColorData& entry, bool /*active*/) { entry.Graphic->SetColor(entry.Color); }

private:
    template <class Entry>
    static std::span<const Entry> EntriesOf(const std::vector<StateConfig<StateType, Entry>>& list, StateType state) {
        for (const auto& config : list)
            if (config.State == state) return config.Visualizstion;
        return {};
    }
    void TryInitialize() {
        if (!std::exchange(_isInitialized, true)) DisableAll();
    }
    void DisableAll() {
        for (const ActiveStateConfig& config : _states) SetVisualisationState(config.State, false);
    }
    void SetVisualisationState(StateType state, bool active) {
        for (const auto& object : EntriesOf(_states, state))
            if (object) ChangeObjectState(*object, active);
        for (const auto& component : EntriesOf(_components, state))
            if (component) component->SetEnabled(active);
        for (const TransformData& entry : EntriesOf(_transforms, state))
            if (entry.Transform) ChangeObjectTransform(entry, active);
        for (const ColorData& entry : EntriesOf(_graphics, state))
            if (entry.Graphic) ChangeObjectColor(entry, active);
    }

    StateType _currentState{};
    bool _isInitialized = false;
};

}  // namespace flumeway
