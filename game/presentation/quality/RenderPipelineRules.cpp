#include "game/presentation/quality/RenderPipelineRules.h"

#include "engine/core/Utf8.h"
#include "engine/data/Json.h"
#include "game/foundation/texts/PlainText.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

RenderPipelineChoice RenderPipelineRules::Choose(bool isEnabled, bool allowOpenGLES, bool isOpenGLES, bool hasUrpAsset,
                                                 bool hasGlobalSettings) {
    if (!isEnabled) return {false, RenderPipelineChoice::SkipDisabled};
    if (isOpenGLES && !allowOpenGLES) return {false, RenderPipelineChoice::SkipGlesExcluded};
    if (!hasUrpAsset) return {false, RenderPipelineChoice::SkipAssetMissing};
    if (!hasGlobalSettings) return {false, RenderPipelineChoice::SkipGlobalSettingsMissing};
    return {true, RenderPipelineChoice::SkipNone};
}

int RenderPipelineRules::MsaaSampleCount(int qualityAntiAliasing, bool isMsaaEnabled) {
    return isMsaaEnabled && qualityAntiAliasing > 1 ? qualityAntiAliasing : NoMsaaSampleCount;
}

std::string RenderPipelineRules::SkipReasonAfterFirstFrame(const RenderPipelineChoice& choice, bool isUrpActive) {
    return choice.UseUrp && !isUrpActive ? RenderPipelineChoice::SkipNotActive : choice.SkipReason;
}

std::string RenderPipelineRules::StartDiagnostic(bool isUrpChosen, std::string_view assignedPipeline,
                                                 bool hasDefaultRenderer, const std::string& firstRenderError,
                                                 const std::string& firstError) {
    if (!isUrpChosen) return {};
    const std::string& error = firstRenderError.empty() ? firstError : firstRenderError;
    return "assigned=" + std::string(assignedPipeline) + ";renderer=" + (hasDefaultRenderer ? "1" : "0") +
           ";error=" + (error.empty() ? NoError : CleanError(error));
}

std::string RenderPipelineRules::CleanError(std::string error) {
    for (char& letter : error)
        if (letter == '\n' || letter == '\r') letter = ' ';
        else if (letter == ';') letter = ',';
    return std::string(engine::Utf8::Cut(PlainText::Trim(error), MaxDiagnosticErrorLength));
}

bool RenderPipelineRules::IsRenderError(std::string_view message) {
    constexpr std::string_view signs[] = {"Render", "Pipeline", "Shader", "Graphics", "Universal", "URP"};
    return std::ranges::any_of(signs,
                               [&](std::string_view sign) { return message.find(sign) != std::string_view::npos; });
}

void RenderPipelineAnalytics::AddBootstrapKeys(Json& context, const std::string& activePipeline,
                                               const std::string& skipReason, int firstUrpFrameMs,
                                               const std::string& startDiagnostic) {
    context.Set(KeyRenderPipeline, activePipeline);
    context.Set(KeyRenderPipelineSkip, skipReason);
    context.Set(KeyUrpFirstFrameMs, firstUrpFrameMs);
    context.Set(KeyRenderPipelineDiagnostic, startDiagnostic);
}

}  // namespace flumeway
