// The core of the maker's services: starts their modules, tells when they have started, and tells them when the game
// goes away and comes back.
#pragma once

#include "engine/scene/Component.h"
#include "game/sdk/TolvexBrume.h"

namespace flumeway {

class TolvexBrumeBehaviour : public engine::Component {
    COMPONENT_TYPE(TolvexBrumeBehaviour, engine::Component)

public:
    static void Start();
    static const TolvexBrumeInitCallbackResult* InitResult();  // null until then
    static HandledAction<TolvexBrume::Result>& InitFinishedEvent();

protected:
    void OnCreate() override;
    void OnFrame() override;
    void OnApplicationPause(bool paused) override;
    void OnDestroy() override;

private:
    engine::Task<> Initialize();
    static void StartAds(bool consent);

    std::optional<int> logSink;
};

}  // namespace flumeway
