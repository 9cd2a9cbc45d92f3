/*
 * Gives the static calls for choosing the render pipeline, reporting on it and warming up graphics
 * a body each. A body is NOT_BUILT_YET() and, where a value is due, an empty string or 0; none
 * reads its arguments or keeps state.
 */
#include "game/presentation/RenderPipelineSwitch.h"

#include "engine/core/Log.h"

namespace flumeway {

void RenderPipelineSwitch::Apply(const RenderPipelineRemoteConfig&, bool, bool) { NOT_BUILT_YET(); }
std::string RenderPipelineSwitch::ActivePipelineName() { NOT_BUILT_YET(); return {}; }
std::string RenderPipelineSwitch::SkipReason() { NOT_BUILT_YET(); return {}; }
std::string RenderPipelineSwitch::TakeStartDiagnostic() { NOT_BUILT_YET(); return {}; }
int RenderPipelineSwitch::FirstUrpFrameMs() { NOT_BUILT_YET(); return 0; }

void RenderPipelineAnalytics::AddBootstrapKeys(engine::Json&, const std::string&, const std::string&, int, const std::string&) { NOT_BUILT_YET(); }
void RenderPerfReport::Enable() { NOT_BUILT_YET(); }
void GraphicsStateWarmup::WarmUpCurrentQuality() { NOT_BUILT_YET(); }

}  // namespace flumeway
