/*
 * Decodes PNG data into RGBA pixels with the bottom row first, and builds a chain of halved levels
 * down to 1 by 1. Read takes the size from the header and then does as much as the wish asks for.
 * Unpack moves `packed` away and MakeLevels moves `pixels` away, so they must run in that order
 * and each uses up its input.
 */
#include "engine/picture/PictureFile.h"

#include <png.h>

#include <algorithm>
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

// Each part has 16 bits of room, and 255 * 255 + 128 still fits, so nothing carries into its
// neighbour. 200 by 128 gives 100, without a division.
uint32_t Scaled(uint32_t pair, uint32_t by) {  // by / 255, rounded
    const uint32_t product = pair * by + 0x00800080;
    return (product + ((product >> 8) & Even)) >> 8 & Even;
}
Color32 Multiplied(Color32 color) {
    // Alpha is the top byte because the four bytes are read as a little-endian number.
    const uint32_t bits = Bits(color), alpha = bits >> 24;
    return Pixel(Scaled(bits & Even, alpha) | Scaled(bits >> 8 & 0xFF, alpha) << 8 | alpha << 24);
}
Color32 Average(Color32 a, Color32 b, Color32 c, Color32 d) {
    const uint32_t p = Bits(a), q = Bits(b), r = Bits(c), s = Bits(d);
    // Adding 2 to each sum rounds the quarter: 1, 2, 2, 2 make 7, then 9, then 2.
    const uint32_t even = (p & Even) + (q & Even) + (r & Even) + (s & Even) + 0x00020002;
    const uint32_t odd = (p >> 8 & Even) + (q >> 8 & Even) + (r >> 8 & Even) + (s >> 8 & Even) + 0x00020002;
    return Pixel((even >> 2 & Even) | (odd >> 2 & Even) << 8);
}

// An odd last column or row is dropped: 5 columns become 2, made from the first 4. A side of 1
// stays 1, and its single row or column is counted twice.
std::vector<Color32> Half(const std::vector<Color32>& from, int width, int height) {
    const size_t columns = size_t(Max(width / 2, 1)), rows = size_t(Max(height / 2, 1));
    std::vector<Color32> half(columns * rows);
    for (size_t y = 0; y < rows; ++y) {
        const Color32* const low = from.data() + y * 2 * size_t(width);
        const Color32* const high = height > 1 ? low + width : low;
        Color32* const row = half.data() + y * columns;
        if (width == 1) *row = Average(*low, *low, *high, *high);
        for (size_t x = 0; x < size_t(width / 2); ++x)
            row[x] = Average(low[2 * x], low[2 * x + 1], high[2 * x], high[2 * x + 1]);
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
    if (wish == Unpacked) picture.Unpack();
    if (wish == Packed || wish == Unpacked) return picture;
    // The copy is needed because Unpack empties `packed`.
    std::string kept = picture.packed;  // a twentieth of the pixels, which hardly anybody asks for
    picture.Unpack();
    picture.MakeLevels(wish == ColorLevels);
    picture.packed = std::move(kept);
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

void PictureFile::MakeLevels(bool isColor) {
    // Colours are multiplied by alpha before the halving, so that the hidden colour of transparent
    // pixels does not bleed into the smaller levels.
    if (isColor) std::ranges::transform(pixels, pixels.begin(), Multiplied);
    levels.push_back(std::exchange(pixels, {}));
    // Level 0 is the full picture: 4 by 2 is followed by 2 by 1 and 1 by 1. `width` and `height`
    // keep the full size.
    for (int columns = width, rows = height; columns > 1 || rows > 1;) {
        levels.push_back(Half(levels.back(), columns, rows));
        columns = Max(columns / 2, 1);
        rows = Max(rows / 2, 1);
    }
}

}  // namespace engine
