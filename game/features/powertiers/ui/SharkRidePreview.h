// Shows what the shark's upgrades buy: the player's character slides down an endless tube, gets the shark for its
// seconds, and loses it again. The small scene stands far from the world, on a layer of its own, is drawn into a
// texture, and goes on while the game is paused.
#pragma once

#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "game/features/powertiers/shark/SharkFormVisual.h"

namespace engine {
class Animator;
class RenderTexture;
}  // namespace engine

namespace flumeway {

enum class SharkRidePhase { Ride = 0, Shark = 1, Exit = 2 };

class SharkRidePreview : public engine::Component {
    COMPONENT_TYPE(SharkRidePreview, engine::Component)

public:
    static constexpr float SharkBaseSpeed = 1.2f;  // its factor without upgrades

    engine::Ref<engine::RawImage> rideImage;
    engine::Ref<engine::SceneObject> sharkTemplate;
    engine::Ref<engine::SceneObject> tubeTemplate;  // straight and level along z
    engine::Ref<engine::SceneObject> barRoot;       // these three count the shark's seconds down; each may be none
    engine::Ref<engine::Image> barFill;
    engine::Ref<engine::Label> label;

    void Show();
    void Hide();  // frees the scene and the texture
    bool IsShowing() const { return bool(_root); }
    SharkRidePhase Phase() const { return _phase; }
    void SetValues(float sharkSeconds, float speedBonus, bool replay);  // replay: the shark comes at once
    void SetForm(SharkForm form, const SharkFormVisual::Regalia& regalia);

protected:
    void OnFrame() override;
    void OnLateFrame() override;
    void OnDisable() override { Hide(); }

private:
    float BuildTubes();  // the height of their water
    void BuildRider(engine::SceneObject& rider);
    void BuildCamera(engine::Vector3 rider);
    void Dress();
    void StartPhase(SharkRidePhase phase);
    void ShowBar(float remaining);
    void HideBar();

    engine::Ref<engine::SceneObject> _root;
    engine::Ref<engine::RenderTexture> _texture;
    std::array<engine::Ref<engine::SceneObject>, 6> _tubes;
    float _tubeLength = 20;
    engine::Ref<engine::SceneObject> _character;
    engine::Ref<engine::SceneObject> _floatie;
    engine::Ref<engine::SceneObject> _shark;
    engine::Ref<engine::SceneObject> _anchor;
    engine::Pose _seat;  // of the character on the shark, as it was last

    SharkForm _form = SharkForm::Starter;
    SharkFormVisual::Regalia _regalia;
    SharkRidePhase _phase = SharkRidePhase::Ride;
    float _phaseTime = 0;
    float _sharkSeconds = 0.1f;
    float _sharkSpeed = SharkBaseSpeed;
    int _shownTenths = -1;
    std::string _labelFormat;
};

}  // namespace flumeway
