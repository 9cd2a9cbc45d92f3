#include "game/ui/profiles/RiderFace.h"

#include "game/meta/cards/CardData.h"
#include "game/meta/cards/CardManager.h"
#include "game/race/flow/profiles/PlayerProfilePicture.h"

namespace flumeway {

using namespace engine;

FIELDS(RiderFace, photo, face)

void RiderFace::OnEnable() {
    Listen(PlayerProfilePicture::OnPictureChanged, &RiderFace::Show);
    StartRoutine(FollowRider());
}

Routine RiderFace::FollowRider() {
    while (!CardManager::Registered()) co_await NextFrame();
    Listen(CardManager::Instance()->OnCardSelected, &RiderFace::OnCardSelected);
    Show();
}

void RiderFace::OnCardSelected(Ref<CardData>) { Show(); }

Ref<Sprite> RiderFace::OfPlayer() {
    const Ref<CardManager> cards = CardManager::Registered();
    const Ref<CardData> rider = cards ? cards->GetSelectedCard(CardType::Character) : nullptr;
    const ViewSettings* const view = rider ? cards->GetView(rider->Id()) : nullptr;
    return view && !PlayerProfilePicture::HasProfilePicture() ? view->Face() : nullptr;
}

void RiderFace::Show(Ref<Sprite>) {
    const Ref<Sprite> own = OfPlayer();
    photo->SetEnabled(!own);
    face->SetEnabled(bool(own));
    if (own) face->SetSprite(own);
}

}  // namespace flumeway
