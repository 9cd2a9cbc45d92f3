// The thin layer over the platform's mixer, with one source for each voice. Everything but opening does
// nothing while no device is open.
#pragma once

#include "engine/core/Maths.h"

#include <string>

namespace engine {

class SoundDevice {
public:
    struct State {
        float gain = 1, pitch = 1;
        bool isPositional = false;
        Vector3 position;
        float minDistance = 1, maxDistance = 500;
        bool operator==(const State&) const = default;
    };

    static constexpr int VoiceCount = 64;
    static bool Open();
    static bool OpenRecording(const std::string& path);  // what Record takes goes into a WAV file, not to loudspeakers
    static void Close();
    static bool IsOpen();
    static void Suspend(bool value);
    static void Record(float seconds);  // the next stretch; without a recording nothing

    // A buffer, or 0; any thread. A file may hold several takes of one sound: each start plays another. Those of a
    // file whose comment says TAKES=climb go up with each start soon after the last, and begin anew after a pause.
    static unsigned Decode(const std::string& path);
    static void Delete(unsigned buffer);  // ends the sources that use it

    static void Start(int voice, unsigned buffer, bool isLooping, float seconds, const State& state);
    static void Change(int voice, const State& state);
    static void SetLooping(int voice, bool value);
    static void SetTime(int voice, float seconds);
    static void Stop(int voice);
    static void SetListener(Vector3 position, Quaternion rotation, float volume);
};

}  // namespace engine
