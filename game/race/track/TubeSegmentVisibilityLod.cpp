#include "game/race/track/TubeSegmentVisibilityLod.h"

#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "game/race/flow/EventBus.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/PickupFeedback.h"
#include "game/race/track/SceneManager.h"
#include "game/race/track/TubeSceneController.h"

namespace flumeway {

using namespace engine;

FIELDS(TubeSegmentVisibilityLod)

namespace {

constexpr bool IsFeatureEnabled = false;  // for levels that don't ask for it themselves
Static<Ref<TubeSegmentVisibilityLod>> inUse;

}  // namespace

void TubeSegmentVisibilityLod::Activate(const Tubes& tubes, bool force) {
    if (!IsFeatureEnabled && !force) return Deactivate();
    if (!*inUse) {
        const Ref<LevelManager> levels = LevelManager::Instance();
        if (!levels || !levels->DefaultLevelGenerator) return;
        SceneObject& host = levels->DefaultLevelGenerator->Owner();
        const Ref<TubeSegmentVisibilityLod> there = host.GetComponent<TubeSegmentVisibilityLod>();
        inUse = there ? there : &host.AddComponent<TubeSegmentVisibilityLod>();
    }
    (*inUse)->SetEnabled(true);
    (*inUse)->RegisterSegments(tubes);
}

void TubeSegmentVisibilityLod::Deactivate() {
    if (!*inUse) return;
    for (const SegmentEntry& segment : std::exchange((*inUse)->segments, {}))
        if (segment.Tube) segment.Tube->SetSegmentMeshesVisible(true);
    (*inUse)->playerTransform = nullptr;
    (*inUse)->SetEnabled(false);
}

void TubeSegmentVisibilityLod::RegisterSegments(const Tubes& tubes) {
    segments.clear();
    playerTransform = nullptr;
    for (const Ref<TubeSceneController>& tube : tubes) {
        if (!tube) continue;
        SegmentEntry segment{.Tube = tube, .AlwaysVisible = tube->ShouldBypassSegmentVisibilityLod()};
        tube->GetSegmentHeightRange(segment.MinY, segment.MaxY);
        if (!segment.AlwaysVisible) tube->SetSegmentMeshesVisible(true);
        segments.push_back(segment);
    }
}

bool TubeSegmentVisibilityLod::ShouldShowSegment(const SegmentEntry& segment, float playerY) {
    const float margin = segment.MeshesVisible ? BehindHideVerticalDistance : BehindShowVerticalDistance;
    return playerY + AheadVerticalMargin >= segment.MaxY || segment.MinY - playerY <= margin;
}

void TubeSegmentVisibilityLod::ApplyVisibility(bool force) {
    if (segments.empty()) return;
    if (!playerTransform) {
        playerTransform = FindPlayerPlace();
        force = true;
    }
    if (!playerTransform) return;
    const float playerY = playerTransform->Position().y;
    for (SegmentEntry& segment : segments) {
        if (!segment.Tube) continue;
        const bool visible = segment.AlwaysVisible || ShouldShowSegment(segment, playerY);
        if (!force && visible == segment.MeshesVisible) continue;
        segment.Tube->SetSegmentMeshesVisible(visible);
        segment.MeshesVisible = visible;
    }
}

void TubeSegmentVisibilityLod::ForceRefresh() {
    playerTransform = nullptr;
    ApplyVisibility(true);
}

void TubeSegmentVisibilityLod::OnFrame() {
    if (Time::Now() < nextCheckTime) return;
    nextCheckTime = Time::Now() + double(CheckInterval);
    ApplyVisibility(false);
}

void TubeSegmentVisibilityLod::OnEnable() { EventBus::OnRevive.Add(this, &TubeSegmentVisibilityLod::ForceRefresh); }
void TubeSegmentVisibilityLod::OnDisable() { EventBus::OnRevive.Remove(this, &TubeSegmentVisibilityLod::ForceRefresh); }
void TubeSegmentVisibilityLod::OnDestroy() {
    if (*inUse == Ref<TubeSegmentVisibilityLod>(this)) inUse = nullptr;
}

}  // namespace flumeway
