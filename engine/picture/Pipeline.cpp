#include "engine/picture/Pipeline.h"

#include "engine/core/Static.h"
#include "engine/picture/DrawList.h"
#include "engine/picture/Targets.h"

namespace engine {

FIELDS(RendererFeature)
FIELDS(PipelineRenderer, features)
FIELDS(PipelineAsset, joinsDraws, allowHighRange, antiAliasing, renderers)
FIELDS(PipelineGlobalSettings, maximumAntiAliasing)

namespace {

struct Pipelines {
    Ref<PipelineAsset> current, rendering;
    Ref<PipelineGlobalSettings> global;
};
Static<Pipelines> pipelines;

}  // namespace

Ref<PipelineAsset> Pipeline::Current() { return pipelines->current; }
void Pipeline::SetCurrent(Ref<PipelineAsset> pipeline) { pipelines->current = pipeline; }
Ref<PipelineAsset> Pipeline::Rendering() { return pipelines->rendering; }

bool Pipeline::SetGlobalSettings(Ref<PipelineGlobalSettings> settings) {
    if (settings) pipelines->global = settings;
    return bool(settings);
}

void Pipeline::Begin() {
    const Ref<PipelineAsset> now = pipelines->rendering = pipelines->current;
    DrawList::SetJoining(!now || now->joinsDraws);
    Targets::SetSamples(!now ? std::nullopt
                        : pipelines->global
                            ? std::optional(Min(now->antiAliasing, pipelines->global->maximumAntiAliasing))
                            : now->antiAliasing);
}

void Pipeline::DrawBeforeBlended(Camera& camera) {
    if (!pipelines->rendering || pipelines->rendering->renderers.empty() || !pipelines->rendering->renderers[0]) return;
    for (const Ref<RendererFeature>& feature : pipelines->rendering->renderers[0]->features)
        if (feature) feature->DrawBeforeBlended(camera);
}

}  // namespace engine
