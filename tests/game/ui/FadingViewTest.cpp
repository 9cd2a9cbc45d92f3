// Panels that fade by themselves, and parts of screens that remote configuration holds back.
#include "engine/data/Assets.h"
#include "tests/support/ViewBench.h"

#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/PresentationRecords.h"
#include "game/ui/DelayedUiElement.h"
#include "game/ui/View.h"

using namespace flumeway;
using namespace engine;

namespace {

class TestPanel : public View<TestPanel> {
    COMPONENT_TYPE(TestPanel, View<TestPanel>)
};
FIELDS(TestPanel)

struct FadingViewTest : ViewBench {
    SceneObject& Part(const char* name) {
        SceneObject& part = RectTransform::Create(name, &manager->Owner()).Owner();
        part.AddComponent<CanvasGroup>();
        return part;
    }
};

TEST_F(FadingViewTest, APanelFadesAlsoWhileTheGameIsPaused) {
    SceneObject& object = Part("panel");
    TestPanel& panel = object.AddComponent<TestPanel>();
    const Ref<CanvasGroup> group = object.GetComponent<CanvasGroup>();
    const TimeFactor pause(0);
    panel.Show([this] { Note("shown"); });
    panel.Show([this] { Note("shown again"); });
    Wait(0.15f);
    EXPECT_NEAR(group->alpha, 0.5f, 0.1f);
    EXPECT_FALSE(group->blocksRaycasts);
    Wait(0.2f);
    EXPECT_TRUE(group->blocksRaycasts);
    panel.Hide([this] { Note("hidden"); });
    Wait(0.35f);
    EXPECT_FALSE(object.IsActive());
    EXPECT_THAT(Notes(), testing::ElementsAre("shown", "hidden"));
}

TEST_F(FadingViewTest, OnlyNamedPartsAreHeldBackAndEachOpeningCountsAnew) {
    Assets::Mount("content");
    FeatureManager::Start("defaults");
    DelayedUiElementsConfig& config = FeatureManager::Configuration().delayedUiElementsConfig.Config();
    config.IsEnabled = true;
    config.ElementsData = {"skip_0.5"};
    const auto delay = [&](const char* id) {
        SceneObject& holder = SceneObject::CreateInactive(id, &manager->Owner());
        DelayedUiElement& element = holder.AddComponent<DelayedUiElement>();
        SceneObject& part = Part("part");
        element._id = id;
        element._container = &part;
        element._canvasGroup = part.GetComponent<CanvasGroup>();
        holder.SetActive(true);
        return Ref(&element);
    };
    const Ref<DelayedUiElement> skip = delay("skip"), other = delay("other");
    EXPECT_TRUE(other->_container->IsActive());
    Wait(0.4f);
    skip->SetEnabled(false);
    skip->SetEnabled(true);
    Wait(0.4f);
    EXPECT_FALSE(skip->_container->IsActive());
    Wait(0.2f);
    EXPECT_TRUE(skip->_container->IsActive());
    EXPECT_EQ(skip->_canvasGroup->alpha, 1);
}

}  // namespace
