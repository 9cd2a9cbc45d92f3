// Measures every frame of a race, where remote configuration asks for it, and sums it up for one analytics event.
#pragma once

#include "engine/scene/Component.h"

#include <optional>
#include <string>
#include <vector>

namespace engine {
class Json;
}

namespace flumeway {

// Samples in milliseconds. What the device didn't tell is left out, so the lists differ in length.
class RenderPerfStats {
public:
    static constexpr float Unavailable = -1;

    RenderPerfStats();
    void Add(float frameMs, float cpuMainMs, float cpuRenderMs, float presentWaitMs, float gpuMs);
    void Clear();
    int Count() const { return int(_frameMs.size()); }

    // The nearest rank; Unavailable without samples. Sorts the list.
    static float Percentile(std::vector<float>& samples, float fraction);
    float FpsMedian();
    float FrameMsMedian() { return Percentile(_frameMs, P50); }
    float FrameMsP90() { return Percentile(_frameMs, P90); }
    float CpuMainMsMedian() { return Percentile(_cpuMainMs, P50); }
    float CpuRenderMsMedian() { return Percentile(_cpuRenderMs, P50); }
    float PresentWaitMsMedian() { return Percentile(_presentWaitMs, P50); }
    float GpuMsMedian() { return Percentile(_gpuMs, P50); }

private:
    static constexpr float P50 = 0.5f, P90 = 0.9f;
    std::vector<float> _frameMs, _cpuMainMs, _cpuRenderMs, _presentWaitMs, _gpuMs;
};

class RenderPerfRaceWindow {
public:
    RenderPerfStats Stats;

    void Open();  // empty
    void Add(float frameMs, float cpuMainMs, float cpuRenderMs, float presentWaitMs,
             float gpuMs);  // nothing while closed
    bool Close();           // whether it was open and measured anything
    bool IsOpen() const { return isOpen; }

private:
    bool isOpen = false;
};

class RenderPerfSampler : public engine::Component {
    COMPONENT_TYPE(RenderPerfSampler, engine::Component)

public:
    RenderPerfRaceWindow Race;

protected:
    void OnFrame() override;
};

struct RenderPerfReport {
    static constexpr const char* EventName = "render_perf";
    static constexpr const char* KeyRenderPipeline = "render_pipeline";
    static constexpr const char* KeyQualityLevel = "quality_level";
    static constexpr const char* KeyGraphicsApi = "graphics_api";
    static constexpr const char* KeyRaceNumber = "race_number";
    static constexpr const char* KeyFrames = "frames";
    static constexpr const char* KeyFpsMedian = "race_fps_median";
    static constexpr const char* KeyFrameMsP90 = "race_frame_ms_p90";
    static constexpr const char* KeyCpuMainMs = "cpu_main_ms";
    static constexpr const char* KeyCpuRenderMs = "cpu_render_ms";
    static constexpr const char* KeyPresentWaitMs = "cpu_present_wait_ms";
    static constexpr const char* KeyGpuMs = "gpu_ms";
    static constexpr int Decimals = 1;

    static void Enable();  // for the rest of the run
    static bool IsEnabled();
    static void StartRace();
    // What to send of the race that is over: once, and only where it was measured.
    static std::optional<engine::Json> TryTakeRaceContext(int raceNumber, const std::string& qualityLevel);
    static engine::Json BuildContext(RenderPerfStats& stats, const std::string& pipeline,
                                     const std::string& qualityLevel, const std::string& graphicsApi, int raceNumber);
    static double Round(float value);
};

}  // namespace flumeway
