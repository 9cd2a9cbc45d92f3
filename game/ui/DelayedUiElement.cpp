#include "game/ui/DelayedUiElement.h"

#include "engine/interface/Canvas.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/PresentationRecords.h"

namespace flumeway {

using namespace engine;

FIELDS(DelayedUiElement, _id, _container, _canvasGroup, _isAnimated, _animationDuration, _animationEase)

DelayedUiElementsConfig& DelayedUiElement::Config() {
    return FeatureManager::Configuration().delayedUiElementsConfig.Config();
}

void DelayedUiElement::OnEnable() {
    if (!FeatureManager::HasConfiguration() || !Config().IsEnabled) return;
    const auto& delays = Config().IdToDelayMap();
    if (const auto delay = delays.find(_id); delay != delays.end()) waiting = StartRoutine(ShowLater(delay->second));
}
void DelayedUiElement::OnDisable() {
    waiting.Stop();
    _fadeHandle.Cancel();
}

Routine DelayedUiElement::ShowLater(float delay) {
    _fadeHandle.Cancel();
    _container->SetActive(false);
    _canvasGroup->alpha = 0;
    co_await Seconds(delay);
    _container->SetActive(true);
    if (_isAnimated)
        _fadeHandle =
            Tween(0.0f, 1.0f, _animationDuration, [group = _canvasGroup](float alpha) { group->alpha = alpha; })
                .Ease(_animationEase)
                .Link(_canvasGroup)
                .Start();
    else _canvasGroup->alpha = 1;
}

}  // namespace flumeway
