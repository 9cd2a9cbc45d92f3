// Pictures for materials and the interface. Rows begin at the bottom. Their pixels stay readable, so a
// lost graphics context is filled again; without a window they are just pixels.
#pragma once

#include "engine/core/Maths.h"
#include "engine/picture/PictureFile.h"

#include <span>
#include <string>
#include <vector>

namespace engine {

enum class TextureWrap { Repeat, Clamp };
enum class TextureFilter { Smooth, Nearest };
ENUM_NAMES(TextureWrap, Repeat, Clamp)
ENUM_NAMES(TextureFilter, Smooth, Nearest)

struct TextureSettings {
    TextureWrap wrap = TextureWrap::Clamp;
    TextureFilter filter = TextureFilter::Smooth;
    bool mipmaps = false;
    bool isColor = true;  // false for masks, noise and distances: alpha doesn't weigh their other channels
    static const FieldTable& Fields();
};

class Texture : public Object {
    OBJECT_TYPE(Texture, Object)

public:
    static Texture& Create(std::string name, PictureFile picture, const TextureSettings& settings = {});
    static Texture& Create(std::string name, int width, int height, std::span<const Color32> pixels = {},
                           const TextureSettings& settings = {});
    // Pictures that stand below content/ are assets: Assets::Get<Texture>("pictures/coin").
    static Texture* FromPng(std::string name, std::span<const uint8_t> file,
                            const TextureSettings& settings = {});  // null: broken
    static Texture& White();                                        // one white pixel
    ~Texture() override;

    int Width() const { return width; }
    int Height() const { return height; }
    Vector2 Size() const { return {float(width), float(height)}; }
    const TextureSettings& Settings() const { return settings; }

    std::span<const Color32> Pixels() const;
    std::span<Color32> Edit() { return Edit(0, 0, width, height); }
    std::span<Color32> Edit(int x, int y, int columns, int rows);  // all pixels; only that part is sent anew
    void Resize(int width, int height);                            // clears it
    std::vector<Color32> Resampled(int columns, int rows) const;
    std::vector<uint8_t> ToPng() const;

    struct Uploaded;
    Uploaded& OnDevice() const;

protected:
    Texture();
    int width = 0, height = 0;
    TextureSettings settings;
    mutable std::vector<Color32> pixels;               // empty for render textures until they are read
    mutable std::string packed;                        // until somebody asks for the pixels
    mutable std::vector<std::vector<Color32>> levels;  // ready for the device, until it has them
    mutable std::unique_ptr<Uploaded> uploaded;
};

// What a camera draws into, instead of the screen. Without a graphics device it stays clear.
class RenderTexture : public Texture {
    OBJECT_TYPE(RenderTexture, Texture)

public:
    static RenderTexture& Create(std::string name, int width, int height, int samples = 4);
    int Samples() const { return samples; }
    void Read();  // brings its pixels here, for Pixels and ToPng; slow

private:
    int samples = 4;
};

std::vector<uint8_t> EncodePng(std::span<const Color32> pixels, int width, int height);  // rows from the bottom

}  // namespace engine
