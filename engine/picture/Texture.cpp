#include "engine/picture/Texture.h"

#include "engine/core/Log.h"
#include "engine/core/Static.h"
#include "engine/picture/Uploads.h"

#include <png.h>

#include <cstring>
#include <stdexcept>

namespace engine {

FIELDS(TextureSettings, wrap, filter, mipmaps, isColor)
FIELDS(Texture)
FIELDS(RenderTexture)

Texture::Texture() = default;
Texture::~Texture() = default;

namespace {

Static<Ref<Texture>> white;

void Prepare(Texture& texture, std::string name) { texture.SetName(std::move(name)); }

}  // namespace

Texture& Texture::Create(std::string name, int width, int height, std::span<const Color32> pixels,
                         const TextureSettings& settings) {
    auto* const texture = new Texture;
    Prepare(*texture, std::move(name));
    texture->settings = settings;
    texture->Resize(width, height);
    std::copy_n(pixels.begin(), Min(pixels.size(), texture->pixels.size()), texture->pixels.begin());
    return *texture;
}

Texture& Texture::Create(std::string name, PictureFile picture, const TextureSettings& settings) {
    auto* const texture = new Texture;
    Prepare(*texture, std::move(name));
    texture->settings = settings;
    texture->width = picture.width;
    texture->height = picture.height;
    texture->pixels = std::move(picture.pixels);
    texture->packed = std::move(picture.packed);
    texture->levels = std::move(picture.levels);
    return *texture;
}

Texture* Texture::FromPng(std::string name, std::span<const uint8_t> file, const TextureSettings& settings) {
    try {
        PictureFile picture = PictureFile::Read(std::string(file.begin(), file.end()), PictureFile::Unpacked);
        return &Create(std::move(name), std::move(picture), settings);
    } catch (const std::exception& error) {
        Log::Error("the picture '{0}' cannot be read: {1}", name, error.what());
        return nullptr;
    }
}

std::span<const Color32> Texture::Pixels() const {
    if (packed.empty()) return pixels;
    PictureFile picture{.width = width, .height = height, .packed = std::exchange(packed, {})};
    try {
        picture.Unpack();
    } catch (const std::exception& error) { Log::Error("the picture '{0}' cannot be read: {1}", Name(), error.what()); }
    pixels = std::move(picture.pixels);
    return pixels;
}

Texture& Texture::White() {
    if (!*white) {
        const Color32 pixel;
        *white = &Create("White", 1, 1, {&pixel, 1});
    }
    return **white;
}

std::span<Color32> Texture::Edit(int x, int y, int columns, int rows) {
    Pixels();
    levels.clear();
    if (uploaded) {
        uploaded->left = Min(uploaded->left, Max(x, 0));
        uploaded->bottom = Min(uploaded->bottom, Max(y, 0));
        uploaded->right = Max(uploaded->right, Min(x + columns, width));
        uploaded->top = Max(uploaded->top, Min(y + rows, height));
    }
    return pixels;
}

void Texture::Resize(int newWidth, int newHeight) {
    packed.clear();
    levels.clear();
    width = Clamp(newWidth, 1, 8192);
    height = Clamp(newHeight, 1, 8192);
    if (!dynamic_cast<RenderTexture*>(this)) pixels.assign(size_t(width) * size_t(height), Color32(0, 0, 0, 0));
    else pixels.clear();
}

std::vector<Color32> Texture::Resampled(int columns, int rows) const {
    std::vector<Color32> result(size_t(Max(columns, 0)) * size_t(Max(rows, 0)), Color32(0, 0, 0, 0));
    if (Pixels().empty()) return result;
    // The average of the area that each new pixel covers, at least one pixel wide.
    for (int y = 0; y < rows; ++y) {
        const int bottom = y * height / rows, top = Max((y + 1) * height / rows, bottom + 1);
        for (int x = 0; x < columns; ++x) {
            const int left = x * width / columns, right = Max((x + 1) * width / columns, left + 1);
            int sum[4] = {};
            for (int v = bottom; v < top; ++v)
                for (int u = left; u < right; ++u) {
                    const Color32 c = pixels[size_t(v) * size_t(width) + size_t(u)];
                    sum[0] += c.r * c.a, sum[1] += c.g * c.a, sum[2] += c.b * c.a, sum[3] += c.a;
                }
            const int count = (top - bottom) * (right - left), weight = Max(sum[3], 1);
            result[size_t(y) * size_t(columns) + size_t(x)] = {sum[0] / weight, sum[1] / weight, sum[2] / weight,
                                                               sum[3] / count};
        }
    }
    return result;
}

Texture::Uploaded& Texture::OnDevice() const {
    if (!uploaded) uploaded = std::make_unique<Uploaded>();
    uploaded->Refresh(*this);
    return *uploaded;
}

std::vector<uint8_t> Texture::ToPng() const { return EncodePng(Pixels(), width, height); }

RenderTexture& RenderTexture::Create(std::string name, int width, int height, int samples) {
    auto* const texture = new RenderTexture;
    Prepare(*texture, std::move(name));
    texture->samples = Clamp(samples, 0, 8);
    texture->Resize(width, height);
    return *texture;
}

std::vector<uint8_t> EncodePng(std::span<const Color32> pixels, int width, int height) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = png_uint_32(width);
    image.height = png_uint_32(height);
    image.format = PNG_FORMAT_RGBA;
    if (pixels.size() < size_t(width) * size_t(height)) return {};
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
    std::vector<uint8_t> file(size);
    if (!png_image_write_to_memory(&image, file.data(), &size, 0, pixels.data(), -width * 4, nullptr)) {
        Log::Error("a picture cannot be written: {0}", image.message);
        return {};
    }
    file.resize(size);
    return file;
}

}  // namespace engine
