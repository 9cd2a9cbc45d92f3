// How long each stretch of the boot took. What is marked goes out once, with the launch's one timing event.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>

namespace engine {
class Json;
}

namespace flumeway {

class BootstrapTimings {
public:
    static constexpr std::string_view KEY_ENGINE_BOOT = "engine_boot_ms", KEY_KVY_WAIT = "kvy_wait_ms",
                                      KEY_FEATURES = "features_ms", KEY_ADDRESSABLES = "addressables_ms",
                                      KEY_LANGUAGE = "language_ms", KEY_SCENES = "scenes_ms",
                                      KEY_PREFABS = "prefabs_ms", KEY_MANAGERS_WAIT = "managers_wait_ms",
                                      KEY_PRELOAD = "preload_ms", KEY_LOADING_VIEW = "loading_view_ms";
    static constexpr std::string_view KEY_TOTAL = "total_ms", KEY_KVY_WATCHDOG = "kvy_watchdog",
                                      KEY_WAS_PAUSED = "was_paused", KEY_GRAPHICS_API = "graphics_api",
                                      KEY_QUALITY_LEVEL = "quality_level", KEY_RENDER_RESOLUTION = "render_resolution";

    bool kvyWatchdog = false;  // the services never answered, and the boot started without them
    bool wasPaused = false;

    void Mark(std::string_view phaseKey, double nowSeconds);  // the time since the mark before
    // All marks and the rest, at the first call; nothing after it.
    std::optional<engine::Json> TryTakeContext(double interactableSeconds, std::string_view graphicsApi,
                                               std::string_view qualityLevel, std::string_view renderResolution);
    static int ToMilliseconds(double seconds);  // halves to even; 0 for less

private:
    std::map<std::string, int, std::less<>> _phases;
    double _lastMarkSeconds = 0;
    bool _taken = false;
};

}  // namespace flumeway
