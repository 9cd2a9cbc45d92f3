// A later set of buttons over the levels of UpgradeManager. Their price alternates between coins and a video.
#pragma once

#include "engine/interface/Label.h"
#include "engine/interface/Selectable.h"
#include "game/meta/shop/upgrades/UpgradeManager.h"

namespace flumeway {

class IUpgradeSpec {
public:
    virtual ~IUpgradeSpec() = default;
    virtual void UpgradeSpec() = 0;
    virtual int GetUpgradeProgress() const = 0;  // its level
};

enum class UpgradeSpecType { Damage = 0, PassiveIncome = 1, Glide = 2 };
ENUM_NAMES(UpgradeSpecType, Damage, PassiveIncome, Glide)

struct UpgradeSpecFactory {
    static std::unique_ptr<IUpgradeSpec> CreateUpgradeSpec(UpgradeSpecType type);  // null for what is none
};

struct UpgradeSpecEvents {
    inline static engine::StaticEvent<UpgradeSpecType> OnUpgradePerformed;
    inline static engine::StaticEvent<> OnLazyInitialization;
    inline static engine::StaticEvent<> OnNewCoinsAdded;

    static void CallUpgradePerformed(UpgradeSpecType type) { OnUpgradePerformed.Raise(type); }
    static void CallLazyInitialization() { OnLazyInitialization.Raise(); }
    static void CallNewCoinsAdded() { OnNewCoinsAdded.Raise(); }
};

class UpgradeSpecPricesList : public engine::DataAsset {
    OBJECT_TYPE(UpgradeSpecPricesList, engine::DataAsset)
public:
    std::vector<int> prices;

    int GetPriceAtIndex(int index) const;  // the last one beyond them
};

struct UpgradeSpecChecker {
    const IUpgradeSpec& Upgrade;
    const UpgradeSpecPricesList& priceList;
    int totalUserMoney = 0;

    int Price() const { return priceList.GetPriceAtIndex(Upgrade.GetUpgradeProgress()); }
    bool CanUpgrade() const { return totalUserMoney >= Price(); }
};

struct UpgradeSpecSettings {
    int rewardedVideoCount = 3;  // each level that is a multiple of it is offered for a video

    bool IsVideoLevel(int level) const {
        return rewardedVideoCount > 0 && level > 0 && level % rewardedVideoCount == 0;
    }
    static const engine::FieldTable& Fields();
};

class UpgradeSpecButtonController : public engine::Component {
    COMPONENT_TYPE(UpgradeSpecButtonController, engine::Component)
public:
    using ButtonType = UpgradeSpecType;

    engine::Ref<engine::SceneObject> popup;  // of the tutorial

    void Init();  // by itself, when the coins first rise
    void CheckButtonStatus(ButtonType performed);
    void OnClick();
    void VideoCallback(bool ok);

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    void Perform();

    ButtonType upgradeType = ButtonType::Damage;
    UpgradeSpecSettings settings;
    engine::Ref<UpgradeSpecPricesList> priceList;
    engine::Ref<engine::Label> coinText, lvlText;
    engine::Ref<engine::Button> btn;
    engine::Ref<engine::Image> coinImage, videoImage_NotEnoughMoney, videoImage_IsSameIndex;

    std::unique_ptr<IUpgradeSpec> upgrade;
    bool isRV = false;  // the next press shows a video
    int lastMoney = 0;
};

class UpgradeUIHandler : public engine::Component {
    COMPONENT_TYPE(UpgradeUIHandler, engine::Component)
public:
    engine::Ref<engine::SceneObject> tutorialMask;

protected:
    void OnCreate() override;

private:
    void OnMainMenuShow();

    engine::Ref<engine::Canvas> UpgradeCanvas;
    engine::Ref<UpgradeSpecButtonController> gliderButton, damageButton, passiveIncomeButton;
};

}  // namespace flumeway
