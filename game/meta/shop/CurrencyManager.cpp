#include "game/meta/shop/CurrencyManager.h"

#include "engine/picture/Sprite.h"

namespace flumeway {

FIELDS(CurrencyView, Type, Icon)
FIELDS(CurrencyManager::StartingConfig, _feature, _amount, Currency)
FIELDS(CurrencyManager, _startingCurrencies, currencyViews)

int CurrencyManager::GetBalance(CurrencyType) const {
    NOT_BUILT_YET();
    return 0;
}
int CurrencyManager::GetBalance(TransactionItem) const {
    NOT_BUILT_YET();
    return 0;
}
void CurrencyManager::AddBalance(CurrencyType, int, TransactionPlacement, Transform) { NOT_BUILT_YET(); }
void CurrencyManager::RemoveBalance(CurrencyType, int, TransactionPlacement) { NOT_BUILT_YET(); }
void CurrencyManager::SetBalance(CurrencyType, int, TransactionPlacement, Transform) { NOT_BUILT_YET(); }
void CurrencyManager::RefreshBalance(CurrencyType) { NOT_BUILT_YET(); }

}  // namespace flumeway
