// The visible slide: a shell with round lips round the surface that riders use, and the ribbon of water on it.
// The inner wall has exactly the given points, so nobody floats or sinks.
//
// What the shaders "slide" and "water" read: uv.x goes across, from -1 at the left rim (of the water: shore) to 1
// at the right one; beyond 1 lies the lip, beyond 2 the outside. uv.y is metres along the slide. Colour: tint of the
// lane; alpha: how open to light, and of water how far its web lies aside, see AlphaOfWeb.
#pragma once

#include "engine/picture/Mesh.h"

#include <span>
#include <vector>

namespace engine {

struct SlideRing {
    Vector3 position, right, up;
    float distance = 0;  // along the slide
    float size = 1;      // multiplies the section
    float bend = 0;      // -1 to 1: how far the water climbs the right wall
    float height = 1;    // multiplies the section's heights once more
};

// Where slides share their water, its pattern must not begin anew with each: it lies so many half widths of the water to
// the right, 1.5 at most. Slides of their own have 0.
inline uint8_t AlphaOfWeb(float aside) { return uint8_t(Clamp(RoundToInt(aside * 80), -127, 127) + 127); }

enum class SlideDetail { Near, Far, Distant, Remote };  // for up to 70, 250 and 850 metres, and beyond

struct SlideLook {
    float lip = 0.26f;        // radius
    float thickness = 0.34f;  // of the wall
    float reach = 2.2f;       // how far walls shade each other
    float waterFrom = 0.70f;  // half width of the water, as a share of the way from the middle to the rim
    float waterLift = 0.07f;
    int waterColumns = 12;  // a multiple of 3
    bool closedEnds = true;
    SlideDetail detail = SlideDetail::Near;
    Color32 tint;
    bool operator==(const SlideLook&) const = default;

    // Where the water's middle (0) and shores (-1, 1) lie, as a share of the way from the middle to the rim.
    float WaterAt(float u, float bend) const { return u * waterFrom + bend * (1 - waterFrom) * 0.8f; }
};

// Leaves out rings where a slide hardly turns.
void ThinOut(std::vector<SlideRing>& rings, SlideDetail detail);
// A box for all that lies along these rings. Wall and water stretch to it by two corners that no triangle uses: with
// equal boxes they change their detail in the same picture, and neither shows through the other.
Bounds BoxAlong(std::span<const SlideRing> rings, std::span<const Vector2> section);
void StretchTo(const Bounds& box, MeshData& data);
// Lets it show the coarser one from afar.
void SetFarSlide(Mesh& mesh, Mesh& coarser, SlideDetail detail, const Bounds& box);

// `section`: the inner wall from the left rim to the right one, x to the right and y up.
void BuildSlideShell(std::span<const SlideRing> rings, std::span<const Vector2> section, const SlideLook& look,
                     MeshData& into);
// Two submeshes, the middle and the edges; one material with the shader "water" draws both. Coarser water is one.
void BuildSlideWater(std::span<const SlideRing> rings, std::span<const Vector2> section, const SlideLook& look,
                     MeshData& into);

// What a slide surely hides, for Cover::SetSheet: the middle of its wall, with so few triangles that it just stays
// within the wall.
void BuildSlideCover(std::vector<SlideRing> rings, std::span<const Vector2> section, const SlideLook& look,
                     MeshData& into);

// A joint round the outside, from the first ring to the last, in the colour of the lips.
void BuildSlideCollar(std::span<const SlideRing> rings, std::span<const Vector2> section, const SlideLook& look,
                      MeshData& into);

}  // namespace engine
