// The game starts with the engine's built-in way of drawing; remote configuration may put a pipeline asset ("urp") in
// its place, once, at the boot. What came of that is reported with the boot's times.
#pragma once

#include "game/presentation/quality/RenderPipelineRules.h"

namespace flumeway {

struct RenderPipelineRemoteConfig;

struct RenderPipelineSwitch {
    static constexpr const char* UrpAssetResourcePath = "Rendering/FlumewayURP";
    static constexpr const char* GlobalSettingsPath = "Rendering/GlobalSettings";
    static constexpr int NoTiming = -1;

    static void StartOnBuiltIn();  // before the first scene
    static void Apply(const RenderPipelineRemoteConfig& config, bool isHdrEnabled, bool isMsaaEnabled);
    static void ApplyTier(bool isHdrEnabled, bool isMsaaEnabled);

    static const RenderPipelineChoice& Choice();
    static bool IsUrpActive();     // it is what the next frame will be drawn with
    static bool IsUrpRendering();  // it drew the last frame
    static std::string ActivePipelineName() { return RenderPipelineRules::ActivePipelineName(IsUrpRendering()); }
    static std::string SkipReason() {
        return RenderPipelineRules::SkipReasonAfterFirstFrame(Choice(), IsUrpRendering());
    }
    static int FirstUrpFrameMs();              // from the switch to the end of the first frame
    static std::string TakeStartDiagnostic();  // also ends the capture of errors
    static std::string GraphicsDeviceType();   // "OpenGLES3"
};

}  // namespace flumeway
