// A toggle for one floatie or glider, for a panel that sells them apart from cards. Its name is its stored key.
#pragma once

#include "engine/interface/Selectable.h"
#include "engine/picture/ParticleSystem.h"

namespace flumeway {

class TransportShopItem : public engine::Component {
    COMPONENT_TYPE(TransportShopItem, engine::Component)

public:
    enum class ItemType { Buoy = 0, Glider = 1 };
    using Object = engine::Ref<engine::SceneObject>;

    ItemType itemType = ItemType::Buoy;
    std::string itemName;
    engine::Ref<engine::ParticleSystem> unlockParticle;
    Object connectedTransportPrefab;  // may be none
    Object lockedImage, outline;
    engine::Ref<engine::Toggle> _toggle;
    engine::Color normalColor = engine::Color::White();
    bool isBuyed = false;
    Object transport;  // made from the template

    void Init();
    void Unlock();
    void SelectItem();
    void DeselectItem() { OutlineSignal(false); }
    void OutlineSignal(bool isOn) { outline->SetActive(isOn); }
    void OnToggleValueChanged(engine::Toggle& toggle);
    void DisplayOn();
    void GetActiveTransport();  // makes it
    void DisableItem();

protected:
    void OnCreate() override { Init(); }

private:
    void SetBought(bool isBought);
};
ENUM_NAMES(TransportShopItem::ItemType, Buoy, Glider)

}  // namespace flumeway
