// On a rider's character model: gives it the floatie and the glider of its profile's cards.
#pragma once

#include "game/meta/shop/transports/Transports.h"

namespace flumeway {

class PlayerProfile;

class TransportView : public engine::Component {
    COMPONENT_TYPE(TransportView, engine::Component)

public:
    engine::Ref<TransportBuoy> currentBuoy;
    engine::Ref<TransportGlider> currentGlider;

    static engine::Ref<TransportView> Of(const CharController& rider);  // none before it is dressed
    // Adds the view where the rider's model has none. Nothing for a rider without a model.
    static void Dress(CharController& rider, const PlayerProfile& profile);

    void SetTransports(const PlayerProfile& profile);  // a kind for which it has no card stays as it is
    void SyncWithCharacter();

protected:
    virtual bool IsAi() const = 0;

private:
    void SetBuoy(const engine::SceneObject& model);
    void SetGlider(const engine::SceneObject& model);
    engine::SceneObject& Mount(const engine::SceneObject& model, std::string_view place,
                               const struct TransportLocationInfo& location);
};

class PlayerTransportView : public TransportView {
    COMPONENT_TYPE(PlayerTransportView, TransportView)

protected:
    bool IsAi() const override { return false; }
};

class AITransportView : public TransportView {
    COMPONENT_TYPE(AITransportView, TransportView)

protected:
    bool IsAi() const override { return true; }
};

}  // namespace flumeway
