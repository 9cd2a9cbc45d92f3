/*
 * Brings race messages into two columns: the side one shows them at once, the middle one, during a
 * race with power tiers, one at a time as a CentreToasterQueue decides. NewNotif first tries to
 * add to a message already at the side, then shows it there and submits it to the queue. OnFrame
 * ticks the queue and turns its answers into ShowCentre or SendCentreAway. _centreShown is the
 * object of the queue's current message, so the two are cleared together. OnCreate must have run
 * first, as it fills the template maps.
 */
#include "game/ui/notifications/NewNotificationView.h"

#include "engine/core/Time.h"
#include "engine/interface/RectTransform.h"
#include "game/features/powertiers/PowerTiersRuntime.h"
#include "game/features/powerups/hud/PowerUpView.h"
#include "game/foundation/motion/Motions.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/PlayerController.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

FIELDS(NotificationPrefab, Type, Prefab)
FIELDS(NotificationConfig, _prefabs, _layout)
FIELDS(NewNotificationView, _sideNotifications, _middleNotifications)

// A column.

void NotificationConfig::Init() {
    _layout->Init();
    _prefabsMap.clear();
    // If a type is listed twice, the later template wins.
    for (const NotificationPrefab& one : _prefabs) _prefabsMap[one.Type] = one.Prefab;
}

Ref<RectTransform> NotificationConfig::Area() const { return RectTransform::Of(_layout->Owner()); }

void NotificationConfig::SetShift(float down) {
    RectTransform& area = *Area();
    // The first call remembers the place, and later shifts are measured from it. A shift of 30 and
    // then of 50 ends 50 below, not 80.
    if (!_authoredPosition) _authoredPosition = area.AnchoredPosition();
    area.SetAnchoredPosition(*_authoredPosition - Vector2(0, down));
}

NotificationConfig::Widget NotificationConfig::TemplateOf(NotificationType type) const {
    const auto found = _prefabsMap.find(type);
    return found == _prefabsMap.end() ? nullptr : found->second;
}

NotificationConfig::Widget NotificationConfig::GetNotification(NotificationType type) const {
    const auto& items = _layout->ActiveItems;
    // Looks only at items now in the layout; null means that none of this type is up.
    const auto found = std::ranges::find_if(items, [&](const auto& item) { return item.second == type; });
    return found == items.end() ? nullptr : found->first;
}

NotificationConfig::Widget NotificationConfig::GetNotificationText(NotificationType type,
                                                                   NotificationType fallback) const {
    // The type's own template comes first, the fallback's only if there is none.
    const Widget own = TemplateOf(type), made = own ? own : TemplateOf(fallback);
    if (!made) return nullptr;
    // Filed under the type asked for, even when made from the fallback, so that GetNotification
    // finds it by that type later.
    const Ref<SceneObject> item = _layout->AddNewItem(&made->Owner(), type, made->_isPersistent);
    return item ? item->GetComponent<GameplayNotification>() : nullptr;
}

// The view.

void NewNotificationView::OnCreate() {
    _sideNotifications.Init();
    _middleNotifications.Init();
}

void NewNotificationView::OnStart() {
    EventBus::OnCountDownStart.Add(this, &NewNotificationView::Clear);
    EventBus::OnSlingshotPlay.Add(this, &NewNotificationView::Clear);
}

void NewNotificationView::Clear() {
    _sideNotifications.Clear();
    _middleNotifications.Clear();
    // The queue has to forget its message along with the layouts, or it would keep the place taken
    // for something that is no longer there.
    _centreQueue.Clear();
    _centreShown = nullptr;
}

void NewNotificationView::NewNotif(const NotifInfo& info) {
    // Merging comes before all else: a message that was added to another gets no item, no place in
    // the queue and no event.
    if (!GameManager::GameStarted() || TryMergeNotification(info)) return;
    // Without an active tier race, or without a template for the middle, the queue is left out.
    if (!PowerTiersRuntime::IsRaceActive() || !_middleNotifications.HasPrefab(info.Type)) return ShowNotification(info);
    // The side does not wait for the middle, so the event goes out now even if the large message
    // comes later or is dropped.
    if (const Widget side = ShowSide(info)) EventBus::OnNotificationShown.Raise(side);
    switch (_centreQueue.Submit(info, Time::Now())) {
        case CentreToasterQueue::Decision::ShowNow: return ShowCentre(info, 1);
        case CentreToasterQueue::Decision::JoinCurrent:
            // Showing the same object again is what lets a counter take its next text and icon. It
            // may be null if the layout could not show the item when its turn came.
            if (_centreShown) _centreShown->Show(info);
            return;
        case CentreToasterQueue::Decision::Wait: return;
    }
}

// Coins, gems and landings are added to the message that tells of them already.
bool NewNotificationView::TryMergeNotification(const NotifInfo& info) const {
    if (info.IsCentreOnly) return false;
    const bool isFlight = info.Type == NotificationType::FlightCoins, isLanding = info.Type == NotificationType::Land;
    if (!isFlight && !isLanding && info.Type != NotificationType::Coin && info.Type != NotificationType::Gem)
        return false;
    // A plain landing looks for the message of a perfect one; the other types look for their own.
    const Widget shown = _sideNotifications.GetNotification(isLanding ? NotificationType::PerfectLand : info.Type);
    // Flight coins add just the latest step, the others their whole amount.
    if (shown) shown->Merge(isFlight ? info.delta : info.Amount());
    // False if there was nothing to add to, and the caller then makes a new message.
    return bool(shown);
}

void NewNotificationView::ShowNotification(const NotifInfo& info) {
    const Widget centre = _middleNotifications.GetNotificationText(info.Type);
    if (centre) centre->Show(info);
    const Widget side = ShowSide(info);
    // One event for both columns, with the side's widget preferred.
    if (side || centre) EventBus::OnNotificationShown.Raise(side ? side : centre);
}

namespace {

NotificationType GetSidePrefabFallback(NotificationType type) {
    // Lets flight coins borrow the coin template where they have none of their own.
    return type == NotificationType::FlightCoins ? NotificationType::Coin : type;
}

}  // namespace

NewNotificationView::Widget NewNotificationView::ShowSide(const NotifInfo& info) const {
    if (info.IsCentreOnly) return nullptr;
    const Widget side = _sideNotifications.GetNotificationText(info.Type, GetSidePrefabFallback(info.Type));
    if (side) side->Show(info);
    return side;
}

void NewNotificationView::ShowCentre(const NotifInfo& info, int count) {
    _centreShown = _middleNotifications.GetNotificationText(info.Type);
    if (!_centreShown) return;
    // SendCentreAway shrinks the object to nothing, and the layout may hand out the same one
    // again.
    _centreShown->Owner().SetLocalScale(Vector3::One());
    // Knock-outs that waited together are caught up here: a count of 3 takes a counter to its
    // third text, with three icons.
    for (int i = 0; i < Max(count, 1); ++i) _centreShown->Show(info);
    // A message with a side template is left to the event that NewNotif raises on arrival. One
    // without gets its event only here, when it really stands in the middle.
    const bool wasAnnounced = !info.IsCentreOnly && _sideNotifications.HasPrefab(GetSidePrefabFallback(info.Type));
    if (!wasAnnounced) EventBus::OnNotificationShown.Raise(_centreShown);
}

void NewNotificationView::OnFrame() {
    // Comes before the idle check, so that an empty queue learns of the hold too. Otherwise a
    // message submitted during it would show at once.
    SyncHold();
    if (_centreQueue.IsIdle()) return;
    if (!GameManager::GameStarted() || !PowerTiersRuntime::IsRaceActive()) {
        // Outside the race, waiting messages are dropped and the current one gets no shrinking
        // exit from here. If the hold was on, SyncHold sets it again in a later frame while its
        // condition lasts.
        _centreQueue.Clear();
        _centreShown = nullptr;
        return;
    }
    std::optional<CentreToasterQueue::Waiting> next;
    switch (_centreQueue.Tick(Time::Now(), IsCentreToastDue, next)) {
        case CentreToasterQueue::Step::ShowNext: return ShowCentre(next->Info, next->Count);
        case CentreToasterQueue::Step::Leave: return SendCentreAway();
        case CentreToasterQueue::Step::None: return;
    }
}

// While the shark takes the stage, nothing else stands in the middle.
void NewNotificationView::SyncHold() {
    const bool isHeld = PowerTiersRuntime::IsRaceActive() && PowerUpView::IsSharkMomentShowing();
    // Acts only when the state changes. A Release in each frame would restart the waiting times
    // forever.
    if (isHeld == _centreQueue.IsHeld) return;
    // Hold answers true only for a message that still stands, so one already shrinking is not sent
    // away twice.
    if (!isHeld) _centreQueue.Release(Time::Now());
    else if (_centreQueue.Hold(Time::Now())) SendCentreAway();
}

bool NewNotificationView::IsCentreToastDue(const NotifInfo& info) {
    const Ref<PlayerController> player = PlayerController::Registered();
    // Judged by the tier and the shark state at the moment when the next message is picked, not
    // when it arrived. A missing player counts as one without the shark.
    return PowerUpView::IsTierToastDue(info.Type, PowerTiersRuntime::Tier(), player && player->IsSharkPowerUpActive());
}

void NewNotificationView::SendCentreAway() {
    constexpr float OutSeconds = float(CentreToasterQueue::OutSeconds);
    // Forgotten at once, although the object stays visible for the length of the tween, so that
    // nothing more is shown on it.
    const Widget leaving = std::exchange(_centreShown, nullptr);
    if (!leaving) return;
    const Ref<SceneObject> object = &leaving->Owner();
    // Takes exactly the time that the queue waits before it frees the place, so the next message
    // comes when this one has shrunk. InBack swells a little before it shrinks.
    Tween(object->LocalScale(), Vector3(), OutSeconds,
          [=](Vector3 scale) { SafeMotionBind::LOCAL_SCALE(scale, object); })
        .Ease(Ease::InBack)
        .Link(object)
        .OnComplete([=] {
            // The counter is reset before the animator is told to hide, since that may report the
            // item as gone at once, and its next use must start from the first text.
            if (const Ref<NotificationTextWithCounter> counter = object->GetComponent<NotificationTextWithCounter>())
                counter->ResetCounter();
            if (const Ref<ILayoutItemAnimator> animator = object->GetComponent<ILayoutItemAnimator>())
                animator->AnimateOut(RectTransform::Of(*object));
        })
        .Start();
}

}  // namespace flumeway
