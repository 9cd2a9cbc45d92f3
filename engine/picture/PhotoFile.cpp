#include "engine/picture/PhotoFile.h"

#include <stb/stb_image.h>

#include <algorithm>
#include <memory>
#include <stdexcept>

namespace engine {

PictureFile ReadPhoto(const std::string& path, int longest) {
    constexpr int64_t MostPixels = 100'000'000;
    int width = 0, height = 0, channels = 0;
    if (!stbi_info(path.c_str(), &width, &height, &channels) || int64_t(width) * height > MostPixels)
        throw std::runtime_error(path + " is no picture that can be read");
    const std::unique_ptr<stbi_uc, decltype(&stbi_image_free)> bytes(
        stbi_load(path.c_str(), &width, &height, &channels, 4), &stbi_image_free);
    if (!bytes) throw std::runtime_error(path + ": " + stbi_failure_reason());

    PictureFile picture;
    const double scale = std::min(1.0, double(longest) / std::max(width, height));
    picture.width = std::max(1, int(width * scale));
    picture.height = std::max(1, int(height * scale));
    picture.pixels.resize(size_t(picture.width) * size_t(picture.height));
    // Each pixel is the mean of those that it stands for; rows begin at the bottom.
    for (int y = 0; y < picture.height; ++y) {
        const int fromRow = int(int64_t(y) * height / picture.height),
                  toRow = std::max(fromRow + 1, int(int64_t(y + 1) * height / picture.height));
        for (int x = 0; x < picture.width; ++x) {
            const int from = int(int64_t(x) * width / picture.width),
                      to = std::max(from + 1, int(int64_t(x + 1) * width / picture.width));
            uint32_t sum[4] = {};
            for (int row = fromRow; row < toRow; ++row)
                for (int column = from; column < to; ++column)
                    for (int i = 0; i < 4; ++i)
                        sum[i] += bytes.get()[(size_t(row) * size_t(width) + size_t(column)) * 4 + size_t(i)];
            const uint32_t count = uint32_t((toRow - fromRow) * (to - from));
            picture.pixels[size_t(picture.height - 1 - y) * size_t(picture.width) + size_t(x)] = Color32(
                uint8_t(sum[0] / count), uint8_t(sum[1] / count), uint8_t(sum[2] / count), uint8_t(sum[3] / count));
        }
    }
    return picture;
}

}  // namespace engine
