#include "game/services/SupportUserId.h"

#include "engine/core/Static.h"
#include "game/sdk/analytics/AnalyticsManager.h"

namespace flumeway {

namespace {

class TolvexAnalyticsSupportUserIdProvider final : public ISupportUserIdProvider {
public:
    bool IsAvailable() const override { return true; }
    std::string GetUserId() const override { return AnalyticsUserIdHelper::GetUserId(); }
};

engine::Static<std::shared_ptr<ISupportUserIdProvider>> _provider(
    std::make_shared<TolvexAnalyticsSupportUserIdProvider>());

}  // namespace

ISupportUserIdProvider& SupportUserId::Provider() { return **_provider; }
void SupportUserId::SetProvider(std::shared_ptr<ISupportUserIdProvider> provider) { *_provider = std::move(provider); }

}  // namespace flumeway
