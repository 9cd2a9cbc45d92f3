// Ribbons that face the camera: lines through given points, and trails behind what moves.
#pragma once

#include "engine/picture/Renderer.h"

namespace engine {

class LineRenderer : public Renderer {
    COMPONENT_TYPE(LineRenderer, Renderer)

public:
    std::vector<Vector3> points;
    bool inWorld = true;  // else in the object's space
    bool loop = false;
    float widthMultiplier = 0.1f;
    Curve width;         // along the line, from 0 to 1; without keys: 1
    Gradient color;      // along the line; without keys: white
    float uvLength = 0;  // metres for one repetition of the texture; 0: once along the whole line

    Bounds WorldBounds() const override;

protected:
    void Draw(DrawList& list, const Camera& camera) override;
};

class TrailRenderer : public Renderer {
    COMPONENT_TYPE(TrailRenderer, Renderer)

public:
    float time = 1;  // seconds that a point stays
    float minimumDistance = 0.1f;
    float widthMultiplier = 0.3f;
    Curve width;  // from the newest end (0) to the oldest (1)
    Gradient color;
    bool emitting = true;
    bool unscaledTime = false;

    void Clear();
    int PointCount() const { return int(trail.size()); }
    Bounds WorldBounds() const override;

protected:
    void OnEnable() override;
    void OnDisable() override;
    void Draw(DrawList& list, const Camera& camera) override;

private:
    friend class Animation;
    struct Point {
        Vector3 position;
        float age = 0;
    };
    void Advance(float seconds);
    bool IsCorner(Vector3 next) const;
    std::vector<Point> trail;  // oldest first
};

}  // namespace engine
