// The plain way to show a race's messages: each is a widget of its own, at the height and side that it asks for,
// until it is told to hide. NewNotificationView is the other one.
#pragma once

#include "game/ui/notifications/InGameNotificationManager.h"
#include "game/ui/notifications/NotifInfo.h"

namespace engine {
class Animator;
class Image;
class Label;
class RectTransform;
}  // namespace engine

namespace flumeway {

class Notification : public engine::Component {
    COMPONENT_TYPE(Notification, engine::Component)

public:
    std::vector<engine::Ref<engine::Sprite>> m_Icons;  // by the messages' icon numbers
    std::function<void(Notification&)> OnNotifDestroy;

    virtual void Init(const NotifInfo& info);
    virtual void Show() {}
    virtual void Hide();

protected:
    void OnCreate() override { FindParts(); }

private:
    void FindParts();
    void SetIcon(const NotifInfo& info);
    void SetPlace(const NotifInfo& info);

    engine::Ref<engine::RectTransform> m_RectTransform;
    engine::Ref<engine::Animator> m_Animator;  // with the flags "Big" and "Long"
    engine::Ref<engine::Image> m_Icon;         // these two: the first below it
    engine::Ref<engine::Label> m_Text;
};

class NotificationView : public NotificationViewBase {
    COMPONENT_TYPE(NotificationView, NotificationViewBase)

public:
    engine::Ref<engine::SceneObject> m_NotificationPrefab;  // with a Notification
    float pushPosition = 0;                                 // added to the messages' heights
    void NewNotif(const NotifInfo& info) override;
    const std::vector<engine::Ref<Notification>>& Shown() const { return m_NotifList; }

private:
    std::vector<engine::Ref<Notification>> m_NotifList;
};

}  // namespace flumeway
