#include "game/race/track/TubeSegmentVisibilityLod.h"

#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "game/foundation/Utilities.h"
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
Static<Ref<TubeSegmentVisibilityLod>> _instance;

}  // namespace

void TubeSegmentVisibilityLod::Activate(const Tubes& tubes, bool force) {
    if (!IsFeatureEnabled && !force) return Deactivate();
    if (!*_instance) {
        const Ref<LevelManager> levels = LevelManager::Registered();
        if (!levels || !levels->DefaultLevelGenerator) return;
        _instance = &Utilities::GetOrAdd<TubeSegmentVisibilityLod>(levels->DefaultLevelGenerator->Owner());
    }
    (*_instance)->SetEnabled(true);
    (*_instance)->RegisterSegments(tubes);
}

void TubeSegmentVisibilityLod::Deactivate() {
    if (!*_instance) return;
    for (const SegmentEntry& segment : std::exchange((*_instance)->_segments, {}))
        if (segment.Tube) segment.Tube->SetSegmentMeshesVisible(true);
    (*_instance)->_playerTransform = nullptr;
    (*_instance)->SetEnabled(false);
}

void TubeSegmentVisibilityLod::RegisterSegments(const Tubes& tubes) {
    _segments.clear();
    _playerTransform = nullptr;
    for (const Ref<TubeSceneController>& tube : tubes) {
        if (!tube) continue;
        SegmentEntry segment{.Tube = tube, .AlwaysVisible = tube->ShouldBypassSegmentVisibilityLod()};
        tube->GetSegmentHeightRange(segment.MinY, segment.MaxY);
        if (!segment.AlwaysVisible) tube->SetSegmentMeshesVisible(true);
        _segments.push_back(segment);
    }
}

bool TubeSegmentVisibilityLod::ShouldShowSegment(const SegmentEntry& segment, float playerY) {
    const float margin = segment.MeshesVisible ? BehindHideVerticalDistance : BehindShowVerticalDistance;
    return playerY + AheadVerticalMargin >= segment.MaxY || segment.MinY - playerY <= margin;
}

void TubeSegmentVisibilityLod::ApplyVisibility(bool force) {
    if (_segments.empty()) return;
    if (!_playerTransform) {
        _playerTransform = FindPlayerPlace();
        force = true;
    }
    if (!_playerTransform) return;
    const float playerY = _playerTransform->Position().y;
    for (SegmentEntry& segment : _segments) {
        if (!segment.Tube) continue;
        const bool visible = segment.AlwaysVisible || ShouldShowSegment(segment, playerY);
        if (!force && visible == segment.MeshesVisible) continue;
        segment.Tube->SetSegmentMeshesVisible(visible);
        segment.MeshesVisible = visible;
    }
}

void TubeSegmentVisibilityLod::ForceRefresh() {
    _playerTransform = nullptr;
    ApplyVisibility(true);
}

void TubeSegmentVisibilityLod::OnFrame() {
    if (Time::Now() < _nextCheckTime) return;
    _nextCheckTime = Time::Now() + double(CheckInterval);
    ApplyVisibility(false);
}

void TubeSegmentVisibilityLod::OnEnable() { Listen(EventBus::OnRevive, &TubeSegmentVisibilityLod::ForceRefresh); }
void TubeSegmentVisibilityLod::OnDestroy() {
    if (*_instance == Ref<TubeSegmentVisibilityLod>(this)) _instance = nullptr;
}

}  // namespace flumeway
