// Makes ready what a quality level will ask of the graphics device, from what runs on such devices recorded; and
// records it, for the debug menu. Recordings become data assets in content/GraphicsStates.
#pragma once

#include <string>

namespace flumeway {

struct GraphicsStateWarmup {
    static constexpr const char* ResourcesFolder = "GraphicsStates";
    static constexpr const char* TraceFromLaunchKey = "GraphicsStateTraceFromLaunch";
    static constexpr const char* UrpSuffix = "_urp";

    static void WarmUpCurrentQuality();  // once for each level and way of drawing
    static bool IsDone();                // races wait for it

    static bool StartTrace();  // false where the device cannot
    static void StopTrace();   // saves it in the folder of stored values
    static bool IsTracing();
    static bool TraceFromLaunch();
    static void SetTraceFromLaunch(bool on);    // from the next start on
    static const std::string& LastTracePath();  // "save failed" where it could not be written
};

}  // namespace flumeway
