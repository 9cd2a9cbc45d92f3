// Inside the picture room: the animation stage of a frame. Animators, particles and trails move on here, with or
// without a window.
#pragma once

namespace engine {

class Animation {
public:
    static void Run();  // in Loop::Animation

private:
    static void MoveAnimators();
    static void MoveParticles();
    static void MoveTrails();
};

}  // namespace engine
