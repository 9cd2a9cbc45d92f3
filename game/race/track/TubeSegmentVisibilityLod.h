// Hides the meshes of tubes that lie far above the player, who has left them behind, and shows them again when the
// player comes back. It stands on the level generator's object.
#pragma once

#include "engine/scene/Component.h"
#include "game/race/track/ILevelGenerator.h"

namespace flumeway {

class TubeSegmentVisibilityLod : public engine::Component {
    COMPONENT_TYPE(TubeSegmentVisibilityLod, engine::Component)

public:
    static constexpr float CheckInterval = 0.25f;  // seconds
    static constexpr float AheadVerticalMargin = 8;
    // A tube hides when its lower end is so far above the player, and shows again below the second.
    static constexpr float BehindHideVerticalDistance = 90, BehindShowVerticalDistance = 65;

    using Tubes = std::vector<engine::Ref<TubeSceneController>>;
    static void Activate(const Tubes& tubes, bool force);  // without force only where the feature is on
    static void Deactivate();                              // shows all and forgets them
    void ForceRefresh();

    struct SegmentEntry {
        engine::Ref<TubeSceneController> Tube;
        float MinY = 0, MaxY = 0;
        bool AlwaysVisible = false;
        bool MeshesVisible = true;
    };
    static bool ShouldShowSegment(const SegmentEntry& segment, float playerY);

protected:
    void OnEnable() override;
    void OnDestroy() override;
    void OnFrame() override;

private:
    void RegisterSegments(const Tubes& tubes);
    void ApplyVisibility(bool force);

    std::vector<SegmentEntry> _segments;
    engine::Ref<engine::SceneObject> _playerTransform;
    double _nextCheckTime = 0;
};

}  // namespace flumeway
