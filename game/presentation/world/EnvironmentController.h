// An island at the start or the end of a world's track. It stands where the track begins or ends, may bring a fog of
// its own, and clears away small things that would stand in a slide's way. The start island goes when the race is
// under way.
#pragma once

#include "engine/picture/Renderer.h"
#include "game/presentation/quality/BatchingParent.h"
#include "game/race/flow/mechanics/PoolSizeScaler.h"

namespace flumeway {

class TubeSceneController;

struct PropClearance {
    static bool IsClearableProp(engine::Vector3 boundsSize, bool hasCollider, float maxSize);
    static bool IsWithinReach(const engine::Bounds& propBounds, const std::vector<engine::Vector3>& trackSamples,
                              float reach);
};

class EnvironmentController : public engine::Component {
    COMPONENT_TYPE(EnvironmentController, engine::Component)

public:
    bool isStartEnvironment = false;  // else the finish island
    bool useFogRuntime = false;       // its fog holds while it exists
    float fogStart = 0, fogEnd = 0;
    engine::Color fogColor;
    bool fogEnabled = false;

    void SetPosition(engine::Ref<TubeSceneController> tube);  // the track's first or last one; nothing without
    void ApplyFog() const;
    void HidePropsOnTrack();  // and shows those that are in nobody's way any more
    const std::vector<engine::Ref<BatchingParent>>& Batches() const { return _batches; }

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;

private:
    static constexpr float PropClearanceRadius = 6, PropClearanceSampleSpacing = 3, MaxClearedPropSize = 40;
    struct Fog {
        bool enabled = false;
        engine::Color color;
        float start = 0, end = 0;
    };
    struct Prop {
        engine::Ref<engine::Renderer> renderer;
        engine::Bounds local, world;  // as this island and the world see it
    };

    void CacheProps();
    void AlignPoolWithStart(TubeSceneController& finish);
    void ApplyPoolSize(engine::Vector3 anchor);
    void SampleTube(const TubeSceneController& tube);
    void HideEnvironment();
    void OnMainMenuEnvironment();
    void RestoreEnvironment();
    void RestoreForNextRound();
    static engine::Routine HideLater(engine::Ref<EnvironmentController> island);

    Fog prevFog;
    bool coroutineCanceled = false;
    engine::Ref<engine::SceneObject> content;  // the first child: what is seen of it
    std::vector<engine::Ref<BatchingParent>> _batches;
    PoolSizeScaler _poolSizeScaler;
    std::vector<Prop> _props;
    std::vector<engine::Ref<engine::Renderer>> _propsHiddenOnTrack;
    std::vector<engine::Vector3> _trackSamples;
};

}  // namespace flumeway
