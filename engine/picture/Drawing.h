// Inside the picture room: the picture stage of a frame. It asks what each camera could see, draws that
// where there is a window, and tells renderers whether they are in view.
#pragma once

#include "engine/picture/Camera.h"
#include "engine/picture/DrawList.h"
#include "engine/picture/Renderer.h"

namespace engine {

class Drawing {
public:
    static void DrawFrame();              // in Loop::Picture
    static void DrawNow(Camera& camera);  // and the stack on it

    static void DrawAgain(Renderer& renderer, int submesh, Material& material);

    // What every shader knows of a frame: the block Frame in content/shaders/common.glsl.
    struct FrameValues {
        Matrix4 toClip;
        Vector4 eye;  // and the time in seconds
        Vector4 right, up, forward;  // of the camera; right and up as long as half the picture at distance 1
        Vector4 screen;  // pixels, and one by them
        Vector4 toSun, sun, shade, bounce, ambient;
        Vector4 rim, glint;      // w of rim: how strong
        Vector4 fog, fogRange;   // w of fog: the most of it; start, 1 / (end - start)
        Vector4 skyLow, skyMiddle, skyTop, glow, glowAt, disc;  // w: of glowAt the disc's radius, of disc how bright stars are
        Vector4 seaNear, seaMiddle, seaFar, seaLine, lagoon;
        Vector4 cloudLight, cloudShade;  // w of cloudLight: lamps
    };

private:
    static void See(Camera& camera);
    static void Collect(Camera& camera, DrawList& list);
    static void DrawCamera(Camera& camera, bool overOthers);
    static void TellVisibility();
    static inline const Camera* decalCamera = nullptr;  // while decals are collected
};

}  // namespace engine
