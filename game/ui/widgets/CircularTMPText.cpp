/*
 * Bends a label by rewriting the corners of its letters after they are built. Enabling marks the
 * text dirty, the next late frame forces a rebuild, and its event leads to Warp, as does that of
 * any later rebuild.
 */
#include "game/ui/widgets/CircularTMPText.h"

namespace flumeway {

using namespace engine;

FIELDS(CircularTMPText, _radius, _startAngle, _arcDegrees)

void CircularTMPText::OnEnable() {
    _text = GetComponent<Label>();
    Listen(Label::TextChanged(), &CircularTMPText::OnTextChanged);
    _isDirty = true;
}

// The label tells when it has built its letters anew, and they are bent then: once, from the straight line.
void CircularTMPText::OnLateFrame() {
    if (_text && std::exchange(_isDirty, false)) _text->ForceMeshUpdate();
}

void CircularTMPText::OnTextChanged(Label& label) {
    // The event is shared by all labels.
    if (&label == _text.Get()) Warp();
}

// Radians for one unit of straight text. An arc of 90 degrees over letters from -50 to 50 gives
// 1.571 / 100, about 0.0157. Without an arc or any width it is 1 / radius, which Warp has checked
// to be above 0.
float CircularTMPText::RadiansPerUnit(std::span<const TextCharacter> characters) const {
    float left = Infinity, right = -Infinity;
    for (const TextCharacter& character : characters) {
        if (!character.isVisible) continue;
        left = Min(left, character.corners[0].x);
        right = Max(right, character.corners[2].x);
    }
    return _arcDegrees > 0 && right > left ? _arcDegrees * DegreesToRadians / (right - left) : 1 / _radius;
}

void CircularTMPText::Warp() {
    const std::span<TextCharacter> characters = _text->Characters();
    if (characters.empty() || _radius <= 0) return;
    const float perUnit = RadiansPerUnit(characters);
    for (TextCharacter& character : characters) {
        if (!character.isVisible) continue;
        const float middle = (character.corners[0].x + character.corners[2].x) / 2;
        const float angle = _startAngle * DegreesToRadians + perUnit * middle, sine = Sin(angle), cosine = Cos(angle);
        for (Vector3& corner : character.corners) {
            // Both are read before the corner is overwritten. With radius 150 and baseline 0, a
            // corner 5 right of the middle and 10 up lands at (5, 160) for angle 0 and at (160,
            // -5) for 90 degrees.
            const float along = corner.x - middle, out = _radius + corner.y - character.baseline;
            corner = {out * sine + along * cosine, out * cosine - along * sine, corner.z};
        }
    }
    _text->UpdateVertices();
}

}  // namespace flumeway
