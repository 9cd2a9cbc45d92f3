// Inside the picture room: the picture stage of a frame. It asks what each camera could see, draws that
// where there is a window, and tells renderers whether they are in view.
#pragma once

#include "engine/core/Event.h"
#include "engine/picture/Handed.h"
#include "engine/picture/Renderer.h"

namespace engine {

class Drawing {
public:
    static void DrawFrame();                                                     // in Loop::Picture
    static void DrawNow(Camera& camera);                                         // and the stack on it
    static void DrawAgain(Renderer& renderer, int submesh, Material& material);  // within BeforeBlended

    static Event<>& AboutToRender();
    static Event<>& Rendered();
    static Event<Camera&>& BeforeBlended();
    static Handed& HandedOver();
    static DrawList& OverScreen();  // drawn last, in pixels
    static void CoverScreen();      // in this frame
    static void Count(const DrawList& list);
    static const FrameTimings& Timings();
    static uint64_t FrameNumber();

private:
    static void DrawAll(const std::vector<Ref<Camera>>& cameras);  // in this order, then what lies over the screen
    static void See(Camera& camera);
    static void SeeWithStack(Camera& camera);
    static void Collect(Camera& camera, DrawList& list, bool overOthers);
    static void DrawCamera(Camera& camera, bool overOthers);
    static void DrawDecals(Camera& camera);
    static void NoteTimings(double start, double drawn, double shown, bool isDrawn);
    static void TellVisibility();
    static inline const Camera* decalCamera = nullptr;  // while decals are collected
};

}  // namespace engine
