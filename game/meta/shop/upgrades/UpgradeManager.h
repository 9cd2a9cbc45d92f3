// The oldest panel of upgrades: glide, damage and passive income. It switches itself off under HybridMeta, and nothing
// else reads its levels. Its coins are the data manager's, so only free upgrades and videos raise a level.
#pragma once

#include "engine/core/StaticEvent.h"
#include "engine/data/DataAsset.h"
#include "engine/interface/Canvas.h"
#include "game/foundation/SingletonMB.h"

namespace flumeway {

class CoinAnimator;
class UpgradeButton;

struct UpgradeInfos {
    int price = 0;
    int value = 0;  // shown for that level

    static UpgradeInfos GetNull() { return {-1, -1}; }
    static const engine::FieldTable& Fields();
};

class UpgradePricesListSO : public engine::DataAsset {
    OBJECT_TYPE(UpgradePricesListSO, engine::DataAsset)
public:
    std::vector<UpgradeInfos> prices;  // from level 1

    UpgradeInfos GetUpgradeInfosAtIndex(int level) const;
    int GetPriceAtIndex(int index) const;  // the last one beyond them
};

struct UpgradeInfoManager {
    engine::Ref<UpgradePricesListSO> glidePrices, damagePrices, passiveIncomePrices;
    static const engine::FieldTable& Fields();
};

struct ButtonInfos {
    int level = 0, currentInfo = 0, afterInfo = 0, price = 0;
    bool IsLastLevel() const { return afterInfo == -1; }
};

// After each of the first three races one button is pointed at, once.
struct UpgradeTutorial {
    engine::Ref<engine::SceneObject> mask;
    std::array<engine::Ref<engine::SceneObject>, 3> popups;  // glide, damage, passive income

    void Step() const;
    void Close() const;
    void ClosePopups() const;
};

class UpgradeManager : public SingletonMB<UpgradeManager> {
    COMPONENT_TYPE(UpgradeManager, SingletonMB<UpgradeManager>)
public:
    enum class UpgradeType { Glide = 0, Damage = 1, PassiveIncome = 2, Null = 3, Speed = 4 };

    int glideLevel = 1, damageLevel = 1, passiveIncomeLevel = 1;  // as they were when the race began
    bool isFinishTube = false;                                    // the player has begun his last jump

    static int StoredLevel(UpgradeType type);
    ButtonInfos GetButtonInfo(UpgradeType type, int level) const;
    static UpgradeType GetCurrentStandartFree();  // the one that is offered for a video
    static void SaveStandartFree(UpgradeType type);
    float GetKillHelperValue() const { return killHelperValue; }
    int GetGlideLevel() const { return glideLevel; }
    static bool GetUpgradeFeatureStatus() { return true; }

    void ShowUpgradeCanvas();
    void HideUpgradeCanvas() { ChangeActivityOfCanvasGroup(false); }
    void OnShowcaseShown();  // a race begins
    void OpenTutorialForAutoShop();
    void CloseTutorialForAutoShop() { Tutorial().Close(); }
    void CloseTutorialMask() { tutorialMask->SetActive(false); }
    void CloseAllPopup() { Tutorial().ClosePopups(); }
    void CheckPopUpRVButtonStatus();
    void AnimateCoin(int amount);  // only the show of coins that are paid already
    void StartAnimate();           // pays the amount that was last shown, ten coins at a time

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;

private:
    using Part = engine::Ref<engine::SceneObject>;

    void ChangeActivityOfCanvasGroup(bool state);
    UpgradeTutorial Tutorial() const;
    engine::Routine CheckEverySecond();
    engine::Routine PayInSteps(int amount);

    float killHelperValue = 100;
    Part popup, popupButton, tutorialMask;
    engine::Ref<engine::CanvasGroup> upgradeCanvasGroup;
    UpgradeInfoManager upgradeInfoManager;
    engine::Ref<UpgradeButton> gliderButton, damageButton, passiveIncomeButton;
    engine::Ref<CoinAnimator> coinAnimator;
    engine::Ref<engine::RectTransform> coinFrom, coinTo;
    int coinAnimationDivide = 10;      // coins for each picture of one
    float coinAnimationSpeed = 0.02f;  // seconds between two steps of paying

    int lastMoney = 0;
    int coinAmount = 0;
    bool isStart = false;  // a race runs
};

inline const engine::EnumTable& EnumTableOf(UpgradeManager::UpgradeType) {
    static const engine::EnumTable table{{0, "Glide"}, {1, "Damage"}, {2, "PassiveIncome"}, {3, "Null"}, {4, "Speed"}};
    return table;
}

}  // namespace flumeway
