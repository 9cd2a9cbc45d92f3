#include "game/ui/notifications/NotificationView.h"

#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "engine/picture/Animator.h"

namespace flumeway {

using namespace engine;

FIELDS(Notification, m_Icons)
METHODS(Notification, Hide)
FIELDS(NotificationView, m_NotificationPrefab, pushPosition)

void Notification::FindParts() {
    if (m_RectTransform) return;
    m_RectTransform = GetComponent<RectTransform>();
    m_Animator = GetComponent<Animator>();
    m_Text = FindBelow<Label>(true);
    m_Icon = FindBelow<Image>(true);
}

void Notification::Init(const NotifInfo& info) {
    FindParts();
    m_Text->SetText(info.Text());
    SetIcon(info);
    SetPlace(info);
    m_Animator->SetBool("Big", info.IsBig);
    m_Animator->SetBool("Long", info.IsLong);
}

void Notification::SetIcon(const NotifInfo& info) {
    const int id = info.IconID();
    const bool hasIcon = id >= 0 && id < int(m_Icons.size());
    const Ref<Sprite> sprite = info.IconSprite() ? info.IconSprite() : hasIcon ? m_Icons[size_t(id)] : nullptr;
    m_Icon->Owner().SetActive(info.IconSprite() || hasIcon);
    if (sprite) m_Icon->SetSprite(sprite);
}

void Notification::SetPlace(const NotifInfo& info) {
    RectTransform& rect = *m_RectTransform;
    rect.SetAnchors({rect.AnchorMin().x, info.Height()}, {rect.AnchorMax().x, info.Height()});
    if (info.Side() != NotifSide::LEFT) return;  // the other one is where its template stands
    rect.SetAnchors({0, info.Height()}, {0, info.Height()});
    const Vector3 at = Owner().Position();
    Owner().SetPosition({-at.x, at.y, at.z});
}

void Notification::Hide() {
    if (OnNotifDestroy) OnNotifDestroy(*this);
    Destroy(&Owner());
}

void NotificationView::NewNotif(const NotifInfo& info) {
    if (info.Type == NotificationType::AirTime) return;
    NotifInfo raised = info;
    raised.SetHeight(info.Height() + pushPosition);
    const Ref<Notification> made = Copy(*m_NotificationPrefab, &Owner()).GetComponent<Notification>();
    made->Init(raised);
    made->OnNotifDestroy = [self = Ref(this)](Notification& hidden) {
        if (self) std::erase(self->m_NotifList, Ref(&hidden));
    };
    m_NotifList.push_back(made);
}

}  // namespace flumeway
