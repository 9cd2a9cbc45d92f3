/*
 * Sets up riders on an endless slide or in the finish pool, and lets scripts steer them and hang
 * effects on them. The ride step replaces any earlier stage and makes an EffectsRide, which holds
 * the track, the riders, the camera and the present angle and height. Steer and fly only change
 * those last two values, and OnFrame turns them into places on the next frames. Steer, effect,
 * carry and fly look the ride up in the scene and throw if there is none, so a ride step has to
 * come first.
 */
#include "game/debug/EffectsStage.h"

#include "engine/async/Tween.h"
#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/data/Assets.h"
#include "engine/picture/Animator.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Environment.h"
#include "engine/picture/ParticleSystem.h"
#include "engine/picture/Renderer.h"
#include "engine/scene/Scene.h"
#include "engine/system/Script.h"
#include "game/debug/StageParts.h"
#include "game/debug/StageTrack.h"
#include "game/presentation/effects/FxManager.h"
#include "game/presentation/world/Sea.h"

namespace flumeway {

using namespace engine;

namespace {

constexpr Vector3 Eye{0, 3.05f, -6.5f}, View{0, -0.13f, 1};  // of the race, in the slide's frame

// Carries its riders along, and the camera behind the first.
class EffectsRide : public Component {
    COMPONENT_TYPE(EffectsRide, Component)

public:
    // Stays null in the pool, and OnFrame then leaves riders and camera where they were put.
    std::unique_ptr<StageTrack> track;
    struct Rider {
        Ref<SceneObject> object;
        // Metres ahead of the shared way, and degrees added to the shared angle.
        float ahead, angle;
    };
    std::vector<Rider> riders;
    Ref<SceneObject> eye;
    // Metres a second, metres along the track, degrees up the wall, and metres above the slide; a
    // height of 0 means sliding.
    float speed = 26, way = 20, angle = 0, height = 0;

    static Ref<EffectsRide> Current() { return Scenes::FindComponent<EffectsRide>(); }

protected:
    void OnFrame() override {
        if (!track) return;
        way += speed * Time::Delta();
        // Jumps back while 130 metres are still left, so that the rider 19 metres ahead never runs
        // off the end and the camera still has slide before it.
        if (way > track->Length() - 130) way = 20;
        for (const Rider& rider : riders) {
            Matrix4 place = track->PlaceAt(way + rider.ahead, rider.angle + angle, 0.10f);
            // In the air a rider's own angle becomes a distance to the side, 0.14 metres a degree:
            // 30 gives 4.2. The steered angle does not move riders here.
            if (height > 0)
                place = track->FrameAt(way + rider.ahead) *
                        Matrix4::Transform({rider.angle * 0.14f, height, 0}, {}, Vector3::One());
            rider.object->SetPlace(place.Position(), Quaternion::LookRotation(place.Column(2), place.Column(1)));
        }
        // The camera rolls by only 0.7 of the steered angle: at 60 degrees it turns 42, and the
        // rest shows as the rider climbing the wall.
        const Matrix4 frame =
            track->FrameAt(way) * Matrix4::Transform({}, Quaternion::Euler(0, 0, angle * 0.7f), Vector3::One());
        const Vector3 behind = height > 0 ? Vector3(0, height + 4.3f, -6.9f) : Eye,
                      view = height > 0 ? Vector3(0, -0.42f, 1) : View;
        eye->SetPlace(frame.Point(behind),
                      Quaternion::LookRotation(frame.Direction(view), frame.Direction(Vector3::Up())));
    }
    void OnLateFrame() override { HideAllBut(Owner()); }
};
FIELDS(EffectsRide)

SceneObject& PutRiderIn(SceneObject& root, const std::string& name, const std::string& ring, const char* pose) {
    SceneObject& object = SceneObject::Create(name, &root);
    PutRider(object, name, ring, pose);
    return object;
}

void BuildSlide(EffectsRide& ride, SceneObject& root) {
    std::vector<Vector3> course;
    // 26 points, each 30 further on and 4.4 lower, from a height of 130 down to 20, while the sine
    // swings the course up to 26 to either side.
    for (int i = 0; i < 26; ++i) course.push_back({26 * Sin(float(i) * 0.55f), 130 - float(i) * 4.4f, float(i) * 30});
    ride.track = std::make_unique<StageTrack>(course);
    ride.track->Build(root);
    struct One {
        const char *name, *ring;
        float ahead, angle;
    };
    // The first one must stay first and at 0 ahead: the camera follows that spot, and the effect
    // step plays at riders.at(0).
    for (const One& one : {One{"pip", "donut", 0, 0}, One{"max", "lifebuoy", 6.5f, 30}, One{"nia", "duck", 13, -26},
                           One{"fen", "melon", 19, 14}})
        ride.riders.push_back({&PutRiderIn(root, one.name, one.ring, "center"), one.ahead, one.angle});
}

void BuildPool(EffectsRide& ride, SceneObject& root) {
    constexpr float water = 0.9f;
    Copy(*Assets::Template("models/pool"), {0, 0, 2}, {}, &root).Find("Target")->SetActive(false);
    SceneObject& me = PutRiderIn(root, "pip", "donut", "PodiumWin");
    // Turned round to face the camera, which stands at z -10.4 and looks forward.
    me.SetPlace({0, water + 0.1f, -1}, Quaternion::Euler(0, 180, 0));
    Copy(*Assets::Template("effects/Calm water"), &me);
    // Listed so that effect, carry and fly find a rider here too.
    ride.riders.push_back({&me, 0, 0});
    Copy(*Assets::Template("models/island_large"), {-30, -4, 46}, {}, &root);
    ride.eye->SetPlace({0, 4.6f, -10.4f}, Quaternion::LookRotation(Vector3(0, -0.5f, 10.4f)));
    ride.eye->GetComponent<Camera>()->fieldOfView = 54;
}

Task<> Ride(Json step) {
    if (const Ref<EffectsRide> before = EffectsRide::Current()) Destroy(&before->Owner());
    SceneObject& root = SceneObject::Create("Effects");
    EffectsRide& ride = root.AddComponent<EffectsRide>();
    root.AddComponent<FxManager>();
    // Set before the builders run, because BuildPool moves this camera and changes its field of
    // view.
    ride.eye = &PutCamera(root, 70).Owner();
    const Ref<EnvironmentAsset> light = Assets::Get<EnvironmentAsset>("environments/" + step["light"].AsText("day"));
    if (!light) throw std::runtime_error("there is no such light");
    Environment::Apply(light->settings);
    MakeSea(root);
    // Anything but the text "pool" builds the slide. The comma keeps the speed within the else
    // branch.
    if (step["ride"].AsText("") == "pool") BuildPool(ride, root);
    else BuildSlide(ride, root), ride.speed = step["ride"].AsSingle(26);
    co_await NextFrame();
}

Ref<EffectsRide> Needed() {
    const Ref<EffectsRide> ride = EffectsRide::Current();
    if (!ride) throw std::runtime_error("nobody rides");
    return ride;
}

Task<> Steer(Json step) {
    const Ref<EffectsRide> ride = Needed();
    // Starts from the angle of this moment, so a second steer goes on from wherever the first has
    // come to.
    const float from = ride->angle, to = step["steer"].AsSingle();
    // The step returns at once while the tween runs on. It is linked to the ride because its
    // callback writes to it.
    Tween(from, to, step["seconds"].AsSingle(0.5f), [ride](float angle) { ride->angle = angle; }).Link(ride).Start();
    co_return;
}

Ref<SceneObject> EffectNamed(const Json& name) {
    const Ref<SceneObject> effect = Assets::Template(name.AsText());
    if (!effect) throw std::runtime_error("there is no effect " + name.AsText());
    return effect;
}

Task<> Effect(Json step) {
    const Ref<EffectsRide> ride = Needed();
    SceneObject& rider = *ride->riders.at(0).object;
    const Json& at = step["at"];
    // "at" is in the rider's own frame and turns with him up the wall; without it the effect plays
    // at his origin.
    const Vector3 place =
        rider.ToWorld(step.Has("at") ? Vector3(at[0].AsSingle(), at[1].AsSingle(), at[2].AsSingle()) : Vector3());
    FxManager::Instance()->Play(EffectNamed(step["effect"])->GetComponent<FxObject>(), place, rider.Rotation());
    co_return;
}

Task<> Carry(Json step) {
    const Ref<EffectsRide> ride = Needed();
    const std::string& on = step["on"].AsText();
    // One copy for each entry: the camera alone, all riders, or the part of that name below each
    // rider.
    std::vector<Ref<SceneObject>> carriers;
    if (on == "camera") carriers.push_back(ride->eye);
    else
        for (const EffectsRide::Rider& rider : ride->riders)
            carriers.push_back(on.empty() ? rider.object : rider.object->FindBelow(on));
    for (const Ref<SceneObject>& carrier : carriers) {
        SceneObject& effect = Copy(*EffectNamed(step["carry"]), carrier.Get());
        for (const Ref<ParticleSystem>& particles : effect.FindAllBelow<ParticleSystem>()) particles->Play(false);
    }
    co_return;
}

Task<> Drop(Json step) {
    // Copies bear the template's name with "(Clone)" after it. The loop runs until none is found,
    // so one drop clears an effect carried by all four riders.
    const std::string name = step["drop"].AsText() + "(Clone)";
    while (const Ref<SceneObject> effect = Scenes::FindObject(name)) Destroy(effect);
    co_return;
}

Task<> Fly(Json step) {
    const Ref<EffectsRide> ride = Needed();
    ride->height = step["fly"].AsSingle();
    for (const EffectsRide::Rider& rider : ride->riders) {
        // Back at a height of 0 the riders take up the sliding pose again.
        rider.object->FindBelow<Animator>()->Play(ride->height > 0 ? "glider" : "center", 0, 0);
        const Ref<SceneObject> wing = rider.object->FindBelow("Wing");
        // Only an empty wing gets a kite, so a second fly step with another height does not add
        // one more.
        if (ride->height > 0 && wing->Children().empty())
            Copy(*Assets::Template("models/glider_kite"), wing.Get()).SetLocalPlace({}, {});
    }
    co_return;
}

}  // namespace

void EffectsStage::AddSteps() {
    Script::AddStep("ride", Ride, "text|number light:text");
    Script::AddStep("steer", Steer, "number seconds:number");
    Script::AddStep("effect", Effect, "text|object at:list");
    Script::AddStep("carry", Carry, "text|object on:text");
    Script::AddStep("drop", Drop, "text");
    Script::AddStep("fly", Fly, "number");
}

}  // namespace flumeway
