// Which way of drawing a device gets, and the words in which that is reported.
#pragma once

#include <string>
#include <string_view>

namespace engine {
class Json;
}

namespace flumeway {

struct RenderPipelineChoice {
    static constexpr const char* SkipNone = "none";
    static constexpr const char* SkipDisabled = "disabled";
    static constexpr const char* SkipGlesExcluded = "gles_excluded";
    static constexpr const char* SkipAssetMissing = "asset_missing";
    static constexpr const char* SkipGlobalSettingsMissing = "global_settings_missing";
    static constexpr const char* SkipNotActive = "not_active";

    bool UseUrp = false;
    std::string SkipReason = SkipDisabled;
};

struct RenderPipelineRules {
    static constexpr const char* PipelineBuiltIn = "builtin";
    static constexpr const char* PipelineUrp = "urp";
    static constexpr const char* AssignedNone = "none";
    static constexpr const char* NoError = "none";
    static constexpr size_t MaxDiagnosticErrorLength = 160;
    static constexpr int NoMsaaSampleCount = 1;

    static RenderPipelineChoice Choose(bool isEnabled, bool allowOpenGLES, bool isOpenGLES, bool hasUrpAsset,
                                       bool hasGlobalSettings);
    static int MsaaSampleCount(int qualityAntiAliasing, bool isMsaaEnabled);
    static std::string ActivePipelineName(bool isUrpActive) { return isUrpActive ? PipelineUrp : PipelineBuiltIn; }
    static std::string SkipReasonAfterFirstFrame(const RenderPipelineChoice& choice, bool isUrpActive);
    static std::string StartDiagnostic(bool isUrpChosen, std::string_view assignedPipeline, bool hasDefaultRenderer,
                                       const std::string& firstRenderError, const std::string& firstError);
    static std::string CleanError(std::string error);  // one short line that parts of a report can hold
    static bool IsRenderError(std::string_view message);
};

struct RenderPipelineAnalytics {
    static constexpr const char* KeyRenderPipeline = "render_pipeline";
    static constexpr const char* KeyRenderPipelineSkip = "render_pipeline_skip";
    static constexpr const char* KeyUrpFirstFrameMs = "urp_first_frame_ms";
    static constexpr const char* KeyRenderPipelineDiagnostic = "render_pipeline_diag";

    static void AddBootstrapKeys(engine::Json& context, const std::string& activePipeline,
                                 const std::string& skipReason, int firstUrpFrameMs,
                                 const std::string& startDiagnostic);
};

}  // namespace flumeway
