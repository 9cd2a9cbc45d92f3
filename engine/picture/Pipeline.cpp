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

struct State {
    Ref<PipelineAsset> current, rendering;
    Ref<PipelineGlobalSettings> global;
};
Static<State> state;

}  // namespace

Ref<PipelineAsset> Pipeline::Current() { return state->current; }
void Pipeline::SetCurrent(Ref<PipelineAsset> pipeline) { state->current = pipeline; }
Ref<PipelineAsset> Pipeline::Rendering() { return state->rendering; }

bool Pipeline::SetGlobalSettings(Ref<PipelineGlobalSettings> settings) {
    if (settings) state->global = settings;
    return bool(settings);
}

void Pipeline::Begin() {
    const Ref<PipelineAsset> now = state->rendering = state->current;
    DrawList::SetJoining(!now || now->joinsDraws);
    Targets::SetSamples(!now            ? std::nullopt
                        : state->global ? std::optional(Min(now->antiAliasing, state->global->maximumAntiAliasing))
                                        : now->antiAliasing);
}

void Pipeline::DrawBeforeBlended(Camera& camera) {
    if (!state->rendering || state->rendering->renderers.empty() || !state->rendering->renderers[0]) return;
    for (const Ref<RendererFeature>& feature : state->rendering->renderers[0]->features)
        if (feature) feature->DrawBeforeBlended(camera);
}

}  // namespace engine
