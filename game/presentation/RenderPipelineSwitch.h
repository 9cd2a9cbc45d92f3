// Which way of drawing runs, and what is reported of it.
#pragma once

#include <string>

namespace engine {
class Json;
}

namespace flumeway {

struct RenderPipelineRemoteConfig;

struct RenderPipelineSwitch {
    static void Apply(const RenderPipelineRemoteConfig& record, bool hdr, bool msaa);
    static std::string ActivePipelineName();
    static std::string SkipReason();           // "not_active", "global_settings_missing", ...; empty where nothing was skipped
    static std::string TakeStartDiagnostic();  // also ends the capture of errors at the start
    static int FirstUrpFrameMs();
};

struct RenderPipelineAnalytics {
    static void AddBootstrapKeys(engine::Json& context, const std::string& activePipeline, const std::string& skipReason, int firstFrameMs,
                                 const std::string& startDiagnostic);
};

struct RenderPerfReport {
    static void Enable();
};

struct GraphicsStateWarmup {
    static void WarmUpCurrentQuality();
};

}  // namespace flumeway
