// Lets the device vibrate, where it can. What was asked for is also kept, so that runs without a
// device, and tests, can tell what a player would have felt.
#pragma once

#include <span>

namespace engine {

struct VibrationStep {
    int milliseconds = 0;
    int amplitude = 0;  // 0 (a pause) to 255
    bool operator==(const VibrationStep&) const = default;
};

class Haptics {
public:
    static void OpenDevice();  // runs without a window leave this out
    static void CloseDevice();
    static bool HasDevice();

    static void Play(std::span<const VibrationStep> steps);  // replaces what still plays
    static void Play(int milliseconds, int amplitude);
    static void Stop();

    static int PlayedCount();
    static std::span<const VibrationStep> LastPlayed();
};

}  // namespace engine
