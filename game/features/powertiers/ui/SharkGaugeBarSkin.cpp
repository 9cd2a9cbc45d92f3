#include "game/features/powertiers/ui/SharkGaugeBarSkin.h"

#include "engine/core/Time.h"
#include "engine/picture/Texture.h"
#include "game/features/powertiers/PowerTiersText.h"
#include "game/features/powertiers/ui/BuiltParts.h"

#include <random>

namespace flumeway {

using namespace engine;

FIELDS(SharkGaugeBarSkin)
FIELDS(PowerTierToastText, nameText, stateText, nameKey, nameFallback, stateKey, stateFallback)

namespace {

constexpr Color FillLightColor = Color::Hex(0xF7DB74), FillDarkColor = Color::Hex(0xEBBA2D);
constexpr Color TrackDarkColor = Color::Hex(0x3D2272), TrackLightColor = Color::Hex(0x5A2FA0);
constexpr float GlowLength = 1.6f, GlowThickness = 1.7f;  // in thicknesses of the bar
constexpr float GlowPivot = 0.72f;                        // share of the glow behind the edge

float GlowAlpha(float u, float v) {
    constexpr float Core = 0.5f / GlowThickness;
    const float off = Abs(v - 0.5f);
    const float row = off <= Core ? 1 : SmoothStep(0.55f, 0, (off - Core) / (0.5f - Core));
    const float column =
        u <= GlowPivot ? SmoothStep(0, 1, u / GlowPivot) : SmoothStep(1, 0, (u - GlowPivot) / (1 - GlowPivot));
    return row * Pow(column, 1.6f);
}

float DotAlpha(float u, float v) { return SmoothStep(0.45f, 0, 2 * Vector2(u - 0.5f, v - 0.5f).Length()); }

Texture& NewWhiteTexture(std::string name, int size, float (*alphaAt)(float u, float v)) {
    std::vector<Color32> pixels;
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x)
            pixels.push_back(
                {255, 255, 255,
                 uint8_t(Round(255 * alphaAt((float(x) + 0.5f) / float(size), (float(y) + 0.5f) / float(size))))});
    return Texture::Create(std::move(name), size, size, pixels);
}

RawImage& NewEdgeImage(std::string name, SceneObject& parent, Ref<Texture> texture) {
    RawImage& image =
        BuiltParts::NewRect(std::move(name), parent, {0, 0.5f}, {0, 0.5f}).Owner().AddComponent<RawImage>();
    image.SetTexture(texture);
    return image;
}

float NextShare(std::mt19937& chance) { return float(chance() >> 8) / float(1 << 24); }

}  // namespace

SharkGaugeBarSkin& SharkGaugeBarSkin::Create(SceneObject& bar, SceneObject& maskArea, Image& track, Image& fill) {
    SharkGaugeBarSkin& skin =
        BuiltParts::NewRect("SharkBarSkin", bar, {0, 0}, {1, 1}).Owner().AddComponent<SharkGaugeBarSkin>();
    skin._track = &track;
    skin._fill = &fill;
    skin.Build(maskArea);
    return skin;
}

void SharkGaugeBarSkin::Build(SceneObject& maskArea) {
    _trackColor = _track->GetColor();
    _fillColor = _fill->GetColor();
    _trackDark = &BuiltParts::NewImage("TrackDark", _track->Owner(), {0, 0.5f}, {1, 1}, TrackDarkColor);
    _trackDark->Owner().SetAsFirstSibling();
    _fillLight = &BuiltParts::NewImage("FillLight", _fill->Owner(), {0, 0.5f}, {1, 1}, FillLightColor);
    _glowTexture = &NewWhiteTexture("Shark bar glow", 64, GlowAlpha);
    _dotTexture = &NewWhiteTexture("Shark bar dot", 32, DotAlpha);
    _glow = &NewEdgeImage("Glow", Owner(), _glowTexture).GetRectTransform();
    _glow->SetPivot({GlowPivot, 0.5f});
    _dots = &BuiltParts::NewRect("Dots", maskArea);
    std::mt19937 chance(7);
    for (Dot& dot : dots) dot = {&NewEdgeImage("Dot", _dots->Owner(), _dotTexture), 1, 2 * Pi * NextShare(chance)};
    SetOn(false);
}

void SharkGaugeBarSkin::OnDestroy() {
    if (_dots) Destroy(&_dots->Owner());
    Destroy(_glowTexture);
    Destroy(_dotTexture);
}

void SharkGaugeBarSkin::SetOn(bool isOn) {
    _isOn = isOn;
    _track->SetColor(isOn ? TrackLightColor : _trackColor);
    _fill->SetColor(isOn ? FillDarkColor : _fillColor);
    _trackDark->Owner().SetActive(isOn);
    _fillLight->Owner().SetActive(isOn);
    if (!isOn) SetEdgeVisible(false);
}

void SharkGaugeBarSkin::SetEdgeVisible(bool isVisible) {
    _glow->Owner().SetActive(isVisible);
    _dots->Owner().SetActive(isVisible);
}

void SharkGaugeBarSkin::SetFill(float fill) {
    constexpr float EdgeMinFill = 0.01f, EdgeMaxFill = 0.995f;
    if (!_isOn) return;
    SetEdgeVisible(fill > EdgeMinFill && fill < EdgeMaxFill);
    FitToThickness();
    _glow->SetAnchors({fill, 0.5f}, {fill, 0.5f});
    _dots->SetAnchors({fill, 0.5f}, {fill, 0.5f});
}

// The dots gather near the edge, and grow fainter behind it.
void SharkGaugeBarSkin::FitToThickness() {
    constexpr float DotSpread = 2.2f, DotMinSize = 0.09f, DotMaxSize = 0.2f;
    const float thickness = RectTransform::Of(Owner())->Height();
    if (thickness <= 0 || Abs(thickness - _thickness) < 0.5f) return;
    _thickness = thickness;
    _glow->SetSizeDelta(Vector2(GlowLength, GlowThickness) * thickness);
    std::mt19937 chance(11);
    for (Dot& dot : dots) {
        const float behind = NextShare(chance), size = NextShare(chance), height = NextShare(chance);
        dot.image->GetRectTransform().SetSizeDelta(Vector2::One() * (thickness * Lerp(DotMinSize, DotMaxSize, size)));
        dot.image->GetRectTransform().SetAnchoredPosition(
            Vector2(-DotSpread * behind * behind, (height - 0.5f) * 0.7f) * thickness);
        dot.alpha = 1 - 0.75f * behind;
    }
}

void SharkGaugeBarSkin::OnFrame() {
    constexpr float TwinkleSpeed = 5;  // radians per second
    if (!_dots->Owner().IsActive()) return;
    for (const Dot& dot : dots)
        dot.image->SetAlpha(dot.alpha * (0.55f + 0.45f * Sin(float(Time::UnscaledNow()) * TwinkleSpeed + dot.phase)));
}

void PowerTierToastText::OnEnable() {
    nameText->SetText(PowerTiersText::Localize(nameKey, nameFallback));
    stateText->SetText(PowerTiersText::Localize(stateKey, stateFallback));
}

}  // namespace flumeway
