// Inside the picture room: keeps what a camera draws of the scene within what a phone can do. Where a view holds too
// much, things take their coarser meshes earlier, the furthest first.
#pragma once

namespace engine {

class TriangleBudget {
public:
    float DetailAt(float metres) const;  // multiplies the detail of a thing so far away
    bool Accepts(int triangles);         // false: too many; the view must be collected again, now with less detail

private:
    float strain = 0;  // 0: all detail
    double lastAsked = 0;
};

}  // namespace engine
