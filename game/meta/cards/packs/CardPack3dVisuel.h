// The model of a pack: its colours by rarity, whether it is torn open, and the next card that peeps out of it.
#pragma once

#include "engine/interface/Label.h"
#include "engine/picture/Animator.h"
#include "game/meta/cards/packs/CardPack.h"

namespace flumeway {

enum class PackAnimations { Open = 0, Reset = 1, DrawCard = 2, Close = 3 };  // the animator's triggers
ENUM_NAMES(PackAnimations, Open, Reset, DrawCard, Close)

class CardPack3dVisuel : public engine::Component {
    COMPONENT_TYPE(CardPack3dVisuel, engine::Component)

public:
    void SetPackVisuel(const CardPack& pack) { SetPackVisuel(pack.cardRarity, pack.Quantity()); }
    void SetPackVisuel(CardRarity rarity, int cardCount);
    void PlayAnimation(PackAnimations animation);
    void SetAnimatorEnabled(bool on);  // either way it is unopened again
    void ResetToBeforeOpeningVisual() { SetTorn(false); }
    void CounterVisibility(bool on);
    void SetCard3dSprite(engine::Ref<engine::Sprite> sprite);  // none hides the card
    void SetCard3dEnabled(bool on) { card3D->Owner().Parent()->SetActive(on); }

private:
    void SetTorn(bool isTorn);

    std::vector<engine::Ref<engine::Material>> rariryPackMaterials;  // by the rarity's number
    std::vector<engine::Ref<engine::SceneObject>> rarityPackModels;  // likewise: their meshes carry the colours
    std::vector<engine::Ref<engine::SkinnedMeshRenderer>> skinnedMeshRenderers;
    std::vector<engine::Ref<engine::MeshRenderer>> meshRenderers;
    engine::Ref<engine::SpriteRenderer> card3D;

    // These may be none.
    engine::Ref<engine::Label> capacityText;
    engine::Ref<engine::SceneObject> countGroup, cardPackClean, tornPackOpen;
};

}  // namespace flumeway
