/*
 * Loads a photo from disk, decodes it and shrinks it to the wanted length. ReadPhoto picks the
 * decoder by the file's first bytes, not by its name, and puts the path in front of the message
 * when a step throws. The limit on bytes is checked before the file is read, and the limit on
 * pixels before memory for them is taken.
 */
#include "engine/picture/PhotoFile.h"

#include <turbojpeg.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <memory>
#include <stdexcept>

namespace engine {
namespace {

// The sides come as 64 bits so that their product cannot overflow: 50000 by 50000 is already more
// than an int holds.
void RefuseOddSize(int64_t width, int64_t height) {
    constexpr int64_t MostPixels = 100'000'000;
    if (width < 1 || height < 1 || width * height > MostPixels)
        throw std::runtime_error("its size is beyond all photos");
}

PictureFile ReadJpeg(const std::string& file) {
    // The deleter frees the decoder also when one of the checks below throws.
    const std::unique_ptr<void, decltype(&tjDestroy)> decoder(tjInitDecompress(), &tjDestroy);
    const auto refuseErrors = [&](int result) {  // a photo whose end is missing is only worth a warning
        if (result != 0 && tjGetErrorCode(decoder.get()) == TJERR_FATAL)
            throw std::runtime_error(tjGetErrorStr2(decoder.get()));
    };
    const auto* const bytes = reinterpret_cast<const unsigned char*>(file.data());
    PictureFile picture;
    int subsampling = 0, colors = 0;
    refuseErrors(
        tjDecompressHeader3(decoder.get(), bytes, file.size(), &picture.width, &picture.height, &subsampling, &colors));
    // Must stand between the header and the resize, because the header alone decides how much
    // memory is taken.
    RefuseOddSize(picture.width, picture.height);
    picture.pixels.resize(size_t(picture.width) * size_t(picture.height));
    // A small file may ask for thousands of scans over the whole picture, which would take minutes.
    refuseErrors(tjDecompress2(decoder.get(), bytes, file.size(),
                               reinterpret_cast<unsigned char*>(picture.pixels.data()), picture.width, 0,
                               picture.height, TJPF_RGBA, TJFLAG_BOTTOMUP | TJFLAG_LIMITSCANS));
    return picture;
}

PictureFile ReadPng(std::string file) {
    // Packed reads only the header, so the size can be refused before Unpack takes memory for the
    // pixels.
    PictureFile picture = PictureFile::Read(std::move(file), PictureFile::Packed);
    RefuseOddSize(picture.width, picture.height);
    picture.Unpack();
    return picture;
}

// Each pixel is the mean of those that it stands for.
PictureFile Shrunk(const PictureFile& from, int longest) {
    // Capped at 1, so small pictures are never enlarged. 4000 by 3000 with a longest side of 1000
    // gives 0.25, so 1000 by 750.
    const double scale = std::min(1.0, double(longest) / std::max(from.width, from.height));
    PictureFile picture;
    picture.width = std::max(1, int(from.width * scale));
    // A very flat picture would otherwise lose its last row: 5000 by 2 at a longest side of 100
    // gives 0.04 rows.
    picture.height = std::max(1, int(from.height * scale));
    picture.pixels.reserve(size_t(picture.width) * size_t(picture.height));
    for (int y = 0; y < picture.height; ++y) {
        // One block's end is the next one's start, so no row is skipped or counted twice: 5 rows
        // shrunk to 2 are split into rows 0 to 1 and 2 to 4. The products need 64 bits.
        const int low = int(int64_t(y) * from.height / picture.height),
                  high = std::max(low + 1, int(int64_t(y + 1) * from.height / picture.height));
        for (int x = 0; x < picture.width; ++x) {
            const int left = int(int64_t(x) * from.width / picture.width),
                      right = std::max(left + 1, int(int64_t(x + 1) * from.width / picture.width));
            uint32_t r = 0, g = 0, b = 0, a = 0;
            for (int row = low; row < high; ++row)
                for (int column = left; column < right; ++column) {
                    const Color32 pixel = from.pixels[size_t(row) * size_t(from.width) + size_t(column)];
                    r += pixel.r, g += pixel.g, b += pixel.b, a += pixel.a;
                }
            const uint32_t count = uint32_t((high - low) * (right - left));
            picture.pixels.emplace_back(uint8_t(r / count), uint8_t(g / count), uint8_t(b / count), uint8_t(a / count));
        }
    }
    return picture;
}

std::string ReadFile(const std::string& path) {
    constexpr uintmax_t MostBytes = 100 << 20;
    const uintmax_t size = std::filesystem::file_size(path);
    if (size > MostBytes) throw std::runtime_error("it is too large for a photo");
    std::string bytes(size, '\0');
    std::ifstream(path, std::ios::binary).read(bytes.data(), std::streamsize(size));
    return bytes;
}

}  // namespace

PictureFile ReadPhoto(const std::string& path, int longest) {
    try {
        std::string file = ReadFile(path);
        if (file.starts_with("\x89PNG")) return Shrunk(ReadPng(std::move(file)), longest);
        if (file.starts_with("\xFF\xD8\xFF")) return Shrunk(ReadJpeg(file), longest);
        throw std::runtime_error("it is neither PNG nor JPEG");
    } catch (const std::exception& error) { throw std::runtime_error(path + ": " + error.what()); }
}

}  // namespace engine
