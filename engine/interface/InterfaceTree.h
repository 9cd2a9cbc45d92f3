// Inside the interface: all that is drawn, in order, and what pointers hit. Game code never includes this.
#pragma once

#include "engine/interface/Canvas.h"

namespace engine {

class Graphic;

class InterfaceTree {
public:
    static void Changed();       // objects or components came, went, or changed their order
    static void FollowScreen();  // root canvases take a new screen size, camera or scale
    static void RootsChanged();
    static void Add(Canvas& canvas);

    // Through the camera of a root canvas; without one, screen pixels are the world's units.
    static Ray ScreenRay(const Ref<Canvas>& root, Vector2 screen);
    static Vector2 WorldToScreen(const Ref<Canvas>& root, Vector3 world);
};

}  // namespace engine
