/*
 * Builds the map from templates and then keeps it in step with the player's stars and the
 * scrolling. Build walks the configured areas once, adding a sign and then a station for each
 * node, and hands the collected points to the ribbons and the colours to the sea. ShowPosition
 * later sets marks and signs from a point on that path, while OnLateFrame loads and releases
 * island pictures by their distance from the view.
 */
#include "game/meta/cups/map/ProgressionMapLayout.h"

#include "engine/core/Format.h"
#include "engine/input/Screen.h"
#include "engine/interface/Label.h"
#include "game/foundation/texts/Localization.h"
#include "game/meta/cups/map/ProgressionMapProgress.h"
#include "game/meta/cups/map/ProgressionMapViews.h"
#include "game/meta/cups/map/UIPathProgressBar.h"

namespace flumeway {

using namespace engine;

FIELDS(ProgressionMapLayout, pedestal, island, sign, islands, pedestals, start, ribbons, sea, seaColors, step, margin)

namespace {

RectTransform& PutOnMap(const SceneObject& original, SceneObject& parent, Vector2 place) {
    RectTransform& rect = *RectTransform::Of(Copy(original, &parent));
    // Anchored to the middle of the parent's bottom edge, so places count upwards from there and
    // sideways from the centre line.
    rect.SetAnchors({0.5f, 0}, {0.5f, 0});
    rect.SetAnchoredPosition(place);
    return rect;
}

}  // namespace

void ProgressionMapLayout::Build() {
    // The list of areas is the guard: while none are configured it stays empty, and a later call
    // can still build them.
    if (!areas.empty()) return;
    // The start is point 0, so pedestal n is point n, the same scale that GetMapPointPosition
    // uses.
    UIPathProgressBar::Stations path{start};
    std::vector<Color> fromTheTop;
    for (const ProgressionArea& area : ProgressionMapProgress::GetAreas()) {
        AddSign(area);
        const auto color = seaColors.find(area._worldId);
        for (size_t node = 0; node < area._areaNodes.size(); ++node) {
            path.push_back(AddStation(area, int(node)));
            // Nodes come from the bottom up but the gradient runs from the top, so each colour
            // goes in front. A world without a colour takes the fallback entry.
            fromTheTop.insert(fromTheTop.begin(), color != seaColors.end() ? color->second : seaColors[""]);
        }
    }
    if (fromTheTop.empty()) fromTheTop.push_back(seaColors[""]);
    fromTheTop.insert(fromTheTop.begin(), Color(fromTheTop.front()));  // for the margins
    fromTheTop.push_back(Color(fromTheTop.back()));
    sea->SetColors(std::move(fromTheTop));
    // Comes to two margins and one step per station: 10 stations with the default sizes give 840 +
    // 3300 = 4140. Without stations PlaceOf(0) lies one step below the first place, which leaves
    // just the margins.
    RectTransform::Of(Owner())->SetHeight(PlaceOf(int(stations.size())).y + margin + step.y);
    for (const Ref<UIPathProgressBar>& ribbon : ribbons) ribbon->SetPathPoints(path);
}

Vector2 ProgressionMapLayout::PlaceOf(int number) const {
    // Odd numbers stand left, even ones right: by default 1 is at (-210, 420) and 2 at (210, 750).
    return {number % 2 == 1 ? -step.x : step.x, margin + step.y * float(number - 1)};
}

Ref<RectTransform> ProgressionMapLayout::AddStation(const ProgressionArea& area, int nodeInArea) {
    constexpr int PicturesOfAWorld = 3;
    constexpr Vector2 IslandShift{110, 30};  // outwards, and up
    const int number = int(stations.size()) + 1;
    const Vector2 place = PlaceOf(number);
    RectTransform& rect = PutOnMap(*pedestal, *pedestals, place);
    // ProgressionMapScreen finds the pedestals by this name and reads the number from it, so both
    // must change together.
    rect.Owner().SetName(Format("Pedestal_{0}", number));
    rect.Owner().Find("Number")->GetComponent<Label>()->SetText(std::to_string(number));
    SceneObject& land =
        PutOnMap(*island, *islands, place + Vector2(Sign(place.x) * IslandShift.x, IslandShift.y)).Owner();
    land.SetAsFirstSibling();  // nearer ones stand before it
    stations.push_back({rect.Owner().Find("Reached"), land.Find("Picture")->GetComponent<Image>(),
                        Format("environments/{0}/map_{1}", area._worldId, nodeInArea % PicturesOfAWorld + 1)});
    // A cleared address keeps OnLateFrame from trying to load a picture that does not exist.
    if (!Assets::Exists(stations.back().address)) stations.back().address.clear();
    return &rect;
}

// Below the area's first island.
void ProgressionMapLayout::AddSign(const ProgressionArea& area) {
    constexpr float Aside = 1.55f, Lower = 190;
    // Must run before the area's own stations are added, as the count so far is the index of its
    // first node.
    const int firstNode = int(stations.size());
    const Vector2 first = PlaceOf(firstNode + 1);
    const Ref<EnvironmentMapElement> made = PutOnMap(sign->Owner(), *pedestals, {first.x * Aside, first.y - Lower})
                                                .Owner()
                                                .GetComponent<EnvironmentMapElement>();
    made->Init();
    made->m_MapName->SetText(Localization::TranslationOr(area._areaName, area._areaName));
    areas.push_back({made, firstNode, int(area._areaNodes.size())});
}

void ProgressionMapLayout::ShowPosition(float point) {
    for (size_t i = 0; i < stations.size(); ++i) stations[i].reachedMark->SetActive(point >= float(i + 1));
    for (size_t i = 0; i < areas.size(); ++i) {
        // The filled part of this area: with firstNode 2 and 4 nodes, point 3.4 gives 1.4 / 4 =
        // 0.35.
        const float share = InverseLerp(float(areas[i].firstNode), float(areas[i].firstNode + areas[i].nodes), point);
        areas[i].sign->Slider(share);
        // The ordinal goes on counting in later passes, so from the second pass on no sign is
        // locked. With 5 areas and ordinal 7, the area at index 2 is selected and the rest are
        // available.
        areas[i].sign->SetMapTo(int(i) > ProgressionMapProgress::UnlockedAreaOrdinal() ? MapElementState::LOCKED
                                : int(i) == ProgressionMapProgress::AreaIndex()        ? MapElementState::SELECTED
                                                                                       : MapElementState::AVAILABLE);
    }
}

void ProgressionMapLayout::OnLateFrame() {
    constexpr float Near = 1.1f, Far = 1.8f;  // screens from the middle of the view
    for (Station& station : stations) {
        const float away = Abs(station.picture->Owner().Position().y / float(Screen::Height()) - 0.5f);
        // Between Near and Far nothing changes, so small scrolls back and forth do not load and
        // release the same picture repeatedly.
        if (away > Far && station.loaded) Forget(station);
        if (away < Near && !station.loaded && !station.address.empty())
            station.loaded = Assets::Load<Sprite>(station.address);
        if (!station.loaded.Succeeded() || station.picture->IsEnabled()) continue;
        station.picture->SetSprite(station.loaded.Result());
        station.picture->SetEnabled(true);
    }
}

void ProgressionMapLayout::OnDisable() {
    for (Station& station : stations) Forget(station);
}

// Turning the picture off matters for the next load too: OnLateFrame skips pictures that are
// enabled and would not set the new sprite.
void ProgressionMapLayout::Forget(Station& station) {
    station.loaded.Release();
    station.picture->SetSprite(nullptr);
    station.picture->SetEnabled(false);
}

}  // namespace flumeway
