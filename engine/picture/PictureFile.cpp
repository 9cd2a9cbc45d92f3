#include "engine/picture/PictureFile.h"

#include <png.h>

#include <cstring>
#include <stdexcept>
#include <utility>

namespace engine {
namespace {

constexpr uint32_t Even = 0x00FF00FF;  // two of a pixel's four parts: they are counted in pairs

uint32_t Bits(Color32 color) {
    uint32_t bits;
    std::memcpy(&bits, &color, sizeof bits);
    return bits;
}
Color32 Pixel(uint32_t bits) {
    Color32 color;
    std::memcpy(static_cast<void*>(&color), &bits, sizeof bits);
    return color;
}

uint32_t Scaled(uint32_t pair, uint32_t by) {  // by / 255, rounded
    const uint32_t product = pair * by + 0x00800080;
    return (product + ((product >> 8) & Even)) >> 8 & Even;
}
Color32 Multiplied(Color32 color) {
    if (color.a == 255) return color;
    const uint32_t bits = Bits(color);
    Color32 result = Pixel(Scaled(bits & Even, color.a) | Scaled(bits >> 8 & Even, color.a) << 8);
    result.a = color.a;
    return result;
}
Color32 Average(Color32 a, Color32 b, Color32 c, Color32 d) {
    const uint32_t p = Bits(a), q = Bits(b), r = Bits(c), s = Bits(d);
    const uint32_t even = (p & Even) + (q & Even) + (r & Even) + (s & Even) + 0x00020002;
    const uint32_t odd = (p >> 8 & Even) + (q >> 8 & Even) + (r >> 8 & Even) + (s >> 8 & Even) + 0x00020002;
    return Pixel((even >> 2 & Even) | (odd >> 2 & Even) << 8);
}

std::vector<Color32> Half(const std::vector<Color32>& from, int width, int height) {
    const int columns = Max(width / 2, 1), rows = Max(height / 2, 1);
    std::vector<Color32> half;
    half.reserve(size_t(columns) * size_t(rows));
    for (int y = 0; y < rows; ++y) {
        const Color32* const low = from.data() + size_t(y * 2) * size_t(width);
        const Color32* const high = height > 1 ? low + width : low;
        for (int x = 0; x < columns; ++x) {
            const int left = x * 2, right = width > 1 ? left + 1 : left;
            half.push_back(Average(low[left], low[right], high[left], high[right]));
        }
    }
    return half;
}

}  // namespace

PictureFile PictureFile::Read(std::string file, Wish wish) {
    PictureFile picture;
    picture.packed = std::move(file);
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&image, picture.packed.data(), picture.packed.size()))
        throw std::runtime_error(image.message);
    picture.width = int(image.width);
    picture.height = int(image.height);
    png_image_free(&image);
    if (wish != Packed) picture.Unpack();
    if (wish == ForDevice) picture.MakeLevels();
    return picture;
}

void PictureFile::Unpack() {
    const std::string file = std::exchange(packed, {});
    pixels.resize(size_t(width) * size_t(height));
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    png_image_begin_read_from_memory(&image, file.data(), file.size());
    image.format = PNG_FORMAT_RGBA;
    // A negative stride makes the file's last row the first one in memory.
    if (png_image_finish_read(&image, nullptr, pixels.data(), -width * 4, nullptr)) return;
    png_image_free(&image);
    throw std::runtime_error(image.message);
}

void PictureFile::MakeLevels() {
    std::vector<Color32>& first = levels.emplace_back();
    first.reserve(pixels.size());
    for (const Color32 pixel : pixels) first.push_back(Multiplied(pixel));
    for (int columns = width, rows = height; columns > 1 || rows > 1;) {
        levels.push_back(Half(levels.back(), columns, rows));
        columns = Max(columns / 2, 1);
        rows = Max(rows / 2, 1);
    }
}

}  // namespace engine
