// What a fallen player is offered, and what taking or refusing it does: it chooses the way back, takes the price,
// revives or leaves the race. It has no interface; ReviveScreen shows it.
//
// An offer is taken or refused once. Whatever is asked after that is ignored, until Reopen.
#pragma once

#include <functional>

namespace flumeway {

class ReviveOffer {
public:
    enum class Way { Automatic, Free, Video, Gems };

    Way Begin();                       // after a fall: the rivals wait
    Way PaidWay(bool afterLostVideo);  // gems or a video; reports an offer of gems as shown
    void Reopen();                     // what was taken has failed
    bool IsAutomatic() const { return _autoReviveActive; }
    bool AwaitsVideo() const { return _reviveTriggered && !_exitTriggered; }  // taken, and not refused since

    static int LostCoins();  // by not going on
    static int GemCost();
    static float Seconds(Way way);  // until it runs out, or happens by itself

    void TakeFree();
    void TakeBehindCover(std::function<void()> onRevived);  // the automatic way; called while the cover hides it
    bool TakeVideo();                                       // false: there is none
    bool TakeGems();                                        // false: the player has too few
    static bool BuyGems(std::function<void(bool success)> onEnded);  // false: the shop cannot begin
    void Refuse();

private:
    bool _autoReviveActive = false;
    bool _reviveTriggered = false;  // also by a refusal
    bool _exitTriggered = false;
};

}  // namespace flumeway
