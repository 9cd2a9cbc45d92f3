// Inside the picture room: where cameras draw, the screen (null) or a render texture.
#pragma once

#include "engine/picture/Texture.h"

#include <optional>

namespace engine {

class Targets {
public:
    static void SetSamples(std::optional<int> samples);  // of the screen; none: by the quality level
    static void SetSmooth(bool smooth);                  // the screen, where quality and device allow it too
    static void Bind(RenderTexture* target);
    static void Clear(const Rect& rect, bool color, bool depth, Color value);
    static void Finish(RenderTexture* target);  // brings what was drawn to the texture, or to the window
};

}  // namespace engine
