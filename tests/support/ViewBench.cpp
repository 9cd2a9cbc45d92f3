/*
 * Notes how a screen was opened or closed before UIScreen does the work, and builds for each test
 * a fresh canvas with the UIManager that pages are made under.
 */
#include "tests/support/ViewBench.h"

namespace flumeway {

using namespace engine;

FIELDS(TestScreen)
FIELDS(TestPopup)
FIELDS(TestView)

void TestScreen::Open(bool useTransition, TransitionParams params) {
    // Set before the base call, so whoever hears of the opening already sees it.
    wasOpenedWithTransition = useTransition;
    UIScreen::Open(useTransition, std::move(params));
}
void TestScreen::Close(bool useTransition, TransitionParams params) {
    wasClosedWithTransition = useTransition;
    UIScreen::Close(useTransition, std::move(params));
}

void ViewBench::SetUp() {
    Loop::Restart();
    SceneObject& interface = SceneObject::Create("Interface");
    interface.AddComponent<RectTransform>();
    interface.AddComponent<Canvas>();
    manager = &interface.AddComponent<UIManager>();
}
void ViewBench::TearDown() { Loop::Restart(); }

}  // namespace flumeway
