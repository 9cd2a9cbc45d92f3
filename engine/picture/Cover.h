// Inside the picture room: what hides much of the world from a camera. The slide before it is drawn by the processor
// into a tiny picture of distances; things that lie wholly behind it need not be drawn.
#pragma once

#include "engine/picture/Mesh.h"

#include <array>

namespace engine {

class Camera;

class Cover {
public:
    void Begin(const Camera& camera);
    void Add(const Mesh& mesh, const Matrix4& place);  // the fronts of its first submesh
    void Finish();                                     // after the last Add
    bool Hides(const Bounds& bounds) const;

private:
    static constexpr int Width = 54, Height = 96;
    struct Point {
        float x, y, w;  // in cells, and the distance before the camera
    };
    Point Seen(Vector3 point) const;
    void Fill(Point a, Point b, Point c);

    Matrix4 toClip;
    Vector3 eye;
    bool isEmpty = true;
    std::array<float, Width * Height> near, cover;  // one by the distance; 0: nothing. Cover: of the furthest neighbour
    std::vector<Vector3> places;
    std::vector<Point> points;
};

}  // namespace engine
