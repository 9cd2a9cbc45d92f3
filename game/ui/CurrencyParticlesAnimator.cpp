#include "game/ui/CurrencyParticlesAnimator.h"

#include "engine/async/Tween.h"
#include "engine/core/Random.h"
#include "engine/interface/Canvas.h"
#include "engine/picture/Camera.h"
#include "game/meta/shop/economy/CurrencyHUD.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/presentation/audio/HapticManager.h"

namespace flumeway {

using namespace engine;

FIELDS(CurrencyParticlesAnimator, particlePrefab)

namespace {

Vector3 PlaceOnScreen(const SceneObject& object) {
    const Ref<Canvas> canvas = object.FindAbove<Canvas>();
    const Ref<Canvas> root = canvas ? canvas->Root() : nullptr;
    if (!root || root->Mode() != CanvasMode::World || !root->GetCamera()) return object.Position();
    const Vector3 seen = root->GetCamera()->WorldToScreen(object.Position());
    return {seen.x, seen.y, 0};
}

}  // namespace

void CurrencyParticlesAnimator::OnStart() {
    CurrencyManager::Instance()->CurrencyBalanceChanged.Add(this, &CurrencyParticlesAnimator::OnCurrencyBalanceChanged);
    StartRoutine(FillPool());
}

Routine CurrencyParticlesAnimator::FillPool() {
    constexpr int EachFrame = 10;
    for (int i = 0; i < MaxCount; ++i) {
        Image& icon = CopyOf(*particlePrefab, &Owner());
        icon.Owner().SetActive(false);
        particlesPool.push_back(&icon);
        if (i % EachFrame == 0) co_await NextFrame();
    }
    isInitialized = true;
}

void CurrencyParticlesAnimator::OnCurrencyBalanceChanged(CurrencyType currencyType, int quantity, Transform origin) {
    if (quantity > 0 && origin) Play(currencyType, quantity, origin);
}

int CurrencyParticlesAnimator::NormalizedCount(int quantity) {
    constexpr float MostQuantity = 5000;
    if (quantity < MinCount) return quantity;
    const float share = InverseLerp(float(MinCount), MostQuantity, float(quantity));
    return int(std::nearbyint(Lerp(float(MinCount), float(MaxCount), share)));
}

void CurrencyParticlesAnimator::Play(CurrencyType currencyType, int quantity, Transform origin) {
    constexpr int HAPTIC_EVERY = 10;
    if (!isInitialized || !origin)
        return Log::Warning("CurrencyParticlesAnimator is not initialized or origin is null");
    const CurrencyView* const view = CurrencyManager::Instance()->GetView(currencyType);
    const Ref<CurrencyHUD> bar = view ? CurrencyHUD::Instance() : nullptr;
    const Transform destination =
        bar && bar->IsCurrencyVisible(currencyType) ? bar->GetIconTransform(currencyType) : nullptr;
    if (!destination) return;
    const int count = NormalizedCount(quantity);
    const Vector3 start = PlaceOnScreen(*origin), end = destination->Position();
    for (int i = 0; i < count; ++i) {
        const auto free =
            std::ranges::find_if(particlesPool, [](const auto& icon) { return !icon->Owner().IsActive(); });
        if (free == particlesPool.end()) return;
        (*free)->SetSprite(view->Icon);
        Fly(*free, start, end, i % HAPTIC_EVERY == 0 || i == count - 1);
    }
}

// Out of its origin, and after a moment to its counter.
void CurrencyParticlesAnimator::Fly(Ref<Image> icon, Vector3 start, Vector3 end, bool isFelt) const {
    constexpr float MOVE_OUT_DURATION = 0.35f, MAX_SCATTER_DELAY = 0.2f, MOVE_IN_DURATION = 0.8f;
    constexpr float HAPTIC_POP_SCALE = 1.25f, HAPTIC_SETTLE_DURATION = 0.15f;
    constexpr float NearestScatter = 100, FarthestScatter = 150;  // units of the canvas
    const Ref<SceneObject> object = &icon->Owner();
    const Vector2 direction = Random::InsideUnitCircle();
    const float distance = Random::Range(NearestScatter, FarthestScatter) * Owner().WorldScale().x;
    const Vector3 scatter = start + Vector3{direction.x, direction.y, 0} * distance;
    const auto move = [=](Vector3 place) { object->SetPosition(place); };
    const auto scale = [=](float size) { object->SetLocalScale(Vector3::One() * size); };
    object->SetActive(true);
    scale(0);
    move(start);
    Sequence flight;
    flight.Append(Tween(start, scatter, MOVE_OUT_DURATION, move).Ease(Ease::OutBack))
        .Join(Tween(0.0f, 1.0f, MOVE_OUT_DURATION, scale).Ease(Ease::OutBack))
        .Interval(Random::Range(0.0f, MAX_SCATTER_DELAY))
        .Append(Tween(scatter, end, MOVE_IN_DURATION, move).Ease(Ease::InOutSine));
    if (isFelt) {
        flight.Call([=] {
            object->SetAsLastSibling();
            scale(HAPTIC_POP_SCALE);
            HapticManager::Apply(HapticEvent::ButtonUI);
        });
        flight.Append(Tween(HAPTIC_POP_SCALE, 1.0f, HAPTIC_SETTLE_DURATION, scale));
    }
    flight.Unscaled().Link(object).OnComplete([=] { object->SetActive(false); }).Start();
}

}  // namespace flumeway
