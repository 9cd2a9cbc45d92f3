// The heaviest frames of a stretch of play, and what was drawn in them. While a tally runs every frame is drawn, also
// in runs that otherwise draw only for pictures. With GALLIUM_NOOP=1 the driver paints nothing: a whole race takes
// seconds, and the times are our own.
#pragma once

#include "engine/data/Json.h"

namespace engine {

class Mesh;
class ShaderProgram;

class DrawingTally {
public:
    static void Begin();  // forgets the last one
    static void End();
    static bool IsRunning();

    // "frames"; the most "drawCalls" and "triangles" of any; "medianMs", "slowMs" (of 99 in 100) and "longestMs" of the
    // main thread's work; "allocatingFrames"; "mostCalls" and "mostTriangles": second and content of those two frames.
    static Json Report();

private:
    friend class DrawList;
    friend class Drawing;
    static void AddCall(const ShaderProgram& program, const Mesh* mesh, int triangles);
    static void EndFrame();
};

}  // namespace engine
