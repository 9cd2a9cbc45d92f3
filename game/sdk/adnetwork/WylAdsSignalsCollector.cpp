/*
 * Keeps a record of advertisements from request to closing and turns it into the signals sent with
 * later requests. The Collect methods note events in a history per format, and loading and closing
 * also pass an entry to Record, which merges entries by Id into this run's list and the first ones
 * of all. Both lists, the revenue and the clicks are stored as they change, unless StopStoring has
 * been called. AddTo only reads, so it reports whatever has been collected up to that moment.
 */
#include "game/sdk/adnetwork/WylAdsSignalsCollector.h"

#include "engine/data/Preferences.h"
#include "game/sdk/core/Extensions.h"

namespace flumeway {

using namespace engine;

namespace {

constexpr const char* FirstAdsKey = "first_ad_sessions_key";
constexpr const char* PreviousAdsKey = "prev_ad_session_key";
constexpr const char* RevenueKey = "total_ads_revenue_key";

// Anything stored under the key that isn't an array gives an empty list, as on a first run.
std::vector<WylAdData> GetAdsSession(const char* key) {
    std::vector<WylAdData> ads;
    if (const Json stored = WylSignalsStorage::Get(key); stored.IsArray())
        for (const Json& ad : stored.Elements()) ads.push_back(WylAdData::FromStored(ad));
    return ads;
}

// The form is a pointer to a member function, so one loop serves both ToSignal for sending and
// ToStored for keeping.
Json ToDictionaryList(const std::vector<WylAdData>& ads, Json (WylAdData::*form)() const) {
    Json list = Json::Array();
    for (const WylAdData& ad : ads) list.Add((ad.*form)());
    return list;
}

// Fills only what loading and closing have in common; the callers add the rest. The date is the
// moment of the call, so closing an advertisement later moves the date of its entry.
WylAdData DescribeAd(const WylLoadedAdData& data, const char* placement) {
    return {.Id = data.Id,
            .Placement = placement,
            .AdNetwork = data.AdNetwork,
            .CreativeId = data.CreativeId,
            .Date = DateTimeExtension::ToIsoFormat(DateTime::UtcNow())};
}

}  // namespace

void WylAdData::Update(const WylAdData& other) {
    const auto fill = [](auto& own, const auto& others) {
        // A value that is already there wins. An entry loaded with a Cpm of 2.5 and closed with
        // 3.0 keeps 2.5, while its empty Duration is taken from the closing.
        if (WylSignalsUtils::OrNull(own).IsNull()) own = others;
    };
    fill(AdNetwork, other.AdNetwork);
    fill(Cpm, other.Cpm);
    fill(CreativeId, other.CreativeId);
    fill(ReviewCreativeId, other.ReviewCreativeId);
    fill(IsClicked, other.IsClicked);
    fill(Duration, other.Duration);
    fill(IsSkipped, other.IsSkipped);
    fill(PromotedAppId, other.PromotedAppId);
    Date = other.Date;
    // Closing turns the false of a loaded entry into true here; fill couldn't do it, as a plain
    // bool has no empty state.
    IsShown = other.IsShown;
}

// The Id is left out of the signal, and the placement is present even when it is null. Other
// fields without a value are omitted.
Json WylAdData::ToSignal() const {
    Json ad = Json::Object({{"placement", WylSignalsUtils::OrNull(Placement)}});
    const auto add = [&](std::string_view key, const auto& value) { WylSignalsUtils::AddIfNotNull(ad, key, value); };
    add("crea_id", CreativeId);
    add("review_crea_id", ReviewCreativeId);
    add("ad_network", AdNetwork);
    add("cpm", Cpm);
    add("date", Date);
    add("duration", Duration);
    ad.Set("is_shown", int(IsShown));
    // The conversion keeps an empty flag empty and makes true 1 and false 0, so an advertisement
    // that was loaded but never closed reports no click state at all.
    add("is_clicked", std::optional<int>(IsClicked));
    add("is_skipped", std::optional<int>(IsSkipped));
    add("promoted_app_id", PromotedAppId);
    return ad;
}

// These names have to match the ones FromStored reads, because entries written by one run are read
// by the next. Unlike the signal, this form holds the Id, which Record needs to find an entry
// again.
Json WylAdData::ToStored() const {
    const auto kept = [](const auto& value) { return WylSignalsUtils::OrNull(value); };
    return Json::Object({{"Id", kept(Id)},
                         {"Placement", kept(Placement)},
                         {"AdNetwork", kept(AdNetwork)},
                         {"Cpm", kept(Cpm)},
                         {"CreativeId", kept(CreativeId)},
                         {"ReviewCreativeId", kept(ReviewCreativeId)},
                         {"IsShown", IsShown},
                         {"IsClicked", kept(IsClicked)},
                         {"Duration", kept(Duration)},
                         {"IsSkipped", kept(IsSkipped)},
                         {"Date", kept(Date)},
                         {"PromotedAppId", kept(PromotedAppId)}});
}

WylAdData WylAdData::FromStored(const Json& stored) {
    // A flag that was stored as null comes back empty and not as false, so Update can still fill
    // it.
    const auto truth = [&](std::string_view key) {
        return stored[key].IsBoolean() ? std::optional(stored[key].AsBoolean()) : std::nullopt;
    };
    return {
        .Id = stored["Id"].AsText(),
        .Placement = stored["Placement"].AsText(),
        .AdNetwork = stored["AdNetwork"].AsText(),
        .Cpm = WylSignalsUtils::NumberOf(stored["Cpm"]),
        .CreativeId = stored["CreativeId"].AsText(),
        .ReviewCreativeId = stored["ReviewCreativeId"].AsText(),
        .IsShown = stored["IsShown"].AsBoolean(),
        .IsClicked = truth("IsClicked"),
        .Duration = stored["Duration"].IsInteger() ? std::optional(int(stored["Duration"].AsInteger())) : std::nullopt,
        .IsSkipped = truth("IsSkipped"),
        .Date = stored["Date"].AsText(),
        .PromotedAppId = stored["PromotedAppId"].AsText()};
}

// The previous run's list has to be read here, before the first Record saves this run's list under
// the same key. In this way each run's list becomes the next run's previous one.
WylAdsSignalsCollector::WylAdsSignalsCollector(const IWylAppContextProvider& provider)
    : _appInfoProvider(provider),
      _firstSessionAdsList(GetAdsSession(FirstAdsKey)),
      _prevSessionAdsList(GetAdsSession(PreviousAdsKey)) {
    const Json revenue = WylSignalsStorage::Get(RevenueKey);
    interstitial.totalRevenue = revenue["FsAmount"].AsNumber();
    rewarded.totalRevenue = revenue["RvAmount"].AsNumber();
    for (FormatHistory* const format : {&interstitial, &rewarded})
        format->clickCount = Preferences::GetInt(format->clickCountKey);
}

void WylAdsSignalsCollector::CollectAdLoadRequestSignals(WylAdFormat adFormat, const std::string& adId) {
    ++LoadRequestCount;
    // The id is kept twice: as the last request of its format and as the last of either format,
    // which AddTo reports separately.
    CurrentAdId = Of(adFormat).requestId = adId;
}

void WylAdsSignalsCollector::CollectAdLoadedSignals(WylAdFormat adFormat, const WylLoadedAdData& data) {
    WylAdData ad = DescribeAd(data, Of(adFormat).placement);
    ad.Cpm = data.Revenue;
    // The index starts at 1 and grows after each load, so it is the number of the load to come:
    // after two loads it is 3.
    ++Of(adFormat).loadIndex;
    Record(ad);
}

// Clears what the last advertisement of this format left behind, so that a click or review id
// isn't carried over to the new one. The promoted app isn't cleared here but on closing, so an id
// told before the showing survives.
void WylAdsSignalsCollector::CollectAdShownSignals(WylAdFormat adFormat) {
    Of(adFormat).isClicked = false;
    Of(adFormat).reviewCreativeId.clear();
    if (adFormat == WylAdFormat::RewardedVideo) IsRvSkipped = false;
}

void WylAdsSignalsCollector::CollectAdRevenueSignals(WylAdFormat adFormat, std::optional<double> revenue) {
    // A missing revenue leaves the last known one in place, whereas a revenue of zero replaces it.
    if (revenue) Of(adFormat).cpm = *revenue;
}
void WylAdsSignalsCollector::CollectAdReviewCreativeIdSignals(WylAdFormat adFormat,
                                                              const std::string& adReviewCreativeId) {
    if (!adReviewCreativeId.empty()) Of(adFormat).reviewCreativeId = adReviewCreativeId;
}
void WylAdsSignalsCollector::CollectAdPromotedAppSignals(WylAdFormat adFormat, const std::string& adPromotedAppId) {
    if (!adPromotedAppId.empty()) Of(adFormat).promotedAppId = adPromotedAppId;
}
void WylAdsSignalsCollector::CollectAdClickedSignals(WylAdFormat adFormat) {
    Of(adFormat).isClicked = true;
    ++Of(adFormat).clickCount;
}

void WylAdsSignalsCollector::CollectAdClosedSignals(WylAdFormat adFormat, const WylClosedAdData& data) {
    FormatHistory& format = Of(adFormat);
    // A closing that says nothing about a reward counts as skipped.
    IsRvSkipped = !data.WasRewarded.value_or(false);
    WylAdData ad = DescribeAd(data, format.placement);
    ad.IsShown = true;
    ad.Duration = data.DurationSeconds;
    // The entry itself is marked as skipped only for rewarded videos; for an interstitial it is
    // false whatever IsRvSkipped holds.
    ad.IsSkipped = adFormat == WylAdFormat::RewardedVideo && IsRvSkipped;
    ad.IsClicked = format.isClicked;
    ad.Cpm = format.cpm;
    ad.ReviewCreativeId = format.reviewCreativeId;
    // Taking the id out empties it, so the next advertisement of this format doesn't inherit it.
    ad.PromotedAppId = std::exchange(format.promotedAppId, {});
    format.sessionRevenue += format.cpm;
    format.totalRevenue += format.cpm;
    Record(ad);
    // The sums and the entry above are updated in memory even when storing has stopped, so this
    // run's signals stay complete.
    if (!_isStored) return;
    WylSignalsStorage::Save(
        RevenueKey, Json::Object({{"FsAmount", interstitial.totalRevenue}, {"RvAmount", rewarded.totalRevenue}}));
    Preferences::SetInt(format.clickCountKey, format.clickCount);
}

void WylAdsSignalsCollector::StopStoring() {
    // The flag goes first, and from then on neither Record nor a closing writes the deleted keys
    // again.
    _isStored = false;
    DeleteStored();
}
// This is static and leaves the flag of a living collector alone; one that still stores will write
// the keys again at its next entry.
void WylAdsSignalsCollector::DeleteStored() {
    for (const char* const key : {FirstAdsKey, PreviousAdsKey, RevenueKey, InterstitialClicksKey, RewardedClicksKey})
        Preferences::Delete(key);
}

// Merges the entry into both lists, which treat a full list differently: this run's list drops its
// oldest entry, while the list of first advertisements takes no new ones.
void WylAdsSignalsCollector::Record(const WylAdData& ad) {
    const auto update = [&](std::vector<WylAdData>& list) {
        const auto found = std::ranges::find(list, ad.Id, &WylAdData::Id);
        if (found != list.end()) found->Update(ad);
        // Updating happens in place, so the iterator is still valid. The answer tells the caller
        // whether the entry has yet to be appended.
        return found != list.end();
    };
    if (!update(_activeSessionAdsQueue)) {
        // With 20 entries present, the 21st Id removes the first, so the newest 20 remain.
        if (_activeSessionAdsQueue.size() >= SESSION_CAPACITY)
            _activeSessionAdsQueue.erase(_activeSessionAdsQueue.begin());
        _activeSessionAdsQueue.push_back(ad);
    }
    if (_isStored)
        WylSignalsStorage::Save(PreviousAdsKey, ToDictionaryList(_activeSessionAdsQueue, &WylAdData::ToStored));
    if (!update(_firstSessionAdsList)) {
        // A new Id is turned away once the list is full, and nothing has changed that would need
        // saving. Entries already in the list are still updated and saved.
        if (_firstSessionAdsList.size() >= SESSION_CAPACITY) return;
        _firstSessionAdsList.push_back(ad);
    }
    if (_isStored) WylSignalsStorage::Save(FirstAdsKey, ToDictionaryList(_firstSessionAdsList, &WylAdData::ToStored));
}

void WylAdsSignalsCollector::AddTo(Json& signals) const {
    const auto add = [&](std::string_view key, const auto& value) {
        WylSignalsUtils::AddIfNotNull(signals, key, value);
    };
    // Pairs a value of each format under the short names fs and rv.
    const auto both = [](Json fs, Json rv) { return Json::Object({{"fs", fs}, {"rv", rv}}); };
    signals.Set("fs_load_index", interstitial.loadIndex);
    signals.Set("rv_load_index", rewarded.loadIndex);
    add("fs_count_since_install", _appInfoProvider.GetInterstitialAdCountSinceInstall());
    add("rv_count_since_install", _appInfoProvider.GetRewardedVideoAdCountSinceInstall());
    signals.Set("fs_click_count_since_install", interstitial.clickCount);
    signals.Set("rv_click_count_since_install", rewarded.clickCount);
    signals.Set("rev_gen", both(interstitial.sessionRevenue, rewarded.sessionRevenue));
    signals.Set("rev_gen_since_install", both(interstitial.totalRevenue, rewarded.totalRevenue));
    add("qir_impression_id", CurrentAdId);
    add("qir_fs_impression_id", interstitial.requestId);
    add("qir_rv_impression_id", rewarded.requestId);
    signals.Set("count_req", LoadRequestCount);
    // Clicks are reset when an advertisement is shown, so between two showings this tells of the
    // last one shown in each format.
    signals.Set("has_last_click", both(int(interstitial.isClicked), int(rewarded.isClicked)));
    signals.Set("last_x_session_desc", ToDictionaryList(_activeSessionAdsQueue, &WylAdData::ToSignal));
    // This list isn't changed after construction, while the other two grow during the run.
    signals.Set("prev_x_session_desc", ToDictionaryList(_prevSessionAdsList, &WylAdData::ToSignal));
    signals.Set("first_x_session_desc", ToDictionaryList(_firstSessionAdsList, &WylAdData::ToSignal));
    signals.Set("has_skip_prior_rv", int(IsRvSkipped));
}

}  // namespace flumeway
