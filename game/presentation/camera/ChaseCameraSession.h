// Whether a race is chased, and the way into and out of the chase while it runs.
#pragma once

#include <string>

namespace flumeway {

struct ChaseCameraModes {  // why, or why not; none while the feature is off
    static constexpr const char* Chase = "chase";
    static constexpr const char* OffFirstTime = "off_first_time";  // the player is not that far yet
    static constexpr const char* OffMode = "off_mode";             // not for this kind of race
    static constexpr const char* OffCustomLevel = "off_custom_level";
};

struct ChaseGateInput {
    bool ConfigEnabled = false;
    int FirstTimeAppearance = 0, CurrentLevel = 0;
    bool ForceChase = false, ForceOff = false;
    bool IsNormalMode = false, IsCustomLevel = false;
};

struct ChaseCameraGate {
    static bool Decide(const ChaseGateInput& input, std::string& mode);
};

enum class ChaseSessionStep { Inactive = 0, Hold = 1, Seed = 2, Snap = 3, Continue = 4 };

// Short gaps in what is known of the rider are bridged; a longer one blends over to the rig's own view. Seconds.
class ChaseCameraSession {
public:
    static constexpr float BlendOutDuration = 0.35f, GraceSeconds = 0.065f;

    void Reset(bool snapNext);  // the next chase begins without easing in
    ChaseSessionStep Advance(bool hasInput, bool handedOver, float deltaTime, double time);
    bool IsActive() const { return isActive; }
    bool IsBlendingOut(double time) const;
    float BlendOutWeight(double time) const;                   // of the rig's own view, 0 to 1
    float SeedBlendWeight() const { return seedBlendWeight; }  // the same when the chase began again; -1: it was over

private:
    bool isActive = false, _snapNext = false;
    float seedBlendWeight = -1, _heldSeconds = 0;
    double _blendStartTime = -1;  // -1: it doesn't blend
};

}  // namespace flumeway
