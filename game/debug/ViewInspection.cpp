#include "game/debug/ViewInspection.h"

#include "engine/input/Screen.h"
#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "engine/interface/Mask.h"
#include "engine/scene/Scene.h"
#include "engine/system/Script.h"
#include "game/foundation/texts/Localization.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

namespace {

constexpr float LabelTolerance = 3;  // units of the canvas

// Whether all letters lie inside, seen from there.
bool HoldsLetters(const RectTransform& place, Label& label) {
    const Rect rect = place.GetRect();
    const Matrix4 toPlace = place.Owner().World().AffineInverse() * label.Owner().World();
    for (const TextCharacter& letter : label.Characters()) {
        if (!letter.isVisible) continue;
        for (const Vector3 corner : letter.corners) {
            const Vector3 at = toPlace.Point(corner);
            const float outside = Max(Max(rect.x - at.x, at.x - rect.Right()), Max(rect.y - at.y, at.y - rect.Top()));
            if (outside > LabelTolerance) return false;
        }
    }
    return true;
}

// The nearest nine-slice under the label's middle, or the screen. None in a masked list, whose rows leave both.
const RectTransform* PanelOf(const Label& label) {
    const RectTransform& own = label.GetRectTransform();
    const Vector2 middle = own.LocalToScreen(own.GetRect().Center());
    for (Ref<SceneObject> above = label.Owner().Parent(); above; above = above->Parent()) {
        if (above->GetComponent<RectMask>()) return nullptr;
        const RectTransform* const place = RectTransform::Of(*above);
        const Ref<Image> image = above->GetComponent<Image>();
        const bool isSurface = image && image->ShownSprite() && image->ShownSprite()->border != Vector4();
        if (place && (isSurface || !above->Parent()) && place->ContainsScreenPoint(middle)) return place;
    }
    return nullptr;
}

std::string LackOfRoom(Label& label) {
    const Vector2 text = label.TextSize(), room = label.GetRect().Size();
    if (label.Overflow() == TextOverflow::Overflow && text.x > room.x + LabelTolerance)
        return Format("is {0:F0} wide in {1:F0}", text.x, room.x);
    if (label.LineCount() > 1 && text.y > room.y + LabelTolerance)
        return Format("is {0:F0} high in {1:F0}", text.y, room.y);
    const RectTransform* const panel = PanelOf(label);
    if (!panel || HoldsLetters(*panel, label)) return {};
    return panel->Owner().Parent() ? Format("leaves '{0}'", panel->Owner().Name()) : "leaves the screen";
}

void InspectLabels(const SceneObject& object, const std::string& path, std::vector<std::string>& problems) {
    if (!object.IsActive() || CanvasGroup::AlphaOf(object) <= 0 || object.LocalScale().x == 0) return;
    if (const Ref<Label> label = object.GetComponent<Label>(); label && label->IsEnabled()) {
        const std::string lack = LackOfRoom(*label);
        if (!lack.empty()) problems.push_back(Format("{0}: \"{1}\" {2}", path, label->Text(), lack));
    }
    for (const SceneObject* const child : object.Children())
        InspectLabels(*child, path + "/" + child->Name(), problems);
}

Ref<UIView> PlacedView(const Type& type, bool withInactive) {
    for (const Ref<UIView>& view : Scenes::FindComponents<UIView>(withInactive))
        if (view->GetType().Is(type)) return view;
    return nullptr;
}

Task<> InspectView(Json step) {
    const std::string& name = step["inspect"].AsText();
    const Type* const type = Type::Find(name);
    const Ref<UIView> view = type ? PlacedView(*type, false) : nullptr;
    if (!view || CanvasGroup::AlphaOf(view->Owner()) <= 0) throw std::runtime_error(name + " is not open");
    for (const std::string& problem : ViewInspection::LabelsWithoutRoom(view->Owner()))
        Log::Error("At {0} x {1}, {2}", Screen::Width(), Screen::Height(), problem);
    co_return;
}

Task<> UseLongestTexts(Json step) {
    Ref<LocalizationDebugger> debugger = Scenes::FindComponent<LocalizationDebugger>();
    if (!debugger) {
        debugger = &SceneObject::Create("Longest texts").AddComponent<LocalizationDebugger>();
        Scenes::KeepAcrossLoads(debugger->Owner());
    }
    debugger->longestStringModeEnabled = step["longestTexts"].AsBoolean();
    Localization::TranslateAll();
    co_await NextFrame();
}

std::string DescribeViewTypes() {
    Json shown = Json::Array(), never = Json::Array();
    const std::vector<const Type*> types = Type::All();
    for (const Type* const type : types) {
        if (!type->Is(TypeOf<UIScreen>()) && !type->Is(TypeOf<UIPopup>())) continue;
        const Ref<UIView> placed = PlacedView(*type, true);
        const bool exists = (placed && &placed->GetType() == type) ||
                            Assets::Exists(Format("ui/screens/{0}", type->name)) ||
                            Assets::Exists(Format("ui/popups/{0}", type->name));
        if (exists) shown.Add(type->name);
        else if (std::ranges::count(types, type, &Type::base) == 0) never.Add(type->name);
    }
    return Json::Object({{"withTemplate", shown}, {"withoutTemplate", never}}).ToText();
}

}  // namespace

std::vector<std::string> ViewInspection::LabelsWithoutRoom(const SceneObject& view) {
    std::vector<std::string> problems;
    InspectLabels(view, view.Name(), problems);
    return problems;
}

void ViewInspection::AddSteps() {
    Script::AddStep("inspect", InspectView, "text");
    Script::AddStep("longestTexts", UseLongestTexts, "boolean");
    Script::AddState("viewTypes", DescribeViewTypes);
}

}  // namespace flumeway
