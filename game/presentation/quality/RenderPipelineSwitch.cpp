#include "game/presentation/quality/RenderPipelineSwitch.h"

#include "engine/core/Log.h"
#include "engine/core/Profiler.h"
#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/data/Assets.h"
#include "engine/picture/Graphics.h"
#include "engine/picture/Pipeline.h"
#include "engine/scene/Ownership.h"
#include "game/foundation/records/PresentationRecords.h"

#include <mutex>
#include <optional>
#include <tuple>

namespace flumeway {

using namespace engine;

namespace {

// The first errors that are logged during its life, from whatever thread.
class ErrorCapture {
public:
    ErrorCapture() {
        handle = Log::AddSink([errors = errors](const Log::Line& line) {
            if (line.level != LogLevel::Error && line.level != LogLevel::Exception) return;
            const std::lock_guard guard(errors->lock);
            if (errors->first.empty()) errors->first = line.text;
            if (errors->firstOfRendering.empty() && RenderPipelineRules::IsRenderError(line.text))
                errors->firstOfRendering = line.text;
        });
    }
    ErrorCapture(const ErrorCapture&) = delete;
    ~ErrorCapture() { Log::RemoveSink(handle); }
    std::pair<std::string, std::string> Errors() const {  // of rendering, and of any kind
        const std::lock_guard guard(errors->lock);
        return {errors->firstOfRendering, errors->first};
    }

private:
    struct Found {
        std::mutex lock;
        std::string first, firstOfRendering;
    };
    std::shared_ptr<Found> errors = std::make_shared<Found>();
    int handle;
};

struct State {
    Ref<PipelineAsset> _builtUrpAsset;  // that the engine was started with
    Ref<PipelineAsset> _runtimeAsset;   // a copy, adjusted to the device
    Ref<PipelineGlobalSettings> _urpGlobalSettings;
    double _switchedAt = 0;  // real seconds
    std::shared_ptr<ErrorCapture> errorCapture;
    std::string _firstRenderError, _firstError;
    RenderPipelineChoice Choice;
    int FirstUrpFrameMs = RenderPipelineSwitch::NoTiming;
};
Static<State> state;

void StopErrorCapture() {
    if (!state->errorCapture) return;
    std::tie(state->_firstRenderError, state->_firstError) = state->errorCapture->Errors();
    state->errorCapture.reset();
}

void FirstFrameRendered() {
    if (!RenderPipelineSwitch::IsUrpRendering()) return;  // the frame had begun before the switch
    constexpr double MillisecondsPerSecond = 1000;
    Graphics::Rendered().Remove(&FirstFrameRendered);
    state->FirstUrpFrameMs = int((Time::RealNow() - state->_switchedAt) * MillisecondsPerSecond);
    StopErrorCapture();
}

Ref<PipelineAsset> LoadUrpAsset() {
    if (state->_builtUrpAsset) return state->_builtUrpAsset;
    const char* const path = RenderPipelineSwitch::UrpAssetResourcePath;
    return Assets::Exists(path) ? Assets::Get<PipelineAsset>(path) : nullptr;
}

void SwitchToUrp(const PipelineAsset& asset, bool joinsDraws, bool isHdrEnabled, bool isMsaaEnabled) {
    if (!state->_runtimeAsset) state->_runtimeAsset = &UntilRestart(Copy(asset));
    state->_runtimeAsset->joinsDraws = joinsDraws;
    RenderPipelineSwitch::ApplyTier(isHdrEnabled, isMsaaEnabled);
    if (!Pipeline::SetGlobalSettings(state->_urpGlobalSettings)) {
        state->Choice = {false, RenderPipelineChoice::SkipGlobalSettingsMissing};
        return;
    }
    state->_switchedAt = Time::RealNow();
    state->FirstUrpFrameMs = RenderPipelineSwitch::NoTiming;
    Graphics::Rendered().Remove(&FirstFrameRendered);
    Graphics::Rendered().Add(&FirstFrameRendered);
    state->errorCapture = std::make_shared<ErrorCapture>();
    Pipeline::SetCurrent(state->_runtimeAsset);
}

}  // namespace

void RenderPipelineSwitch::StartOnBuiltIn() {
    state->_builtUrpAsset = Pipeline::Current();
    if (Assets::Exists(GlobalSettingsPath))
        state->_urpGlobalSettings = Assets::Get<PipelineGlobalSettings>(GlobalSettingsPath);
    Pipeline::SetCurrent(nullptr);
}

void RenderPipelineSwitch::Apply(const RenderPipelineRemoteConfig& config, bool isHdrEnabled, bool isMsaaEnabled) {
    static ProfilerMarker SwitchMarker("RenderPipeline.Switch");
    const ProfilerMarker::Scope scope(SwitchMarker);
    state->Choice = {};
    if (!config.IsEnabled) return;
    const bool isOpenGLES = GraphicsDeviceType() == "OpenGLES3";
    const Ref<PipelineAsset> asset = isOpenGLES && !config.AllowOpenGLES ? nullptr : LoadUrpAsset();
    state->Choice = RenderPipelineRules::Choose(true, config.AllowOpenGLES, isOpenGLES, bool(asset),
                                                bool(state->_urpGlobalSettings));
    if (state->Choice.UseUrp) SwitchToUrp(*asset, config.SrpBatcherEnabled, isHdrEnabled, isMsaaEnabled);
}

void RenderPipelineSwitch::ApplyTier(bool isHdrEnabled, bool isMsaaEnabled) {
    if (!state->_runtimeAsset) return;
    state->_runtimeAsset->allowHighRange = isHdrEnabled;
    state->_runtimeAsset->antiAliasing = RenderPipelineRules::MsaaSampleCount(Quality::AntiAliasing(), isMsaaEnabled);
}

const RenderPipelineChoice& RenderPipelineSwitch::Choice() { return state->Choice; }
bool RenderPipelineSwitch::IsUrpActive() { return bool(Pipeline::Current()); }
bool RenderPipelineSwitch::IsUrpRendering() { return bool(Pipeline::Rendering()); }
int RenderPipelineSwitch::FirstUrpFrameMs() { return state->FirstUrpFrameMs; }

std::string RenderPipelineSwitch::TakeStartDiagnostic() {
    StopErrorCapture();
    const Ref<PipelineAsset> assigned = Pipeline::Current();
    const std::string name = !assigned                          ? RenderPipelineRules::AssignedNone
                             : assigned == state->_runtimeAsset ? RenderPipelineRules::PipelineUrp
                                                                : std::string(assigned->GetType().name);
    const Ref<PipelineAsset> own = state->_runtimeAsset;
    return RenderPipelineRules::StartDiagnostic(state->Choice.UseUrp, name,
                                                own && !own->renderers.empty() && own->renderers[0],
                                                state->_firstRenderError, state->_firstError);
}

std::string RenderPipelineSwitch::GraphicsDeviceType() {
    const std::string api = Graphics::ApiName();
    return api.starts_with("OpenGL ES 3") ? "OpenGLES3" : api;
}

}  // namespace flumeway
