#include "game/meta/shop/transports/TransportShopItem.h"

#include "game/foundation/data/PlayerPrefsVar.h"
#include "game/presentation/audio/HapticManager.h"

namespace flumeway {

using namespace engine;

FIELDS(TransportShopItem, itemType, itemName, unlockParticle, connectedTransportPrefab, lockedImage, outline, _toggle,
       normalColor)

void TransportShopItem::Init() {
    OutlineSignal(false);
    SetBought(PlayerPrefsInt(itemName).Value() != 0 || itemName == "Buoys_None" || itemName == "Glider_None");
}

void TransportShopItem::SetBought(bool isBought) {
    isBuyed = isBought;
    lockedImage->SetActive(!isBought);
    _toggle->SetInteractable(isBought);
}

void TransportShopItem::Unlock() {
    PlayerPrefsInt(itemName).SetValue(1);
    SetBought(true);
    SelectItem();
    HapticManager::Apply(HapticEvent::ButtonUI);
    unlockParticle->Owner().SetActive(true);
    unlockParticle->Play();
}

void TransportShopItem::SelectItem() {
    DisplayOn();
    GetActiveTransport();
}

void TransportShopItem::DisplayOn() {
    _toggle->SetIsOn(true);
    OutlineSignal(true);
}

void TransportShopItem::GetActiveTransport() {
    if (!connectedTransportPrefab) return;
    Destroy(transport);
    transport = &Copy(*connectedTransportPrefab);
}

void TransportShopItem::DisableItem() {
    if (transport) transport->SetActive(false);
}

void TransportShopItem::OnToggleValueChanged(Toggle& toggle) {
    if (toggle.IsOn()) SelectItem();
    else DeselectItem();
    toggle.colors.normal = toggle.IsOn() ? toggle.colors.selected : normalColor;
}

}  // namespace flumeway
