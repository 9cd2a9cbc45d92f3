// One upgrade of the oldest panel: for coins, free at the first press, or for a video while it shows a free state.
#pragma once

#include "engine/interface/Label.h"
#include "engine/interface/Selectable.h"
#include "engine/picture/ParticleSystem.h"
#include "game/meta/shop/upgrades/UpgradeManager.h"

namespace flumeway {

class UpgradeButton : public engine::Component {
    COMPONENT_TYPE(UpgradeButton, engine::Component)
public:
    using Part = engine::Ref<engine::SceneObject>;

    Part popup;  // of the tutorial

    void Upgrade();
    void SetTrueFree();  // as the offer for a video, with a badge of its own
    void CheckFlow() { FlowLogic(nullptr); }
    void FlowLogic(engine::Ref<UpgradeButton> sender);  // the one that was just upgraded, or none

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    ButtonInfos Info() const;
    std::string GoldenFreeKey() const;
    void OfferForVideo(const Part& badge);
    void SetFree(const Part& badge);
    void ClearFree(const Part& badge);
    void SetUI(const ButtonInfos& info);
    void SetButtonMax(int value);
    void UpgradeSucces();

    UpgradeManager::UpgradeType upgradeType = UpgradeManager::UpgradeType::Glide;
    Part statsBKG, statsBKGMax, maxImage, greenArrow, standartFree, goldenFree, trueFree;
    engine::Ref<engine::Button> button;
    engine::Ref<engine::Label> levelText, currentInfoText, afterInfoText, priceText;

    bool isFreeButton = false;
};

struct UpgradePolishEvent {
    inline static engine::StaticEvent<> OnDamageUpgrade, OnGlideUpgrade, OnPassiveIncomeUpgrade;
};

// The effect over the menu's figure when something was upgraded.
class UpgradePolish : public engine::Component {
    COMPONENT_TYPE(UpgradePolish, engine::Component)
protected:
    void OnCreate() override;

private:
    void Play(const engine::Ref<engine::ParticleSystem>& effect);

    engine::Ref<engine::ParticleSystem> damageEffect, glideEffect, passiveIncomeEffect;  // each may be none
};

}  // namespace flumeway
