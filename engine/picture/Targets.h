// Inside the picture room: where cameras draw, the screen (null) or a render texture.
//
// Phones' chips draw a picture in small tiles that they keep to themselves, and moving a whole one to memory or back is
// what costs them most. So each target is begun by clearing it, has smooth edges only where the samples can stay on the
// chip, and drops what nobody asks for afterwards.
#pragma once

#include "engine/picture/Texture.h"

#include <optional>

namespace engine {

class Targets {
public:
    static void SetSamples(std::optional<int> samples);  // of the screen; none: by the quality level
    static void SetSmooth(bool smooth);                  // the screen, where quality and device allow it too
    static void Bind(RenderTexture* wanted);
    static void ClearAll();  // of what is bound
    static void Clear(const Rect& rect, bool color, bool depth, Color value);
    static void Finish(RenderTexture& target);  // brings what was drawn to the texture
    // From now on the window itself is drawn on. Gives what the cameras have drawn apart from it; null: it's there.
    static Texture* BeginWindow();
    static void EndWindow();
};

}  // namespace engine
