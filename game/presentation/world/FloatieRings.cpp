/*
 * Feeds a ring effect around a floatie to the shaders, once per late frame. Follow tracks the
 * target's movement and the fade, and Send then packs that state with the authored fields into
 * global values. As these are global, there is room for one ring centre at a time.
 */
#include "game/presentation/world/FloatieRings.h"

#include "engine/core/Time.h"
#include "engine/picture/Renderer.h"
#include "game/meta/shop/menu/MainMenuPreviewManager.h"

namespace flumeway {

using namespace engine;

FIELDS(FloatieRings, target, autoTargetFloatie, previewManager, radiusFromTarget, radius, radiusScale, ringCount,
       frequency, travel, width, startDistance, noiseScale, noiseDistortion, fadeIn, delay, color, opacity, threshold,
       softness, noiseBreakup, noiseScroll)

void FloatieRings::OnCreate() {
    if (!previewManager) previewManager = FindAbove<MainMenuPreviewManager>();
}

void FloatieRings::OnLateFrame() {
    if (autoTargetFloatie && previewManager) target = previewManager->CurrentFloatie();
    if (!target) return Stop();
    const Vector2 at{target->Position().x, target->Position().z};
    Follow(at);
    Send(at);
}

void FloatieRings::Follow(Vector2 at) {
    // The radius is measured only when the target changes, so later growth goes unnoticed.
    // Resetting the position keeps the jump to the new target from counting as movement.
    if (target != m_trackedTarget) {
        m_trackedTarget = target;
        m_measuredRadius = MeasureRadius();
        m_lastPosition = at;
        m_stillTime = 0;
    }
    if (!m_active) {
        ShaderValues::SetKeyword(KeywordName, true);
        m_active = true;
        m_lastPosition = at;
        m_stillTime = m_intensity = 0;
    }
    const float delta = Time::Delta();
    // The test for delta prevents a division by zero while time stands still; such a frame counts
    // as still but adds no time.
    const bool isMoving = delta > 0 && (at - m_lastPosition).Length() / delta >= MovingSpeed;
    m_stillTime = isMoving ? 0 : m_stillTime + delta;
    m_intensity = MoveTowards(m_intensity, 1, FadeSpeed * delta);
    m_lastPosition = at;
}

void FloatieRings::Send(Vector2 at) const {
    // The lower bound matters because r is a divisor below.
    const float r =
        Max((radiusFromTarget && m_measuredRadius > 0 ? m_measuredRadius : radius) * radiusScale, MinRadius);
    // With r 2, startDistance 1, travel 2 and width 0.5 this is 7.
    const float outer = r * (startDistance + travel + width);
    PropertyBlock& values = ShaderValues::Global();
    values.SetVector("_FloatieRingsCenter", {at.x, at.y, outer * outer, m_intensity * opacity});
    values.SetVector("_FloatieRingsPulse", {frequency, r * travel, 1 / (r * width), float(ringCount)});
    // The third value stays negative until the target has been still for longer than the delay.
    values.SetVector("_FloatieRingsShape", {r * startDistance, 1 / fadeIn, m_stillTime - delay, 1 / float(ringCount)});
    values.SetVector("_FloatieRingsNoise", {noiseScale / r, r * noiseDistortion, noiseBreakup, noiseScroll});
    values.SetVector("_FloatieRingsEdge",
                     {threshold - softness, 1 / Max(softness * 2, 1e-4f), outer + r * noiseDistortion * 0.5f, 0});
    values.SetColor("_FloatieRingsColor", color);
}

float FloatieRings::MeasureRadius() const {
    const Object character = previewManager ? previewManager->CurrentCharacter() : nullptr;
    std::optional<Bounds> bounds;
    for (const Ref<Renderer>& renderer : target->FindAllBelow<Renderer>()) {
        // The character is skipped, so that the rings fit the floatie and not its rider.
        if (!renderer->DrawnMesh() || (character && renderer->Owner().IsBelow(*character))) continue;
        if (bounds) bounds->Encapsulate(renderer->WorldBounds());
        else bounds = renderer->WorldBounds();
    }
    // Zero makes Send fall back to the authored radius.
    return bounds ? Max(bounds->extents.x, bounds->extents.z) : 0;
}

void FloatieRings::Stop() {
    // Repeated calls without a target end here, so the globals are cleared once.
    if (!std::exchange(m_active, false)) return;
    ShaderValues::SetKeyword(KeywordName, false);
    ShaderValues::Global().SetVector("_FloatieRingsCenter", {});
}

}  // namespace flumeway
