// What carries a rider: the floatie on the slide, the glider in the air. Both stand below the rider's character model
// and show or hide themselves by the rider's status.
#pragma once

#include "engine/scene/Component.h"

#include <vector>

namespace engine {
class MeshRenderer;
}

namespace flumeway {

class CharController;
enum class CharacterStatus;

class TransportModel : public engine::Component {
    COMPONENT_TYPE(TransportModel, engine::Component)

public:
    bool isShowcase = false;                     // stays whatever happens in a race
    engine::Ref<CharController> charController;  // who wears it; found above it unless it is set

    void EnableModel(bool forShowcase = false);
    void DisableModel();
    void SyncWithCharacter();

protected:
    void OnEnable() override;
    void OnStart() override;
    void OnDisable() override;
    virtual bool IsShownIn(CharacterStatus status) const = 0;

private:
    void Show(bool value);
    void StatusChanged(engine::Ref<CharController> rider, CharacterStatus before, CharacterStatus now);
    void FinishJumped(engine::Ref<CharController> rider);
    void RaceEnded() { DisableModel(); }
    void RaceWon(int) { DisableModel(); }

    std::vector<engine::Ref<engine::MeshRenderer>> renderers;  // its own and those of its direct children
};

class TransportBuoy : public TransportModel {
    COMPONENT_TYPE(TransportBuoy, TransportModel)

protected:
    void OnEnable() override;
    void OnDisable() override;
    bool IsShownIn(CharacterStatus status) const override;

private:
    void RaceBegins() { EnableModel(); }
    void Revived();  // the player
};

class TransportGlider : public TransportModel {
    COMPONENT_TYPE(TransportGlider, TransportModel)

protected:
    void OnStart() override;
    void OnFrame() override;
    bool IsShownIn(CharacterStatus status) const override;

private:
    engine::Vector3 openScale;
    float openness = 1;  // 0 is folded
};

}  // namespace flumeway
