// Inside the picture room: what hides much of the world from a camera. The slide before it is drawn by the processor
// into a tiny picture of distances; things that lie wholly behind it need not be drawn.
#pragma once

#include "engine/picture/Mesh.h"
#include "engine/space/Float4.h"

#include <array>

namespace engine {

class Camera;

class Cover {
public:
    void Begin(const Camera& camera);
    void Add(const Mesh& mesh, const Matrix4& place);  // the fronts of its first submesh
    void Finish();                                     // after the last Add
    bool Hides(const Bounds& bounds) const;

    // What is drawn in the place of a mesh, from both sides and with fewer triangles. It must not hide more than that.
    static void SetSheet(const Mesh& mesh, Ref<Mesh> sheet);

private:
    static constexpr int Width = 56, Height = 96;  // rows are filled four cells at a time
    // x and y in cells, whose middles are whole numbers; then one by the distance before the camera.
    using Point = Float4;
    void Fill(Point a, Point b, Point c);

    Matrix4 toCells;                                // before the division by the distance
    bool isEmpty = true;                            // else the two below are filled
    std::array<float, Width * Height> near, cover;  // one by the distance; 0: nothing. Cover: of the furthest neighbour
    std::vector<Point> points;
};

}  // namespace engine
