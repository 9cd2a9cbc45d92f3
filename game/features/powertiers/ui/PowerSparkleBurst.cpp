#include "game/features/powertiers/ui/PowerSparkleBurst.h"

#include "engine/core/Random.h"
#include "game/ui/animation/PartMotions.h"

namespace flumeway {

using namespace engine;

FIELDS(PowerSparkleBurst, sparkles)

Vector2 SparkleFlight::Direction(size_t index, size_t count) {
    constexpr float AngleJitter = 0.3f;  // of the angle between two
    const float angle = (float(index) + Random::Range(-AngleJitter, AngleJitter)) * 2 * Pi / float(count);
    return {Cos(angle), Sin(angle)};
}

void SparkleFlight::Start(Image& sparkle, size_t index, MotionGroup& motions) const {
    constexpr Color Tints[] = {{1, 0.88f, 0.35f}, Color::White()};
    const Ref<SceneObject> object = &sparkle.Owner();
    sparkle.SetColor(Tints[index % 2]);
    sparkle.GetRectTransform().SetAnchoredPosition(from);
    object->SetLocalScale({});
    object->SetActive(true);
    motions.Track(
        Sequence()
            .Insert(0, PartMotions::Move(&sparkle.GetRectTransform(), from, to, FlySeconds).Ease(Ease::OutCubic))
            .Insert(0, Tween(0.0f, spin, FlySeconds,
                             [=](float degrees) {
                                 object->SetLocalEuler({0, 0, degrees});
                             }))
            .Insert(0, PartMotions::Scale(object, 0, size, growSeconds).Ease(Ease::OutBack))
            .Insert(growSeconds, PartMotions::Scale(object, size, 0, FlySeconds - growSeconds).Ease(Ease::InQuad))
            .OnComplete([=] { object->SetActive(false); })
            .Delay(delay)
            .Clock(clock)
            .Link(object)
            .Start());
}

void PowerSparkleBurst::Play(const RectTransform& target) {
    constexpr float MinReach = 0.55f, MaxReach = 1.05f, StartReach = 0.15f, MinSize = 0.6f, MaxSize = 1.2f,
                    MaxDelay = 0.12f, MaxSpinDegrees = 200;
    Stop();
    Owner().SetPosition(target.Owner().ToWorld(Vector3(target.GetRect().Center())));
    const float radius = target.Height() / 2 * target.Owner().WorldScale().y / Max(Owner().WorldScale().y, 0.0001f);
    for (size_t i = 0; i < sparkles.size(); ++i) {
        const Vector2 way = SparkleFlight::Direction(i, sparkles.size()) * (radius * Random::Range(MinReach, MaxReach));
        const SparkleFlight flight{.from = way * StartReach,
                                   .to = way,
                                   .size = Random::Range(MinSize, MaxSize),
                                   .delay = Random::Range(0.0f, MaxDelay),
                                   .spin = Random::Range(-MaxSpinDegrees, MaxSpinDegrees),
                                   .clock = TweenClock::Unscaled};
        flight.Start(*sparkles[i], i, _motions);
    }
}

void PowerSparkleBurst::Stop() {
    _motions.Kill();
    for (const Ref<Image>& sparkle : sparkles) sparkle->Owner().SetActive(false);
}

}  // namespace flumeway
