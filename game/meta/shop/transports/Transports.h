// What carries a rider: the floatie on the slide, the glider in the air. Both stand below the rider's character model
// (TransportView puts them there) and show or hide themselves by what happens to the rider. Outside a race they stay
// as they are.
#pragma once

#include "engine/scene/Component.h"

#include <vector>

namespace engine {
class Animator;
class MeshRenderer;
}  // namespace engine

namespace flumeway {

class CharController;
enum class CharacterStatus;

class TransportModel : public engine::Component {
    COMPONENT_TYPE(TransportModel, engine::Component)

public:
    bool isShowcase = false;                     // stays whatever happens in a race
    bool isAi = false;                           // a bot's
    engine::Ref<CharController> charController;  // who wears it; none on a stage

    void EnableModel(bool forShowcase);
    virtual void EnableModel() { EnableModel(false); }
    void DisableModel();
    void Present() { Show(true); }  // after the race; until the next one, or DisableModel
    void SyncWithCharacter();
    bool IsVisible() const { return isVisible; }

protected:
    void OnCreate() override;
    void OnEnable() override;
    virtual bool IsShownIn(CharacterStatus status) const = 0;
    virtual void Show(bool value);
    virtual void OnOwnStatus(CharacterStatus) {}

private:
    void Follow(CharacterStatus status);

    std::vector<engine::Ref<engine::MeshRenderer>> renderers;  // its own and those of its direct children
    bool isVisible = true;
};

class TransportBuoy : public TransportModel {
    COMPONENT_TYPE(TransportBuoy, TransportModel)

public:
    using TransportModel::EnableModel;
    void EnableModel() override;  // and stops its animator
    void OnWaterStateChanged(bool value);

protected:
    void OnEnable() override;
    void OnFrame() override;
    bool IsShownIn(CharacterStatus status) const override;
    void Show(bool value) override;
    void OnOwnStatus(CharacterStatus status) override;

private:
    void PlayAnimation(bool onWater);
    void Swing();

    engine::Ref<engine::Animator> animator;  // may be none
    std::optional<engine::Quaternion> restRotation;
    bool currentOnWater = true;
};

class TransportGlider : public TransportModel {
    COMPONENT_TYPE(TransportGlider, TransportModel)

protected:
    void OnEnable() override;
    void OnStart() override;
    void OnFrame() override;
    void OnLateFrame() override;
    bool IsShownIn(CharacterStatus status) const override;

private:
    engine::Vector3 openScale;
    engine::Quaternion lean, spin;
    float openness = 1;  // 0 is folded
};

}  // namespace flumeway
