// Joins what stands still round a race into few draws: the slides when the countdown starts, islands when they arrive.
#pragma once

#include "game/foundation/SingletonMB.h"

namespace flumeway {

class BatchingParent;
class RuntimeStaticBatcher;

class Environment3DOptimizer : public SingletonMB<Environment3DOptimizer> {
    COMPONENT_TYPE(Environment3DOptimizer, SingletonMB<Environment3DOptimizer>)

public:
    engine::Ref<RuntimeStaticBatcher> _batcher;

    bool IsEnabled() const { return _cheat.value_or(IsRemoteConfigEnabled()); }
    static bool IsRemoteConfigEnabled();
    void ForceEnable(bool on) { _cheat = on; }  // for the debug menu

    void BatchSlides() const;  // not those of generated levels
    void BatchEnv(bool isStart) const;
    void BatchAll() const;

protected:
    void OnCreate() override;

private:
    void CountDownStarted();
    void EnvironmentAdded(bool isStart);
    void Batch(const engine::Ref<BatchingParent>& group) const;
    std::optional<bool> _cheat;
};

}  // namespace flumeway
