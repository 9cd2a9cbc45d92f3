// A character on its floatie, as a figure in scenes of the interface: the showcase, the leagues' tower. The view owns
// what it is given.
#pragma once

#include "engine/scene/Component.h"

namespace flumeway {

enum class AvatarAnimations { Idle = 0, Cheering = 1, Neutral = 2 };

class PlayerAvatarView : public engine::Component {
    COMPONENT_TYPE(PlayerAvatarView, engine::Component)

public:
    using Object = engine::Ref<engine::SceneObject>;
    static constexpr int POSE_END_OF_FRAME_WAITS = 2;
    static constexpr engine::Vector3 AVATAR_ORIGIN_OFFSET{-0.05f, 0.15f, -0.3f};

    Object _avatarOrigin;
    Object _floatieOrigin;

    // Both take the layer of their origin. A character's own ring and glider, those of races, are switched off.
    void SetAvatar(Object character);
    void SetFloatie(Object floatie);
    void ClearAvatar();
    void PlayAnimation(AvatarAnimations animation, float delay = 0);  // seconds; a frame later at the least
    void KeepShowcaseAnimatorAlive();

protected:
    void OnDestroy() override { ClearAvatar(); }

private:
    engine::Routine Pose(Object avatar, AvatarAnimations animation, float delay);

    Object _avatar;
};

}  // namespace flumeway
