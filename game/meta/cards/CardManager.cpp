/*
 * Builds a card object for each entry of the catalogue, remembers which item of each kind is worn,
 * and carries out changes of the collection. OnCreate builds the cards and restores the selection,
 * OnStart then sets up skin missions and notifications on top of them. A new copy or an upgrade
 * goes to the card first, whose own event fires, and after that to analytics and to the manager's
 * events. Selections are kept as ids and looked up again through GetCardData, which logs a warning
 * when nothing matches.
 */
#include "game/meta/cards/CardManager.h"

#include "game/foundation/FeatureManager.h"
#include "game/foundation/MissionsReportController.h"
#include "game/meta/cards/CardConfiguration.h"
#include "game/meta/cards/CardRewards.h"
#include "game/meta/cards/drops/RarityCardDropEngine.h"
#include "game/meta/missions/skins/SkinMissionsService.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/meta/shop/skins/NewSkinNotificationService.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/flow/profiles/PlayerProfileGenerator.h"
#include "game/race/riders/PlayerController.h"
#include "game/services/AnalyticsController.h"

namespace flumeway {

using namespace engine;

FIELDS(CardManager, _cardConfiguration, _viewConfiguration, _cardDropConfiguration, _specialMissionsDropConfiguration)

void CardManager::OnCreate() {
    SingletonMB::OnCreate();
    // A duplicate stops here, before it builds a second set of cards over the same stored values.
    if (IsDuplicateInstance()) return;
    if (!_cardConfiguration) return Log::Error("No CardConfiguration assigned to CardManager.");
    // Currencies() is empty until this has run, so it must come before the cards are built.
    _cardConfiguration->FilterCurrencies();
    const auto build = [&](const auto& catalogue, Cards& cards) {
        for (const auto& settings : catalogue) {
            // The manager makes these cards and so has to destroy them, which OnDestroy does.
            cards.push_back(new CardData(settings));
            // A missing view is only reported; the card still joins the collection.
            if (!_viewConfiguration->GetViewSettings(settings.Type(), settings.ViewId()))
                Log::Error("Card {0} has no view '{1}'.", settings.Id(), settings.ViewId());
        }
    };
    build(_cardConfiguration->Characters(), itemCards);
    build(_cardConfiguration->Floaties(), itemCards);
    build(_cardConfiguration->Gliders(), itemCards);
    build(_cardConfiguration->Currencies(), currencyCards);
    build(_cardConfiguration->SlingshotCurrencies(), slingshotCurrencyCards);
    // The drop engine is made after the card lists are filled, and gets the special configuration
    // only while that feature is on.
    const bool isSpecial = FeatureManager::IsOn(&FeatureConfiguration::SpecialMissions);
    _cardDropEngine = std::make_shared<RarityCardDropEngine>(
        itemCards, currencyCards, isSpecial ? _specialMissionsDropConfiguration : _cardDropConfiguration);
    // All kinds get their entry before the first selection is restored, because RestoreSelection
    // and SelectCard read the map with at(), which throws for a missing kind.
    for (const CardType type : ItemCardTypes) _selectedCards.emplace(type, Format("Card_{0}_Selected", EnumName(type)));
    for (const CardType type : ItemCardTypes) RestoreSelection(type);
    CardRewards::AddCardKind();
}

void CardManager::RestoreSelection(CardType type) {
    const std::string id = _selectedCards.at(type).Value();
    const Card stored = id.empty() ? nullptr : GetCardData(id);
    // A valid stored choice just gets its flag back: nothing is written and OnCardSelected is not
    // raised, unlike in the fallback below.
    if (stored && stored->Type() == type) return stored->SetSelected(true);
    // Otherwise the first unlocked card of the kind, in catalogue order, is put on. With none
    // unlocked the stored value stays as it was.
    for (const Card& card : itemCards)
        if (card->Type() == type && card->IsUnlocked()) return void(SelectCard(card->Id(), true));
}

void CardManager::OnStart() {
    SkinMissionsService::InitializeCardMissions();
    NewSkinNotificationService::Initialize();
}

void CardManager::OnDestroy() {
    for (const Cards* const cards : {&itemCards, &currencyCards, &slingshotCurrencyCards})
        for (const Card& card : *cards) Destroy(card);
}

CardManager::Card CardManager::GetCardData(std::string_view id) const {
    // If two cards share an id, the first in this order of lists is found, so an item wins over a
    // currency.
    for (const Cards* const cards : {&itemCards, &currencyCards, &adsFreeCards, &slingshotCurrencyCards})
        for (const Card& card : *cards)
            if (card->Id() == id) return card;
    Log::Warning("Card data with id {0} not found.", id);
    return nullptr;
}

CardManager::Card CardManager::GetCardDataByName(std::string_view name) const {
    for (const Cards* const cards : {&itemCards, &currencyCards})
        for (const Card& card : *cards)
            if (card->Settings->Name() == name) return card;
    Log::Warning("Card data with name {0} not found.", name);
    return nullptr;
}

// Looks.

const ViewSettings* CardManager::GetView(std::string_view id) const {
    if (const Card card = GetCardData(id))
        return _viewConfiguration->GetViewSettings(card->Type(), card->Settings->ViewId());
    Log::Error("View for card {0} not found.", id);
    return nullptr;
}

// Takes the id of a view, not of a card, and so asks the view configuration directly.
const ViewSettings* CardManager::GetCurrency(std::string_view viewId) const {
    const ViewSettings* const view = _viewConfiguration->GetViewSettings(CardType::Currency, viewId);
    if (!view) Log::Error("View for currency {0} not found.", viewId);
    return view;
}

CardManager::Model CardManager::GetModel(std::string_view id) const {
    const ViewSettings* const view = GetView(id);
    return view ? view->View() : nullptr;
}

CardManager::Model CardManager::GetSelectedModel(CardType type) const {
    const Card card = GetSelectedCard(type);
    return card ? GetModel(card->Id()) : nullptr;
}

// What the player wears.

CardManager::Card CardManager::GetSelectedCard(CardType type) const {
    // Uses find instead of at(), so a kind without an entry, such as Currency, counts as having no
    // selection and does not throw.
    const auto selection = _selectedCards.find(type);
    const std::string id = selection == _selectedCards.end() ? std::string() : selection->second.Value();
    if (!id.empty()) return GetCardData(id);
    Log::Warning("No selected card found for {0}.", EnumName(type));
    return nullptr;
}

const CardManager::Cards& CardManager::GetSelectedCards() const {
    // The result is a reference to one shared list that the next call refills; a caller that needs
    // it for longer must copy it.
    _cachedSelectedCards.clear();
    for (const auto& [type, selection] : _selectedCards) {
        const std::string id = selection.Value();
        if (const Card card = id.empty() ? nullptr : GetCardData(id)) _cachedSelectedCards.push_back(card);
    }
    return _cachedSelectedCards;
}

std::string CardManager::SelectedCardName(CardType type) const {
    const Card card = GetSelectedCard(type);
    return card ? card->Settings->Name() : std::string();
}

// Returns true only when the selection changed. An unknown id, a currency or the card already worn
// gives false and raises no event. Whether the card is unlocked is left to the caller.
bool CardManager::SelectCard(std::string_view id, bool isFromStartup) {
    const Card card = GetCardData(id);
    if (!card || !card->IsItem()) return false;
    const PlayerPrefsString& selection = _selectedCards.at(card->Type());
    const std::string before = selection.Value();
    if (before == id) {
        Log::Warning("Card {0} is already selected.", id);
        return false;
    }
    const Card previous = before.empty() ? nullptr : GetCardData(before);
    // A stored id can name a card of another kind, which may be worn in its own place and must
    // keep its flag.
    if (previous && previous->Type() == card->Type()) previous->SetSelected(false);
    // Stored before the card's flag is set and OnCardSelected is raised, so that listeners to
    // these read the new selection.
    selection.SetValue(card->Id());
    card->SetSelected(true);
    // With the preview equal to the selection, ShouldRestoreShopPreview has nothing to bring back.
    _shopPreviewCardId = card->Id();
    if (!isFromStartup) DressPlayer(card);
    OnCardSelected.Raise(card);
    return true;
}

void CardManager::DressPlayer(const Card& card) {
    if (const Ref<PlayerProfile> profile = PlayerProfileGenerator::PlayersProfile()) profile->Update(card);
    const Ref<GameManager> game = GameManager::Registered();
    // The profile is updated in any case; the figure in the race changes only when both the game
    // and the player are there.
    if (!game || !PlayerController::Registered()) return;
    if (card->Type() == CardType::Character) game->SetPlayerSkin(false);
    else if (card->Type() == CardType::Floatie) game->SetPlayerFloatie(false, true);
    else game->SetPlayerGlider(false);
}

// Changes of the collection.

void CardManager::AddCardCount(std::string_view id, int count, std::string_view placement) {
    const Card card = GetCardData(id);
    if (!card) return;
    card->AddCardCount(count);
    // Tests the total after the addition: going from 0 to 1 puts the new card on at once, going
    // from 1 to 2 leaves the selection alone.
    if (card->IsItem() && card->CardCount.Value() == 1) SelectCard(id, false);
    AnalyticsController::TrackCardCollected(*card, count, placement);
    OnCardUpdated.Raise(card);
}

void CardManager::UpgradeCard(std::string_view id, bool useCoins) {
    const Card card = GetCardData(id);
    // A card at its highest level or short of copies ends here, so it is not reported to the
    // missions either.
    if (!card || !card->CanUpgrade()) return;
    // Without useCoins the upgrade is free: neither the balance is checked nor anything taken.
    if (!useCoins || card->IsEnoughCurrencyToUpgrade()) {
        // Payment has to come before Upgrade, which moves UpgradeCost() on to the price of the
        // next level.
        if (useCoins)
            CurrencyManager::Instance()->RemoveBalance(CurrencyType::Coins, card->UpgradeCost(),
                                                       TransactionPlacement::card_upgrade);
        card->Upgrade();
        AnalyticsController::TrackCardUpgraded(*card);
        OnCardUpdated.Raise(card);
    }
    MissionsReportController::ReportCardMission(MissionsType::Upgrade_Card, card);  // the attempt counts
}

void CardManager::UnlockCard(std::string_view id) {
    const Card card = GetCardData(id);
    // Currencies always count as unlocked, so they end here as well.
    if (!card || card->IsUnlocked()) return;
    card->AddCardCount(1);
    // Needs the copy added above, so that the card put on is already unlocked.
    SelectCard(id, false);
    OnCardUnlocked.Raise(card);
    AnalyticsController::TrackCardCollected(*card, 1, CardRewards::DefaultPlacement);
}

void CardManager::UnlockAllCards() {
    // UnlockCard puts on each card that it unlocks, so the last one unlocked of each kind ends up
    // worn.
    for (const Card& card : itemCards) UnlockCard(card->Id());
}

void CardManager::UnlockAllCardsOfRarity(CardRarity rarity) {
    for (const Card& card : itemCards)
        if (card->Rarity() == rarity) UnlockCard(card->Id());
}

// Packs.

CardDrop CardManager::DropCards(CardRarity packRarity) {
    const CardPackDropConfig* pack = _cardDropConfiguration->Find(packRarity);
    // A rarity without a pack of its own falls back to the Common pack. The drop then uses the
    // count and rarity of the pack that was found, not the rarity asked for.
    if (!pack) pack = _cardDropConfiguration->Find(CardRarity::Common);
    if (pack) return _cardDropEngine->DropCards(pack->CardCount, pack->CardPackRarity);
    Log::Error("The drop configuration '{0}' has no Common pack.", _cardDropConfiguration->Name());
    return {};
}

bool CardManager::GivesCopiesOf(const CardData& card) const { return _cardDropEngine->GivesCopiesOf(card); }

CardDrop CardManager::DropBonusCards(CardRarity rarity) { return _cardDropEngine->DropBonus(rarity); }

CardDrop CardManager::DropCardsWithSpecificCharacter(std::string_view characterId, CardRarity rarity,
                                                     std::string_view placement) {
    const Card character = GetCardData(characterId);
    CardDrop drop = DropCards(rarity);
    // The drop stays as rolled when the character is unknown, already unlocked or among the cards
    // anyway.
    if (!character || character->IsUnlocked() || std::ranges::count(drop, character, &CardDataWrapper::Card))
        return drop;
    const auto other =
        std::ranges::find_if(drop, [](const CardDataWrapper& one) { return one.Card->Type() == CardType::Character; });
    // Takes the place of the first character in the drop, else of its first card, so the number of
    // cards stays the same. Only an empty drop grows, to one card.
    if (other != drop.end()) *other = {character};
    else if (drop.empty()) drop.push_back({character});
    else drop.front() = {character};
    AnalyticsController::TrackCardCollected(*character, 1, placement);
    OnCardUpdated.Raise(character);
    return drop;
}

// From views to their screen.

void CardManager::RequestCardPreview(Card card) {
    if (!card || !SkinMissionsService::IsSkinMissionsActive()) return;
    // Remembered before the event, so that a listener asking ShouldRestoreShopPreview gets an
    // answer for this card.
    _shopPreviewCardId = card->Id();
    OnCardPreviewRequested.Raise(card);
}

bool CardManager::ShouldRestoreShopPreview(const Card& selectedCard) const {
    if (!SkinMissionsService::IsSkinMissionsActive() || !selectedCard) return false;
    // An empty id is ruled out before the lookup, which would log a warning for it.
    if (_shopPreviewCardId.empty() || _shopPreviewCardId == selectedCard->Id()) return false;
    const Card previewed = GetCardData(_shopPreviewCardId);
    // Only a preview of the same kind counts: a previewed glider is not restored when the selected
    // card is a floatie.
    return previewed && previewed->Type() == selectedCard->Type();
}

void CardManager::ShowLockedCardInfo(Card card) {
    if (card) OnShowLockedCardInfo.Raise(card);
}

}  // namespace flumeway
