#include "game/presentation/quality/RenderPerfReport.h"

#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/data/Json.h"
#include "engine/picture/Graphics.h"
#include "engine/scene/Scene.h"
#include "game/presentation/quality/RenderPipelineSwitch.h"
#include "game/race/flow/phases/GameManager.h"

#include <algorithm>
#include <cmath>

namespace flumeway {

using namespace engine;

FIELDS(RenderPerfSampler)

namespace {
constexpr float MillisecondsPerSecond = 1000;
Static<Ref<RenderPerfSampler>> _sampler;
}  // namespace

RenderPerfStats::RenderPerfStats() {
    constexpr size_t InitialCapacity = 8192;
    for (std::vector<float>* const list : {&_frameMs, &_cpuMainMs, &_cpuRenderMs, &_presentWaitMs, &_gpuMs})
        list->reserve(InitialCapacity);
}

void RenderPerfStats::Add(float frameMs, float cpuMainMs, float cpuRenderMs, float presentWaitMs, float gpuMs) {
    _frameMs.push_back(frameMs);
    if (cpuMainMs > 0) _cpuMainMs.push_back(cpuMainMs);
    if (cpuRenderMs > 0) _cpuRenderMs.push_back(cpuRenderMs);
    if (presentWaitMs > Unavailable) _presentWaitMs.push_back(presentWaitMs);
    if (gpuMs > 0) _gpuMs.push_back(gpuMs);
}

void RenderPerfStats::Clear() {
    for (std::vector<float>* const list : {&_frameMs, &_cpuMainMs, &_cpuRenderMs, &_presentWaitMs, &_gpuMs})
        list->clear();
}

float RenderPerfStats::Percentile(std::vector<float>& samples, float fraction) {
    if (samples.empty()) return Unavailable;
    std::ranges::sort(samples);
    return samples[size_t(float(samples.size() - 1) * fraction + 0.5f)];
}

float RenderPerfStats::FpsMedian() {
    const float median = FrameMsMedian();
    return median > 0 ? MillisecondsPerSecond / median : Unavailable;
}

void RenderPerfRaceWindow::Open() {
    Stats.Clear();
    isOpen = true;
}
void RenderPerfRaceWindow::Add(float frameMs, float cpuMainMs, float cpuRenderMs, float presentWaitMs, float gpuMs) {
    if (isOpen) Stats.Add(frameMs, cpuMainMs, cpuRenderMs, presentWaitMs, gpuMs);
}
bool RenderPerfRaceWindow::Close() { return std::exchange(isOpen, false) && Stats.Count() > 0; }

void RenderPerfSampler::OnFrame() {
    if (!Race.IsOpen() || !GameManager::GameStarted() || Time::Scale() <= 0) return;
    const FrameTimings latest = FrameTimings::Latest();
    Race.Add(Time::UnscaledDelta() * MillisecondsPerSecond, latest.cpuMain, latest.cpuRender, latest.presentWait,
             latest.gpu);
}

void RenderPerfReport::Enable() {
    if (IsEnabled()) return;
    SceneObject& object = SceneObject::Create("RenderPerfSampler");
    Scenes::KeepAcrossLoads(object);
    _sampler = &object.AddComponent<RenderPerfSampler>();
}

bool RenderPerfReport::IsEnabled() { return bool(*_sampler); }
void RenderPerfReport::StartRace() {
    if (IsEnabled()) (*_sampler)->Race.Open();
}

std::optional<Json> RenderPerfReport::TryTakeRaceContext(int raceNumber, const std::string& qualityLevel) {
    if (!IsEnabled() || !(*_sampler)->Race.Close()) return std::nullopt;
    return BuildContext((*_sampler)->Race.Stats, RenderPipelineSwitch::ActivePipelineName(), qualityLevel,
                        Graphics::ApiName(), raceNumber);
}

Json RenderPerfReport::BuildContext(RenderPerfStats& stats, const std::string& pipeline,
                                    const std::string& qualityLevel, const std::string& graphicsApi, int raceNumber) {
    return Json::Object({{KeyRenderPipeline, pipeline},
                         {KeyQualityLevel, qualityLevel},
                         {KeyGraphicsApi, graphicsApi},
                         {KeyRaceNumber, raceNumber},
                         {KeyFrames, stats.Count()},
                         {KeyFpsMedian, Round(stats.FpsMedian())},
                         {KeyFrameMsP90, Round(stats.FrameMsP90())},
                         {KeyCpuMainMs, Round(stats.CpuMainMsMedian())},
                         {KeyCpuRenderMs, Round(stats.CpuRenderMsMedian())},
                         {KeyPresentWaitMs, Round(stats.PresentWaitMsMedian())},
                         {KeyGpuMs, Round(stats.GpuMsMedian())}});
}

double RenderPerfReport::Round(float value) { return std::nearbyint(double(value) * 10) / 10; }  // ties to even

}  // namespace flumeway
