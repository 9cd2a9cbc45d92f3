// A sound file that grows while it is played into: floats, as players and editors take them.
#pragma once

#include <cstdint>
#include <fstream>
#include <span>
#include <string>

namespace engine {

class WavFile {
public:
    WavFile(int rate, int channels) : rate(uint32_t(rate)), channels(uint32_t(channels)) {}

    void Open(const std::string& path);
    bool IsOpen() const { return out.is_open(); }
    void Write(std::span<const float> samples);  // of all channels in turn
    void Close();                                // only now its head says how long it is

private:
    void WriteHead();

    const uint32_t rate, channels;
    std::ofstream out;
    uint32_t bytes = 0;
};

}  // namespace engine
