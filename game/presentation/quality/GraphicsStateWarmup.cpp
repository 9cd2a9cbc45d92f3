#include "game/presentation/quality/GraphicsStateWarmup.h"

#include "engine/core/Static.h"
#include "engine/data/Assets.h"
#include "engine/data/Preferences.h"
#include "engine/picture/GraphicsStates.h"
#include "engine/system/Machine.h"
#include "game/presentation/quality/QualityController.h"
#include "game/presentation/quality/RenderPipelineSwitch.h"

#include <algorithm>
#include <filesystem>

namespace flumeway {

using namespace engine;

namespace {

struct State {
    std::vector<Ref<GraphicsStateCollection>> Warming;
    std::string _warmedQuality;  // what was prepared last
    bool _launched = false;
    Ref<GraphicsStateCollection> _trace;
    std::string lastTracePath;
};
Static<State> state;

std::string Suffix() { return RenderPipelineSwitch::IsUrpActive() ? GraphicsStateWarmup::UrpSuffix : ""; }

bool IsForHere(const GraphicsStateCollection& collection, std::string_view address) {
    return collection.runtimePlatform == Machine::Platform() &&
           collection.graphicsDeviceType == RenderPipelineSwitch::GraphicsDeviceType() &&
           collection.qualityLevelName == QualityController::QualityLevelName() &&
           address.ends_with(GraphicsStateWarmup::UrpSuffix) == RenderPipelineSwitch::IsUrpActive();
}

}  // namespace

void GraphicsStateWarmup::WarmUpCurrentQuality() {
    if (!std::exchange(state->_launched, true) && TraceFromLaunch()) StartTrace();
    const std::string key = QualityController::QualityLevelName() + Suffix();
    if (IsTracing() || key == state->_warmedQuality) return;
    state->_warmedQuality = key;
    for (const std::string& address : Assets::AddressesBelow(ResourcesFolder)) {
        const Ref<GraphicsStateCollection> collection = Assets::Get<GraphicsStateCollection>(address);
        if (!collection || !IsForHere(*collection, address)) continue;
        state->Warming.push_back(collection);
        collection->WarmUp();
    }
}

bool GraphicsStateWarmup::IsDone() {
    std::erase_if(state->Warming, [](const Ref<GraphicsStateCollection>& one) { return !one || one->IsWarm(); });
    return state->Warming.empty();
}

bool GraphicsStateWarmup::StartTrace() {
    if (IsTracing()) return true;
    auto* const trace = new GraphicsStateCollection;
    if (!trace->BeginTrace()) {
        Destroy(trace);
        return false;
    }
    state->_trace = trace;
    return true;
}

void GraphicsStateWarmup::StopTrace() {
    const Ref<GraphicsStateCollection> trace = std::exchange(state->_trace, nullptr);
    if (!trace) return;
    trace->EndTrace();
    trace->runtimePlatform = Machine::Platform();
    trace->graphicsDeviceType = RenderPipelineSwitch::GraphicsDeviceType();
    trace->qualityLevelName = QualityController::QualityLevelName();
    const std::string name =
        trace->runtimePlatform + "_" + trace->graphicsDeviceType + "_" + trace->qualityLevelName + Suffix();
    const std::filesystem::path folder = std::filesystem::path(Preferences::Folder()) / ResourcesFolder;
    std::error_code ignored;
    std::filesystem::create_directories(folder, ignored);
    const std::string path = (folder / (name + ".graphicsstate")).string();
    state->lastTracePath = trace->SaveToFile(path) ? path : "save failed";
    Destroy(trace);
}

bool GraphicsStateWarmup::IsTracing() { return bool(state->_trace); }
bool GraphicsStateWarmup::TraceFromLaunch() { return Preferences::GetInt(TraceFromLaunchKey) == 1; }
void GraphicsStateWarmup::SetTraceFromLaunch(bool on) { Preferences::SetInt(TraceFromLaunchKey, on ? 1 : 0); }
const std::string& GraphicsStateWarmup::LastTracePath() { return state->lastTracePath; }

}  // namespace flumeway
