// Base of panels outside the screens and popups: one of each type, that fades in and out while touches pass it by, also
// while the game is paused.
// See MarketingView for one.
#pragma once

#include "engine/core/Time.h"
#include "engine/interface/Canvas.h"
#include "game/foundation/SingletonMB.h"

#include <functional>

namespace flumeway {

enum class GamePhase;

template <class T>
class View : public SingletonMB<T> {
public:
    using Action = std::function<void()>;
    float m_FadeInDuration = 0.3f, m_FadeOutDuration = 0.3f;  // seconds

    virtual void OnGamePhaseChanged(GamePhase) {}
    // The callback comes when the fade has ended; never when the view is shown, or hidden, already.
    virtual void Show(Action callback = nullptr) {
        if (m_Visible) return;
        this->Owner().SetActive(true);
        Transition(true, std::move(callback));
    }
    virtual void Hide(Action callback = nullptr) {
        if (m_Visible) Transition(false, std::move(callback));
    }

protected:
    void OnCreate() override {
        SingletonMB<T>::OnCreate();
        m_Visible = false;
        m_Group = this->template GetComponent<engine::CanvasGroup>();
        m_Group->alpha = 0;
        SetTouchable(false);
    }
    void OnEnable() override {
        m_InTransition = false;
        if (!m_Group) return;
        m_Group->alpha = m_Visible ? 1 : 0;
        SetTouchable(m_Visible);
    }
    void OnFrame() override {
        if (!m_InTransition) return;
        const float passed = float(engine::Time::UnscaledNow() - m_StartTime);
        const float part = m_Duration > 0 ? passed / m_Duration : 1;
        m_Group->alpha = engine::Clamp01(m_Visible ? part : 1 - part);
        if (part >= 1) EndTransition();
    }

private:
    void Transition(bool in, Action callback) {
        m_InTransition = true;
        m_Visible = in;
        m_StartTime = engine::Time::UnscaledNow();
        m_Duration = in ? m_FadeInDuration : m_FadeOutDuration;
        SetTouchable(false);
        m_Callback = std::move(callback);
    }
    void EndTransition() {
        m_InTransition = false;
        SetTouchable(m_Visible);
        const bool isHidden = !m_Visible;
        if (const Action callback = std::exchange(m_Callback, nullptr)) callback();
        if (isHidden && !m_InTransition) this->Owner().SetActive(false);
    }
    void SetTouchable(bool on) { m_Group->interactable = m_Group->blocksRaycasts = on; }

    engine::Ref<engine::CanvasGroup> m_Group;
    bool m_Visible = false;  // or about to be
    bool m_InTransition = false;
    double m_StartTime = 0;
    float m_Duration = 0;
    Action m_Callback;
};

}  // namespace flumeway
