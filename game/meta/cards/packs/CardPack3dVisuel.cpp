#include "game/meta/cards/packs/CardPack3dVisuel.h"

namespace flumeway {

using namespace engine;

FIELDS(CardPack3dVisuel, rariryPackMaterials, rarityPackModels, skinnedMeshRenderers, meshRenderers, capacityText,
       countGroup, card3D, cardPackClean, tornPackOpen)

void CardPack3dVisuel::SetPackVisuel(CardRarity rarity, int cardCount) {
    ResetToBeforeOpeningVisual();
    CounterVisibility(false);
    if (capacityText) capacityText->SetText(std::to_string(cardCount));
    const Ref<Material> material = rariryPackMaterials.at(size_t(rarity));
    for (const Ref<MeshRenderer>& renderer : meshRenderers) renderer->SetMaterial(material);
    for (const Ref<SkinnedMeshRenderer>& renderer : skinnedMeshRenderers) {
        renderer->SetMaterial(material);
        renderer->mesh = rarityPackModels.at(size_t(rarity))->FindBelow<SkinnedMeshRenderer>(true)->mesh;
    }
}

void CardPack3dVisuel::PlayAnimation(PackAnimations animation) {
    GetComponent<Animator>()->SetTrigger(EnumName(animation));
    SetTorn(animation != PackAnimations::Reset);
}

void CardPack3dVisuel::SetAnimatorEnabled(bool on) {
    Animator& animator = *GetComponent<Animator>();
    ResetToBeforeOpeningVisual();
    animator.SetEnabled(on);
    if (!on) return;
    animator.Rebind();
    animator.Advance(0);
}

void CardPack3dVisuel::SetTorn(bool isTorn) {
    if (cardPackClean) cardPackClean->SetActive(!isTorn);
    if (tornPackOpen) tornPackOpen->SetActive(isTorn);
}

void CardPack3dVisuel::CounterVisibility(bool on) {
    if (countGroup) countGroup->SetActive(on);
}

void CardPack3dVisuel::SetCard3dSprite(Ref<Sprite> sprite) {
    if (sprite) card3D->sprite = sprite;
    else SetCard3dEnabled(false);
}

}  // namespace flumeway
