/*
 * Plays the shark's entrance over a screen and shows its tutorial message in the same view. Create
 * builds the parts once and leaves them hidden. Play fills them and starts the motions of the
 * whole show together, the later ones delayed, with a timer that ends in Finish. Finish hides the
 * show and calls the stored callback, which also marks that a show is running. The message has a
 * motion handle of its own, so show and message can overlap, and the view object stays active
 * while either needs it.
 */
#include "game/features/powertiers/ui/SharkModeIntroView.h"

#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "game/features/powertiers/ui/BuiltParts.h"
#include "game/features/powertiers/ui/PowerSparkleBurst.h"
#include "game/ui/animation/PartMotions.h"

namespace flumeway {

using namespace engine;

FIELDS(SharkModeIntroView)

namespace {

Image& NewIntroImage(std::string name, SceneObject& parent, Ref<Sprite> sprite, float size) {
    Image& image = BuiltParts::NewImage(std::move(name), parent, {0.5f, 0.5f}, {0.5f, 0.5f});
    image.SetSprite(sprite);
    image.SetPreserveAspect(true);
    image.GetRectTransform().SetSizeDelta({size, size});
    image.Owner().SetActive(false);
    return image;
}

// Makes a text that shrinks to fit instead of breaking: at size 120 its box is 312 high and the
// letters may go down to 60. The look is read from like, so Look::text must be set.
Label& NewIntroLabel(std::string name, SceneObject& parent, const Label& like, float fontSize, float y) {
    constexpr float MessageWidth = 800;
    RectTransform& rect = BuiltParts::NewRect(std::move(name), parent);
    rect.SetSizeDelta({MessageWidth, fontSize * 2.6f});
    rect.SetAnchoredPosition({0, y});
    Label& label = rect.Owner().AddComponent<Label>();
    label.SetFont(like.GetFont());
    label.SetStyle(like.GetStyle());
    label.SetColor(like.GetColor());
    label.SetWrap(false);
    label.SetAutoSize(true);
    label.SetAutoSizeRange(fontSize / 2, fontSize);
    return label;
}

}  // namespace

SharkModeIntroView& SharkModeIntroView::Create(Canvas& screen, const Look& look) {
    CanvasGroup& layer = BuiltParts::NewLayer("SharkModeIntro", screen.Owner(), SortingOrder);
    layer.blocksRaycasts = layer.interactable = false;
    SharkModeIntroView& view = layer.Owner().AddComponent<SharkModeIntroView>();
    view.Build(look);
    return view;
}

void SharkModeIntroView::Build(const Look& look) {
    constexpr float RaysSize = 1100, SparkleSize = 70, TextFontSize = 120, SubTextFontSize = 64, SubTextOffsetY = -115;
    constexpr float MessageTitleFontSize = 96, MessageTitleY = 90, MessageTextFontSize = 64, MessageTextY = -70;
    constexpr Color RaysTint{1, 0.85f, 0.3f, 0.9f};
    _rays = &NewIntroImage("Rays", Owner(), look.rays, RaysSize);
    _rays->SetColor(RaysTint);
    for (Ref<Image>& sparkle : _sparkles) sparkle = &NewIntroImage("Sparkle", Owner(), look.sparkle, SparkleSize);
    // Sprite and size depend on the show, so Play sets both.
    _icon = &NewIntroImage("Icon", Owner(), nullptr, 0);
    _textLabel = &NewIntroLabel("Text", Owner(), *look.text, TextFontSize, 0);
    // A child of the main text: it moves, scales and hides with it and needs no motion of its own.
    _subTextLabel = &NewIntroLabel("SubText", _textLabel->Owner(), *look.text, SubTextFontSize, SubTextOffsetY);
    _textLabel->Owner().SetActive(false);
    // Kept so that a show without a colour gets this one back after a tinted show.
    _textColor = look.text->GetColor();
    _message = &BuiltParts::NewRect("Message", Owner()).Owner();
    _messageTitle = &NewIntroLabel("Title", *_message, *look.text, MessageTitleFontSize, MessageTitleY);
    _messageTitle->SetCase(LetterCase::Upper);
    _messageText = &NewIntroLabel("Text", *_message, *look.text, MessageTextFontSize, MessageTextY);
    _messageText->SetWrap(true);
    // No callback is stored yet, so this turns the whole view off too.
    HideMessage();
}

Vector2 SharkModeIntroView::CentreOf(Ref<RectTransform> rect) const {
    return rect ? Owner().ToLocal(rect->Owner().ToWorld(Vector3(rect->GetRect().Center()))).XY() : Vector2();
}

// All times are shares of show.seconds. With 2 seconds the icon flies out until 0.7, the text pops
// from 0.5, everything leaves from 1.5, and Finish comes at 2. The flight out ends before the
// flight back begins, so the two never pull at the icon together.
void SharkModeIntroView::Play(const Show& show, std::function<void()> onIconHome) {
    constexpr float FlyShare = 0.35f, TextDelayShare = 0.25f, OutShare = 0.25f, BurstAtShare = 0.3f;
    constexpr float TextPopSeconds = 0.25f, TextOffsetY = -260, IconEndScale = 2.5f, DefaultIconSize = 150;
    // Must come before the new callback is stored: it ends a running show and calls that show's
    // callback, and would otherwise use up the new one.
    Finish();
    _onIconHome = std::move(onIconHome);
    Owner().SetActive(true);
    Owner().SetAsLastSibling();
    const float scale = Max(show.scale, 0.01f), fly = FlyShare * show.seconds, out = OutShare * show.seconds;
    const float outAt = show.seconds - out, textDelay = TextDelayShare * show.seconds;
    const Vector2 home = CentreOf(show.from), stage = CentreOf(show.at);
    const auto place = [](Graphic& part, Vector2 at, float size) {
        part.Owner().SetActive(true);
        part.GetRectTransform().SetAnchoredPosition(at);
        part.Owner().SetLocalScale(Vector3::One() * size);
    };

    const Ref<RectTransform> icon = &_icon->GetRectTransform();
    // Converts the height of the icon's home into this view's units, so that the icon starts as
    // large as it looks there: 80 high at world scale 0.5 gives 40 in a view of scale 1.
    const float iconSize =
        show.from ? show.from->Height() * show.from->Owner().WorldScale().y / Max(Owner().WorldScale().y, 0.0001f)
                  : DefaultIconSize;
    _icon->SetSprite(show.icon);
    icon->SetSizeDelta({iconSize, iconSize});
    place(*_icon, home, 1);
    _motions.Track(PartMotions::Move(icon, home, stage, fly).Ease(Ease::OutCubic).Start());
    _motions.Track(PartMotions::Scale(&icon->Owner(), 1, IconEndScale * scale, fly).Ease(Ease::OutBack).Start());
    _motions.Track(PartMotions::Move(icon, stage, home, out).Ease(Ease::InCubic).Delay(outAt).Start());
    _motions.Track(
        PartMotions::Scale(&icon->Owner(), IconEndScale * scale, 1, out).Ease(Ease::InCubic).Delay(outAt).Start());

    place(*_rays, stage, 0);
    _motions.Track(PartMotions::Scale(&_rays->Owner(), 0, scale, fly).Ease(Ease::OutCubic).Start());
    _motions.Track(PartMotions::Scale(&_rays->Owner(), scale, 0, out).Ease(Ease::InCubic).Delay(outAt).Start());

    _textLabel->SetText(show.text);
    _subTextLabel->SetText(show.subText);
    _textLabel->SetColor(show.textColor.value_or(_textColor));
    place(*_textLabel, stage + Vector2(0, TextOffsetY * scale), 0);
    // The pop must be over before the text shrinks again. The gap is half the show, so shows under
    // 0.5 seconds shorten the pop: 0.4 seconds leaves 0.2.
    _motions.Track(PartMotions::Scale(&_textLabel->Owner(), 0, scale, Clamp(outAt - textDelay, 0.01f, TextPopSeconds))
                       .Ease(Ease::OutBack)
                       .Delay(textDelay)
                       .Start());
    _motions.Track(PartMotions::Scale(&_textLabel->Owner(), scale, 0, out).Ease(Ease::InBack).Delay(outAt).Start());

    // Starts at 0.3 of the show, just before the icon arrives at 0.35.
    Burst(stage, BurstAtShare * show.seconds, scale);
    _motions.Track(After(show.seconds, *this, [this] { Finish(); }));
}

// Sends each sparkle its own way round the centre, with random reach, size and delay so that the
// ring looks uneven. At scale 1 they travel 252 to 462 units.
void SharkModeIntroView::Burst(Vector2 centre, float delay, float scale) {
    constexpr float SparkleReach = 420, GrowShare = 0.3f;
    for (size_t i = 0; i < _sparkles.size(); ++i) {
        const Vector2 way =
            SparkleFlight::Direction(i, _sparkles.size()) * (SparkleReach * scale * Random::Range(0.6f, 1.1f));
        const SparkleFlight flight{.from = centre,
                                   .to = centre + way,
                                   .size = scale * Random::Range(0.6f, 1.3f),
                                   .delay = delay + Random::Range(0.0f, 0.1f),
                                   .growSeconds = GrowShare * SparkleFlight::FlySeconds};
        flight.Start(*_sparkles[i], i, _motions);
    }
}

void SharkModeIntroView::OnFrame() {
    constexpr float RaysSpinDegreesPerSecond = 90;
    SceneObject& rays = _rays->Owner();
    rays.SetLocalRotation(rays.LocalRotation() * Quaternion::Euler(0, 0, RaysSpinDegreesPerSecond * Time::Delta()));
}

void SharkModeIntroView::Finish() {
    // Killed first, so that no motion or end timer of this show goes on working on hidden parts.
    _motions.Kill();
    for (SceneObject* const part : Owner().Children())
        if (part != _message.Get()) part->SetActive(false);
    // A message that is still up keeps the view on after the show.
    Owner().SetActive(_message->IsActive());
    // The callback is taken out before it is called. It may thus start another Play, or call
    // Finish again, without being called twice.
    if (const std::function<void()> home = std::exchange(_onIconHome, nullptr)) home();
}

void SharkModeIntroView::ShowMessage(std::string title, std::string text) {
    constexpr float MessagePopSeconds = 0.3f;
    Owner().SetActive(true);
    Owner().SetAsLastSibling();
    _messageTitle->SetText(std::move(title));
    _messageText->SetText(std::move(text));
    _message->SetActive(true);
    _message->SetLocalScale({});
    _messageHandle.Cancel();
    // Unscaled, so the message also pops up while game time stands still.
    _messageHandle = PartMotions::Scale(_message, 0, 1, MessagePopSeconds).Ease(Ease::OutBack).Unscaled().Start();
}

void SharkModeIntroView::HideMessage() {
    _messageHandle.Cancel();
    _message->SetActive(false);
    Owner().SetActive(IsPlaying());
}

}  // namespace flumeway
