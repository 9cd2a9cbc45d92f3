/*
 * Builds a small scene with tubes, a rider, a shark and a camera, and runs it as a loop of ride,
 * shark and exit. Show creates everything under one root, and that root is also the sign that the
 * preview is showing. The rider stays in place while OnFrame moves the tubes past and steps the
 * phases; OnLateFrame then puts the character on the shark or lets it hop off. SetValues and
 * SetForm may come before Show, which uses what they stored, or during the ride, which they then
 * change.
 */
#include "game/features/powertiers/ui/SharkRidePreview.h"

#include "engine/core/FormatCulture.h"
#include "engine/core/Time.h"
#include "engine/picture/Animator.h"
#include "engine/picture/Camera.h"
#include "engine/picture/ParticleSystem.h"
#include "engine/picture/Renderer.h"
#include "engine/picture/Texture.h"
#include "engine/space/Collider.h"
#include "engine/space/SlideGenerator.h"
#include "game/features/powertiers/PowerTiersText.h"
#include "game/features/powerups/rider/SharkPassenger.h"
#include "game/meta/cards/CardManager.h"
#include "game/race/track/TubeSceneController.h"

namespace flumeway {

using namespace engine;

FIELDS(SharkRidePreview, rideImage, sharkTemplate, tubeTemplate, barRoot, barFill, label)

namespace {
constexpr int SharkPreviewLayer = 23;
constexpr float ExitSeconds = 0.6f;
}  // namespace

void SharkRidePreview::Show() {
    constexpr Vector3 RigPosition{5000, -500, 5000};
    // Clears an earlier scene, so that a second Show doesn't leave two.
    Hide();
    _labelFormat = PowerTiersText::GetRideLabelFormat();
    _root = &SceneObject::Create("SharkRidePreview");
    _root->SetPosition(RigPosition);
    SceneObject& rider = SceneObject::Create("Rider", _root.Get());
    rider.SetLocalPosition({0, BuildTubes(), 0});
    BuildRider(rider);
    BuildCamera(rider.Position());
    // Needs the whole tree in place, as it sets layers and clocks on everything below the root.
    Dress();
    StartPhase(SharkRidePhase::Ride);
}

void SharkRidePreview::Hide() {
    // The image lets go of the texture before it is destroyed.
    if (rideImage) rideImage->SetTexture(nullptr);
    Destroy(_root);
    Destroy(_texture);
    HideBar();
}

float SharkRidePreview::BuildTubes() {
    for (Ref<SceneObject>& tube : _tubes) {
        tube = &Copy(*tubeTemplate, _root.Get());
        if (const Ref<TubeSceneController> segment = tube->GetComponent<TubeSceneController>())
            segment->Initialize(TubeType::Normal, true);
        // The tubes are only looked at here, so nothing should collide with them.
        for (const Ref<Collider>& collider : tube->FindAllBelow<Collider>(true)) Destroy(collider);
    }

    std::optional<Bounds> all;
    for (const Ref<Renderer>& renderer : _tubes[0]->FindAllBelow<Renderer>(true)) {
        if (all) all->Encapsulate(renderer->WorldBounds());
        else all = renderer->WorldBounds();
    }
    constexpr float WaterOverlap = 0.1f;  // metres: water reaches beyond its slide, into the next ones
    // If the bounds are missing or too flat to be a tube, the length stays as it was, 20 at first.
    if (all && all->Size().z > 1) _tubeLength = all->Size().z - WaterOverlap;
    // One tube lies behind the rider and the rest ahead: with length 20 they start at -20, 0, 20,
    // 40, 60 and 80.
    for (size_t i = 0; i < _tubes.size(); ++i) _tubes[i]->SetLocalPosition({0, 0, _tubeLength * (float(i) - 1)});
    const SlideSection section = _tubes[0]->FindBelow<SlideGenerator>(true)->Section();
    float floor = 0;  // on which riders ride; the water's box reaches down to the slide's underside
    // The lowest point of the slide's section, at most 0, becomes the rider's height.
    for (size_t i = 0; i < section.scaled.size(); ++i) floor = Min(floor, section.scaled[i].y + section.fixed[i].y);
    return floor;
}

void SharkRidePreview::BuildRider(SceneObject& rider) {
    const CardManager& cards = *CardManager::Instance();
    _character = &SharkPassenger::CopyOf(*cards.GetSelectedModel(CardType::Character), &rider);
    if (const Ref<SceneObject> floatie = cards.GetSelectedModel(CardType::Floatie))
        _floatie = &SharkPassenger::CopyOfRing(*floatie, *_character);
    _character->SetActive(true);
    _shark = &Copy(*sharkTemplate, &rider);
    _anchor = _shark->FindBelow(SharkPassenger::RiderAnchorName);
}

void SharkRidePreview::BuildCamera(Vector3 rider) {
    constexpr Color SkyColor{0.55f, 0.82f, 0.98f};
    constexpr Vector3 CameraOffset{0, 3.3f, -7}, CameraTarget{0, 0.4f, 5};  // from the rider
    constexpr float CameraFieldOfView = 50;
    constexpr int TextureHeight = 640;
    const Vector2 size = rideImage->GetRectTransform().Size();
    // Gives the texture the shape of the image: 300 by 400 makes it 480 wide. An image without a
    // height yet gets a square one.
    const int width = size.y > 1 ? int(Round(TextureHeight * size.x / size.y)) : TextureHeight;
    _texture = &RenderTexture::Create("SharkRidePreview", Clamp(width, 256, 1024), TextureHeight);
    rideImage->SetTexture(_texture);

    Camera& camera = SceneObject::Create("Camera", _root.Get()).AddComponent<Camera>();
    camera.Owner().SetPosition(rider + CameraOffset);
    camera.Owner().LookAt(rider + CameraTarget);
    camera.fieldOfView = CameraFieldOfView;
    camera.nearPlane = 0.1f;
    camera.farPlane = 300;
    camera.depth = -10;
    camera.clear = CameraClear::Color;
    camera.backgroundColor = SkyColor;
    camera.cullingMask = LayerMask{1u << SharkPreviewLayer};
    camera.target = _texture;
}

void SharkRidePreview::SetForm(SharkForm form, const SharkFormVisual::Regalia& regalia) {
    _regalia = regalia;
    // Rebuilds the look just for a change of form. A new regalia with the same form waits for the
    // next dressing.
    if (std::exchange(_form, form) != form && IsShowing()) Dress();
}

void SharkRidePreview::Dress() {
    SharkFormVisual::Apply(*_shark, _form, _regalia);
    // After Apply, so that parts it may add are on the layer too; the camera draws no other.
    _root->SetLayerOfTree(SharkPreviewLayer);
    for (const Ref<Animator>& animator : _root->FindAllBelow<Animator>(true))
        animator->unscaledTime = animator->alwaysAnimate = true;
    for (const Ref<ParticleSystem>& particles : _root->FindAllBelow<ParticleSystem>(true))
        particles->unscaledTime = true;
}

void SharkRidePreview::SetValues(float sharkSeconds, float speedBonus, bool replay) {
    // The lower limit also keeps ShowBar from dividing by zero.
    _sharkSeconds = Max(sharkSeconds, 0.1f);
    _sharkSpeed = SharkBaseSpeed + Max(speedBonus, 0);
    if (replay && IsShowing()) StartPhase(SharkRidePhase::Shark);
}

void SharkRidePreview::StartPhase(SharkRidePhase phase) {
    constexpr float SharkExitBlend = 0.5f;  // share of the clip that it leaves
    _phase = phase;
    _phaseTime = 0;
    HideBar();
    if (_floatie) _floatie->SetActive(phase != SharkRidePhase::Shark);
    Animator& shark = *_shark->FindBelow<Animator>(true);
    // Leaves early on purpose: the shark stays visible for its exit, and the character keeps its
    // place for the hop off.
    if (phase == SharkRidePhase::Exit) return shark.CrossFade("Exit", SharkExitBlend * shark.CurrentState().length);
    // Undoes the seat and the hop off, so that each ride begins from the same pose.
    _character->SetLocalPlace({}, {});
    if (_floatie) _floatie->SetLocalScale(Vector3::One());
    SharkPassenger::Surface(shark);
    _shark->SetActive(phase == SharkRidePhase::Shark);
}

void SharkRidePreview::OnFrame() {
    constexpr float SlideSpeed = 39, RideSeconds = 1.2f, LongestStep = 0.1f;
    if (!IsShowing()) return;
    // After a long stall the scene goes on by 0.1 seconds at most instead of leaping through a
    // phase.
    const float step = Min(Time::UnscaledDelta(), LongestStep);
    const float way = step * SlideSpeed * (_phase == SharkRidePhase::Shark ? _sharkSpeed : 1);
    for (const Ref<SceneObject>& tube : _tubes) {
        const float z = tube->LocalPosition().z - way;
        // A tube that falls more than two lengths behind goes to the front of the row. With length
        // 20, -40.5 becomes 79.5, exactly one length after the tube at 59.5.
        tube->SetLocalPosition({0, 0, z < -2 * _tubeLength ? z + float(_tubes.size()) * _tubeLength : z});
    }
    // In the order of SharkRidePhase, whose values index it.
    const float phaseSeconds[] = {RideSeconds, _sharkSeconds, ExitSeconds};
    _phaseTime += step;
    if (_phaseTime >= phaseSeconds[size_t(_phase)]) StartPhase(SharkRidePhase((int(_phase) + 1) % 3));
    if (_phase == SharkRidePhase::Shark) ShowBar(_sharkSeconds - _phaseTime);
}

void SharkRidePreview::ShowBar(float remaining) {
    if (barRoot) barRoot->SetActive(true);
    if (barFill) barFill->SetFillAmount(Clamp01(remaining / _sharkSeconds));
    // Rounds up, so the count doesn't show 0 while time is left: 3.21 seconds reads 3.3. The text
    // is set again only when this number changes.
    const int tenths = int(std::ceil(remaining * 10));
    if (label && std::exchange(_shownTenths, tenths) != tenths)
        label->SetText(_labelFormat, {_sharkSpeed, float(tenths) / 10});
}

void SharkRidePreview::HideBar() {
    // No real count is -1, so the next ShowBar is sure to write the text.
    _shownTenths = -1;
    if (barRoot) barRoot->SetActive(false);
    if (label) label->SetText("");
}

// Runs after OnFrame, so the phase is settled for this frame. The seat is noted each time, because
// the hop off starts from the last one.
void SharkRidePreview::OnLateFrame() {
    if (!IsShowing() || _phase == SharkRidePhase::Ride) return;
    if (_phase == SharkRidePhase::Exit)
        return SharkPassenger::HopOff(*_character, _floatie, _seat, _phaseTime / ExitSeconds);
    SharkPassenger::Seat(*_character, *_anchor);
    _seat = {_character->LocalPosition(), _character->LocalRotation()};
}

}  // namespace flumeway
