// The pack itself, in three dimensions: it spins in, takes its place, shakes out one card after another, and is gone
// with a puff. It knows how many cards are left, and nothing of what they are.
#pragma once

#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "engine/picture/ParticleSystem.h"
#include "game/foundation/motion/MotionGroup.h"
#include "game/meta/cards/packs/CardPack.h"

namespace flumeway {

class CardPack3dVisuel;
struct RarirySettings;

class CardPackV2View : public engine::Component {
    COMPONENT_TYPE(CardPackV2View, engine::Component)

public:
    using Action = std::function<void()>;
    engine::Event<> Emptied;  // when it is gone, a while after its last card

    void SetPreviewMaterial();
    void Show(const CardPack& pack, Action onPlaced, CardRarity firstCardRarity);
    void RevealCard(Action onDrawn, CardRarity cardRarity, CardRarity nextCardRarity);  // None: it is the last
    void SkipCardRevealAndComplete();  // a draw that is under way ends now, and calls back
    void CancelRevealMotions();        // it never ends
    void SkipCardReveal() { CancelRevealMotions(); }
    void Reset();

    bool HasCards() const { return cardsCount > 0; }
    bool IsFirstCard() const { return cardsCount == totalCards; }
    engine::Ref<engine::Sprite> Get2dPackSprite(const CardPack& pack) const {
        return packs2dSprites.at(size_t(pack.cardRarity));
    }

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    using Object = engine::Ref<engine::SceneObject>;
    static constexpr engine::Vector3 DRAW_SCALE{1.35f, 0.8f, 2};

    void InitializePack3D(const CardPack& pack);
    void ShowGlow();
    void EndIntro(const Action& onPlaced, CardRarity firstCardRarity);
    void PlacePack(const Action& onPlaced);
    void Tear();
    void PopCard();
    void EndDraw();
    void PackEmpty();
    void Vanish();
    void SetNextCard3dPreview(CardRarity rarity);
    void ShowCount();
    void StopSuspenseEffect();
    engine::Ref<engine::ParticleSystem> SpawnVFX(const Object& effect, const Object& holder);
    const RarirySettings& PackSettings() const;

    engine::Ref<engine::RawImage> packPreviewVisual;
    engine::Ref<engine::Label> countText;                     // its parent is shown while cards are drawn
    Object pack3dModel;                                       // a template
    std::vector<engine::Ref<engine::Sprite>> packs2dSprites;  // by the rarity's number
    Object packFrontVFXholder, packBackVFXholder, cardRevealVFXholder;
    Object glow;
    engine::Ref<engine::RectTransform> packPlacePosition;

    Object pack3dModelInstance;
    engine::Ref<CardPack3dVisuel> cardPack3DVisuel;
    CardRarity packRarity = CardRarity::None;
    CardRarity nextRarity = CardRarity::None;
    int cardsCount = 0;
    int totalCards = 0;
    bool isAnimated = false;  // for the draw that is under way
    Action _revealCompleteCallback;
    std::vector<Object> VFXs;
    engine::Ref<engine::ParticleSystem> sparklesFX, _suspenseFX;
    engine::Vector3 originalScale;
    engine::Vector2 originalPosition;
    MotionGroup stagingMotions;  // its coming and going
    MotionGroup drawMotions;
    engine::TweenHandle _glowHandle;
};

}  // namespace flumeway
