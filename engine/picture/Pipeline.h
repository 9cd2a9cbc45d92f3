// How the cameras' pictures come about. Without a pipeline in force the engine draws in its built-in way: smooth
// edges by the quality level, projectors by itself. A pipeline brings settings and passes of its own in their place.
#pragma once

#include "engine/data/DataAsset.h"

#include <vector>

namespace engine {

class Camera;

// Something that a pipeline draws for each camera beside the scene.
class RendererFeature : public DataAsset {
    OBJECT_TYPE(RendererFeature, DataAsset)

public:
    virtual void DrawBeforeBlended(Camera&) {}  // when all that is solid stands; see Graphics::DrawRenderer
};

class PipelineRenderer : public DataAsset {
    OBJECT_TYPE(PipelineRenderer, DataAsset)

public:
    std::vector<Ref<RendererFeature>> features;
};

class PipelineAsset : public DataAsset {
    OBJECT_TYPE(PipelineAsset, DataAsset)

public:
    bool joinsDraws = true;  // equal things in one call to the device
    bool allowHighRange = true;
    int antiAliasing = 1;                          // samples; 1: rough edges
    std::vector<Ref<PipelineRenderer>> renderers;  // the first is used
};

// What holds for every pipeline.
class PipelineGlobalSettings : public DataAsset {
    OBJECT_TYPE(PipelineGlobalSettings, DataAsset)

public:
    int maximumAntiAliasing = 8;
};

class Pipeline {
public:
    static Ref<PipelineAsset> Current();
    static void SetCurrent(Ref<PipelineAsset> pipeline);  // from the next frame on; none: the built-in way
    static bool SetGlobalSettings(Ref<PipelineGlobalSettings> settings);  // false without any
    static Ref<PipelineAsset> Rendering();                                // that the last frame was made with

private:
    friend class Drawing;
    static void Begin();  // a frame
    static void DrawBeforeBlended(Camera& camera);
};

}  // namespace engine
