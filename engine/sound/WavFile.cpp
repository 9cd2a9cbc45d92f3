#include "engine/sound/WavFile.h"

#include "engine/core/Log.h"

namespace engine {

void WavFile::Open(const std::string& path) {
    out.open(path, std::ios::binary);
    if (!out) Log::Error("The sound cannot be recorded in {0}", path);
    bytes = 0;
    WriteHead();
}

void WavFile::Write(std::span<const float> samples) {
    out.write(reinterpret_cast<const char*>(samples.data()), std::streamsize(samples.size_bytes()));
    bytes += uint32_t(samples.size_bytes());
}

void WavFile::Close() {
    if (!out.is_open()) return;
    out.seekp(0);
    WriteHead();
    out.close();
    if (!out) Log::Error("The recording of the sound could not be written");
}

void WavFile::WriteHead() {
    constexpr uint32_t HeadBytes = 36, FormatBytes = 16, Floats = 3, SampleBytes = sizeof(float);
    const auto text = [this](const char* four) { out.write(four, 4); };
    const auto number = [this](uint32_t value, int size) { out.write(reinterpret_cast<const char*>(&value), size); };
    text("RIFF");
    number(HeadBytes + bytes, 4);
    text("WAVE");
    text("fmt ");
    number(FormatBytes, 4);
    number(Floats, 2);
    number(channels, 2);
    number(rate, 4);
    number(rate * channels * SampleBytes, 4);
    number(channels * SampleBytes, 2);
    number(SampleBytes * 8, 2);
    text("data");
    number(bytes, 4);
}

}  // namespace engine
