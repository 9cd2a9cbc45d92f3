/*
 * Fog, sky and far plane are held by three separate switches. Turning one on remembers what is
 * needed to undo it and applies the city's value at once; the late frame then writes it again,
 * just before the renderer reads the camera. Turning it off restores the old state, and the Apply
 * methods do nothing until the next hold.
 */
#include "game/meta/cups/skyline/city/SkylineCityPresenter.h"

#include "engine/picture/Camera.h"
#include "game/meta/cups/skyline/authoring/SkylineLayoutRules.h"

namespace flumeway {

using namespace engine;

FIELDS(SkylineCityPresenter, _renderer, _tracks, _raceCities, _fogColour, _fogDensity, _skybox, _light, _groundY)

Ref<SkylineTrackData> SkylineCityPresenter::TrackFor(int raceInCup) const {
    for (const Ref<SkylineTrackData>& track : _tracks)
        if (track && track->_raceInCup == raceInCup) return track;
    return nullptr;
}

Ref<SkylineCityData> SkylineCityPresenter::CityFor(int raceInCup) const {
    // Races count from 1, so race 1 is entry 0; race 0 or one past the end gives none.
    return raceInCup >= 1 && raceInCup <= int(_raceCities.size()) ? _raceCities[size_t(raceInCup - 1)] : nullptr;
}

void SkylineCityPresenter::HoldFog(bool hold) {
    // A repeated hold must stop here, or it would save the city's own fog as the one to put back.
    if (std::exchange(_holdFog, hold) == hold) return;
    const EnvironmentSettings& now = Environment::Current();
    if (hold) _savedFog = {now.fog, now.fogMode, now.fogColor, now.fogDensity};
    else SetFog(_savedFog);
    ApplyFog();
}

void SkylineCityPresenter::HoldSky(bool hold) {
    if (!_skybox || std::exchange(_holdSky, hold) == hold) return;
    if (hold) _savedSkybox = Environment::Current().skybox;
    else Environment::Current().skybox = _savedSkybox;
    ApplySky();
}

void SkylineCityPresenter::HoldFarPlane(bool hold) {
    if (std::exchange(_holdFar, hold) == hold) return;
    // The far plane is put back only if it still has the city's value; what another has written
    // since is left alone.
    if (!hold && _raisedCamera && Approximately(_raisedCamera->farPlane, SkylineLayoutRules::CityCameraFar))
        _raisedCamera->farPlane = GameCameraFar;
    _raisedCamera = nullptr;
    ApplyFarPlane();
}

void SkylineCityPresenter::ReleaseHolds() {
    HoldFog(false);
    HoldSky(false);
    HoldFarPlane(false);
}

void SkylineCityPresenter::OnLateFrame() {
    ApplyFog();
    ApplySky();
    ApplyFarPlane();
}

void SkylineCityPresenter::SetFog(const Fog& fog) {
    EnvironmentSettings& now = Environment::Current();
    now.fog = fog.isOn;
    now.fogMode = fog.mode;
    now.fogColor = fog.colour;
    now.fogDensity = fog.density;
}

void SkylineCityPresenter::ApplyFog() const {
    if (_holdFog) SetFog({true, FogMode::ExponentialSquared, _fogColour, _fogDensity});
}

void SkylineCityPresenter::ApplySky() const {
    if (_holdSky) Environment::Current().skybox = _skybox;
}

void SkylineCityPresenter::ApplyFarPlane() {
    const Ref<Camera> camera = _holdFar ? Camera::Main() : nullptr;
    // A raised camera no longer matches and is passed over; if something resets it to 2000, the
    // next late frame raises it again.
    if (!camera || !Approximately(camera->farPlane, GameCameraFar)) return;
    camera->farPlane = SkylineLayoutRules::CityCameraFar;
    _raisedCamera = camera;
}

}  // namespace flumeway
