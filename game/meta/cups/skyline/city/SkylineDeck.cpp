/*
 * Switches an island between its looks and keeps the finish podium on a city roof. OnCreate
 * records the original positions, which SetCityLook needs for the way back. AlignPodium copies the
 * roofs, and as long as that copy is not empty the late frame places the podium anew whenever the
 * deck has moved or turned.
 */
#include "game/meta/cups/skyline/city/SkylineDeck.h"

#include "game/race/track/PoolController.h"

namespace flumeway {

using namespace engine;

FIELDS(SkylineDeck, _liveRenderers, _cityRenderers, _cityMoved, _cityPositions)

void SkylineDeck::OnCreate() {
    _podium = Owner().FindBelow(PodiumName);
    const Ref<MeshRenderer> renderer = _podium ? _podium->GetComponent<MeshRenderer>() : nullptr;
    if (renderer && renderer->mesh) _podiumCentre = renderer->mesh->LocalBounds().center;
    _pool = Owner().FindBelow<PoolController>(true);
    for (const Ref<SceneObject>& moved : _cityMoved)
        _livePositions.push_back(moved ? moved->LocalPosition() : Vector3());
    SetCityLook(false);
}

void SkylineDeck::SetCityLook(bool cityLook) {
    for (const Ref<Renderer>& renderer : _liveRenderers)
        if (renderer) renderer->forceOff = cityLook;
    for (const Ref<Renderer>& renderer : _cityRenderers)
        if (renderer) renderer->SetEnabled(cityLook);
    for (size_t i = 0; i < Min(_cityMoved.size(), _livePositions.size()); ++i) {
        if (!_cityMoved[i]) continue;
        // An object without a city position stays at its original place in either look.
        if (cityLook && i < _cityPositions.size()) _cityMoved[i]->SetPosition(Owner().ToWorld(_cityPositions[i]));
        else _cityMoved[i]->SetLocalPosition(_livePositions[i]);
    }
}

void SkylineDeck::AlignPodium(const std::vector<Vector4>* roofs) {
    _roofs.clear();
    // PlacePodium uses the podium and the water unchecked, so without them the roofs must stay
    // empty.
    if (roofs && _podium && _pool && _pool->PoolWater) _roofs = *roofs;
    if (!_roofs.empty()) PlacePodium();
    else if (_podium) _podium->SetLocalPlace({}, {});
}

void SkylineDeck::OnLateFrame() {
    if (!_roofs.empty() &&
        !(NearlyEqual(Owner().Position(), _placedPosition) && NearlyEqual(Owner().Rotation(), _placedRotation)))
        PlacePodium();
}

void SkylineDeck::PlacePodium() {
    _placedPosition = Owner().Position();
    _placedRotation = Owner().Rotation();
    // Back to its own place first: the height below is read from there, and there it stays if no
    // roof is in reach.
    _podium->SetLocalPlace({}, {});
    const Vector2 water = _pool->PoolWater->Position().XZ();
    const Vector4* nearest = nullptr;
    // Shrinks with each nearer roof: of two at 45 and 20 metres the second wins, while one at
    // exactly 60 is out.
    float reach = PodiumRoofReach;
    for (const Vector4& roof : _roofs) {
        const float distance = Distance(roof.XYZ().XZ(), water);
        if (distance >= reach) continue;
        reach = distance;
        nearest = &roof;
    }
    if (!nearest) return;
    const Quaternion turn = Quaternion::Euler(0, nearest->w, 0);
    const Vector3 centre{nearest->x, _podium->ToWorld(_podiumCentre).y, nearest->z};
    // The turn is about the podium's origin, not its middle. With the middle at (2, 0, 0) and a
    // yaw of 180 the origin goes to centre + (2, 0, 0), which brings the middle onto the roof.
    _podium->SetPlace(centre - turn * _podiumCentre, turn);
}

}  // namespace flumeway
