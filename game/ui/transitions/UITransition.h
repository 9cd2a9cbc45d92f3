// Animates a view while it opens or closes, and tells when that is over. A transition is a data asset shared by views:
// it holds settings and keeps nothing between calls.
#pragma once

#include "engine/async/Tween.h"
#include "engine/data/DataAsset.h"
#include "game/ui/views/UIView.h"

namespace flumeway {

class UITransition : public engine::DataAsset {
    OBJECT_TYPE(UITransition, engine::DataAsset)

public:
    float Duration = 0.3f;  // seconds of its main motion

    // `view` and `transitionParams` may be none. `onComplete` runs when the motion ends, never when it is cancelled.
    // Without an override the change is done at once.
    virtual engine::TweenHandle InTransition(engine::Ref<UIView> view, TransitionParams transitionParams,
                                             std::function<void()> onComplete);
    virtual engine::TweenHandle OutTransition(engine::Ref<UIView> view, TransitionParams transitionParams,
                                              std::function<void()> onComplete);

protected:
    UITransition() = default;
    // The parameters as those that this transition needs. Null, after a warning and the completion, for others.
    template <class T>
    const T* ParamsAs(const TransitionParams& transitionParams, const std::function<void()>& onComplete) const {
        const T* const params = dynamic_cast<const T*>(transitionParams.get());
        if (!params) RefuseParams(onComplete);
        return params;
    }
    static engine::TweenHandle Skip(const std::function<void()>& onComplete);  // over at once

private:
    void RefuseParams(const std::function<void()>& onComplete) const;
};

void ShowFully(const engine::Ref<UIView>& view);  // takes back what a fade has left

}  // namespace flumeway
