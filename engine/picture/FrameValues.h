// Inside the picture room: what every shader knows of a frame, the block Frame in content/shaders/common.glsl.
#pragma once

#include "engine/core/Maths.h"

namespace engine {

class Camera;

struct FrameValues {
    Matrix4 toClip;
    Vector4 eye;                 // and the time in seconds
    Vector4 right, up, forward;  // of the camera; right and up as long as half the picture at distance 1; sea level
    Vector4 screen;              // pixels, and one by them
    Vector4 toSun, sun, shade, bounce, ambient;
    Vector4 rim, glint;     // w of rim: how strong
    Vector4 fog, fogRange;  // w of fog: the most of it; start, 1 / (end - start), sight
    Vector4 skyLow, skyMiddle, skyTop, glow, glowAt,
        disc;  // w: of glowAt the disc's radius, of disc how bright stars are
    Vector4 seaNear, seaMiddle, seaFar, seaLine, lagoon;
    Vector4 cloudLight, cloudShade;  // w of cloudLight: lamps

    // To the device, for all that is drawn from now on: the world as a camera sees it, or pixels from the lower left.
    static void Send(const Camera& camera);
    static void SendFlat(Vector2 size);
};

}  // namespace engine
