#include "game/meta/shop/transports/TransportView.h"

#include "game/foundation/FeatureManager.h"
#include "game/meta/cards/CardManager.h"
#include "game/meta/shop/transports/TransportLocationData.h"
#include "game/race/flow/profiles/PlayerProfile.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharVisualController.h"
#include "game/race/riders/HumanoidController.h"
#include "game/ui/animation/TransformTweenAnimation.h"

namespace flumeway {

using namespace engine;

FIELDS(TransportView)
FIELDS(PlayerTransportView)
FIELDS(AITransportView)

Ref<TransportView> TransportView::Of(const CharController& rider) {
    const Ref<HumanoidController> model =
        rider.charVisualController ? rider.charVisualController->humanoidController : nullptr;
    return model ? model->GetComponent<TransportView>() : nullptr;
}

void TransportView::Dress(CharController& rider, const PlayerProfile& profile) {
    Ref<HumanoidController>& model = rider.charVisualController->humanoidController;
    if (!model) model = rider.FindBelow<HumanoidController>(true);
    if (!model) return;
    Ref<TransportView> view = Of(rider);
    if (!view && rider.IsPlayer()) view = &model->Owner().AddComponent<PlayerTransportView>();
    if (!view) view = &model->Owner().AddComponent<AITransportView>();
    view->SetTransports(profile);
}

void TransportView::SetTransports(const PlayerProfile& profile) {
    if (!FeatureManager::IsOn(&FeatureConfiguration::Cards)) return;
    const auto modelOf = [&](CardType type) {
        const Ref<CardData> card = profile.GetCard(type);
        return card ? CardManager::Instance()->GetModel(card->Id()) : nullptr;
    };
    if (const Ref<SceneObject> floatie = modelOf(CardType::Floatie)) SetBuoy(*floatie);
    if (const Ref<SceneObject> glider = modelOf(CardType::Glider)) SetGlider(*glider);
}

// `place`: the part of the character's model that its clips move for it.
SceneObject& TransportView::Mount(const SceneObject& model, std::string_view place,
                                  const TransportLocationInfo& location) {
    SceneObject& transport = Copy(model);  // wakes here, also where its rider is hidden
    TransformTweenAnimation::StripIdleShowcase(transport);
    TransportModel& behaviour = *transport.GetComponent<TransportModel>();
    behaviour.charController = GetComponent<HumanoidController>()->charVisualController->charController;
    behaviour.isAi = IsAi();
    const Ref<SceneObject> mount = Owner().Find(place);
    transport.SetParent(mount ? mount.Get() : &Owner(), false);
    transport.SetLayerOfTree(Owner().Layer());
    transport.SetLocalScale(location._scale);
    transport.SetLocalPlace(location._position, Quaternion::Euler(location._rotation));
    return transport;
}

void TransportView::SetBuoy(const SceneObject& model) {
    const TransportLocationData& locations = *TransportLocationData::Instance();
    if (currentBuoy) Destroy(&currentBuoy->Owner());
    Owner().Parent()->SetLocalPosition(locations.playerHumanoidElevation);
    SceneObject& floatie = Mount(model, "Seat", locations.playerIngameBouyHumonoid);
    floatie.SetTag("inGamebouy");
    currentBuoy = floatie.GetComponent<TransportBuoy>();
}

void TransportView::SetGlider(const SceneObject& model) {
    if (currentGlider) Destroy(&currentGlider->Owner());
    SceneObject& glider = Mount(model, "Wing", TransportLocationData::Instance()->playerIngameGliderHumonoid);
    glider.SetTag("inGameglider");
    currentGlider = glider.GetComponent<TransportGlider>();
    currentGlider->DisableModel();
}

void TransportView::SyncWithCharacter() {
    if (currentBuoy) currentBuoy->SyncWithCharacter();
    if (currentGlider) currentGlider->SyncWithCharacter();
}

}  // namespace flumeway
