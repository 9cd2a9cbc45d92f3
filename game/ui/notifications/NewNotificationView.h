// Shows a race's messages: all of them in a column at the side, where coins add up in one message, and the great
// moments also in the middle. In races with power tiers the middle holds one message at a time; CentreToasterQueue
// decides which. Only what is posted while a race runs is shown.
#pragma once

#include "game/ui/notifications/AnimatedVerticalLayout.h"
#include "game/ui/notifications/CentreToasterQueue.h"
#include "game/ui/notifications/InGameNotificationManager.h"

namespace flumeway {

struct NotificationPrefab {
    NotificationType Type{};
    engine::Ref<GameplayNotification> Prefab;
    static const engine::FieldTable& Fields();
};

// One column. What it has no template for, it does not show.
class NotificationConfig {
public:
    using Widget = engine::Ref<GameplayNotification>;

    std::vector<NotificationPrefab> _prefabs;  // of two for the same type the later one counts
    engine::Ref<AnimatedToastersVerticalLayout> _layout;

    void Init();
    void Clear() { _layout->Clear(); }
    engine::Ref<engine::RectTransform> Area() const;
    void SetShift(float down);  // units below its place
    bool HasPrefab(NotificationType type) const { return bool(TemplateOf(type)); }
    Widget GetNotification(NotificationType type) const;  // that is on screen
    // A new one, by the template of `fallback` where `type` has none.
    Widget GetNotificationText(NotificationType type, NotificationType fallback) const;
    Widget GetNotificationText(NotificationType type) const { return GetNotificationText(type, type); }
    static const engine::FieldTable& Fields();

private:
    Widget TemplateOf(NotificationType type) const;
    std::map<NotificationType, Widget> _prefabsMap;
    std::optional<engine::Vector2> _authoredPosition;
};

class NewNotificationView : public NotificationViewBase {
    COMPONENT_TYPE(NewNotificationView, NotificationViewBase)

public:
    NotificationConfig _sideNotifications, _middleNotifications;

    void NewNotif(const NotifInfo& info) override;
    engine::Ref<engine::RectTransform> CentreArea() const { return _middleNotifications.Area(); }
    void SetCentreShift(float down) { _middleNotifications.SetShift(down); }

protected:
    void OnCreate() override;
    void OnEnable() override { Clear(); }  // what stood when the HUD was closed has lost its timers
    void OnStart() override;
    void OnFrame() override;

private:
    using Widget = NotificationConfig::Widget;
    void Clear();

    bool TryMergeNotification(const NotifInfo& info) const;
    void ShowNotification(const NotifInfo& info);
    Widget ShowSide(const NotifInfo& info) const;
    void ShowCentre(const NotifInfo& info, int count);
    static bool IsCentreToastDue(const NotifInfo& info);
    void SyncHold();
    void SendCentreAway();

    CentreToasterQueue _centreQueue;
    Widget _centreShown;
};

}  // namespace flumeway
