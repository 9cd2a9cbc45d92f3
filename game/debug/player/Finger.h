// A thumb on the screen. It reports to the input as a device does, is no quicker than a real one, and takes a new grip
// when it comes to the screen's edge.
#pragma once

#include "engine/core/Maths.h"

namespace flumeway {

class Finger {
public:
    static constexpr float TopSpeed = 2.5f;  // widths of the screen per second

    // Once a frame. `way` is in widths of the screen, to the right; the result is how far it really moved.
    float Drag(float way, float seconds);
    void PullDown(bool isPulling) { wantedDepth = isPulling ? FullPull : 0; }  // with the next drags: a dive
    void Lift();

private:
    static constexpr float FullPull = 0.2f;  // widths of the screen
    engine::Vector2 PixelsAt(float x) const;

    bool isDown = false;
    float across = 0.5f;  // of the screen's width
    float depth = 0;      // below where it came down, in widths of the screen
    float wantedDepth = 0;
};

}  // namespace flumeway
