// The game's only way to full-screen advertisements. It pauses the game while one is up, lets one run at a time, and
// sees to it that each caller is called back no more than once, whether the answer comes late, twice or never.
#pragma once

#include "engine/core/Event.h"
#include "game/foundation/SingletonMB.h"

namespace flumeway {

struct AdsData;
struct TolvexBrumeInitCallbackResult;

class AdsController : public SingletonMB<AdsController> {
    COMPONENT_TYPE(AdsController, SingletonMB<AdsController>)

public:
    enum class InterstitialCategory { Any = -1, Fail = 0, Success = 1 };
    static constexpr float INTERSTITIAL_IN_FLIGHT_SECONDS = 45, REWARDED_PAUSE_RELEASE_SECONDS = 60,
                           REWARDED_HARD_TIMEOUT_SECONDS = 600, FOCUS_CALLBACK_GRACE_SECONDS = 3;

    engine::Event<> onRewardedTimedOut;  // before the caller is told false

    // Calls back when it is over, or at once when another one is up. Neither `reward` nor `category` changes anything.
    void ShowInterstitial(std::optional<int> reward, std::function<void()> onComplete, bool ignoreConditions,
                          std::string_view interstitialType, InterstitialCategory category = InterstitialCategory::Any);
    // False: another advertisement or purchase runs, nothing was begun, and `onComplete` is never called. True: it is
    // called exactly once, perhaps already, with whether the reward was earned. A continuation belongs to a purchase
    // that holds the MonetizationGate already.
    bool ShowRewarded(std::function<void(bool)> onComplete, std::string_view placement, bool isContinuation = false);

    bool IsAnswerMissing() const { return isAnswerMissing; }  // the player has left a video that was not answered
    bool IsAdShowPending() const;                             // always false without the protection below
    bool IsRvInFlightProtectionEnabled() const;

protected:
    void OnStart() override;
    void OnFrame() override;
    void OnDisable() override { ReleasePauses(); }
    void OnApplicationFocus(bool focused) override;

private:
    // One request. Whatever is answered, and however late, touches this one alone.
    struct Show {
        std::function<void(bool)> complete;
        double requestedAt = 0;  // unscaled seconds, as all times here
        double leftAt = 0;       // when the game went on
        double recoverAt = -1;   // when it counts as ended although no answer came; below 0: not set
        int gateFlow = 0;        // its number at the MonetizationGate; 0 where a purchase holds that
        bool pausesGame = false, isOver = false;
        void Pause();
        void Unpause();
    };
    using ShowPointer = std::shared_ptr<Show>;

    static ShowPointer Begin(ShowPointer& place, std::function<void(bool)> complete);
    static void Finish(ShowPointer show, bool result);
    static bool IsUp(const ShowPointer& show, float withinSeconds);
    void EndOverdue();
    void FollowMissingAnswer();
    void ReleasePauses();
    void OnTolvexBrumeInitFinished(const TolvexBrumeInitCallbackResult& result);

    ShowPointer interstitial, rewarded;  // the newest of each kind
    bool isAnswerMissing = false;
};

// Marks where on the screen an audible advertisement shows.
class AudioAdsPositionController : public engine::Component {
    COMPONENT_TYPE(AudioAdsPositionController, engine::Component)

public:
    engine::Ref<engine::SceneObject> rectTransform;
};

}  // namespace flumeway
