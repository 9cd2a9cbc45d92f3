#include "game/sdk/analytics/AnalyticsApi.h"

#include "engine/core/Exceptions.h"
#include "engine/core/Format.h"
#include "engine/core/Static.h"
#include "game/sdk/TolvexBrume.h"
#include "game/sdk/analytics/AnalyticsLogger.h"
#include "game/sdk/core/UnityThreadExecutor.h"

#include <condition_variable>
#include <thread>

namespace flumeway {

using namespace engine;

namespace {

constexpr std::string_view SenderTag = "Analytics - Sender";
constexpr float UploadTimeoutSeconds = 100;

struct Upload {
    std::vector<std::string> events;
    WebRequest request;
    AnalyticsApi::HttpClient client;
    AnalyticsApi::Complete complete;
};

struct Sender {
    std::mutex lock;
    std::condition_variable changed;
    std::string gatewayUrl;
    std::string proxyServer;
    AnalyticsApi::HttpClient _httpClientOverride;
    AnalyticsApi::HttpClient _defaultHttpClient;  // made at the first upload
    std::deque<Upload> waiting;                   // the first is under way
    std::atomic<bool> isEnding = false;
    std::thread thread;
};
Static<Sender> sender;

std::string StatusName(int status) {
    constexpr std::pair<int, const char*> Names[] = {
        {400, "BadRequest"},     {401, "Unauthorized"},          {403, "Forbidden"},       {404, "NotFound"},
        {408, "RequestTimeout"}, {413, "RequestEntityTooLarge"}, {429, "TooManyRequests"}, {500, "InternalServerError"},
        {502, "BadGateway"},     {503, "ServiceUnavailable"},    {504, "GatewayTimeout"}};
    const auto found = std::ranges::find(Names, status, &std::pair<int, const char*>::first);
    return found != std::end(Names) ? found->second : std::to_string(status);
}

void TellAnswer(const std::vector<std::string>& events, const WebResponse& response, bool succeeded) {
    AnalyticsEventLogger& records = AnalyticsEventLogger::GetInstance();
    AnalyticsLogger::WrappedLog(SenderTag, Format("Response: {0} {1}", response.status, response.reason));
    if (succeeded) {
        AnalyticsLogger::WrappedLog(SenderTag, Format("Successfully pushed {0} events", events.size()));
        return records.LogEventsSentSuccessfully(events);
    }
    AnalyticsLogger::WrappedLog(
        SenderTag, Format("Error when sending events: {0} {1}", StatusName(response.status), response.reason));
    records.LogEventsSentError(events, response.body.empty() ? response.reason : response.body.substr(0, 1000));
}

void Carry(const Upload& upload) {
    WebResponse response;
    try {
        response = upload.client(upload.request, sender->isEnding);
    } catch (...) {
        response.error = TextOf(std::current_exception());
        UnityThreadExecutor::Execute([error = std::current_exception()] { TolvexBrume::LogException(error); });
    }
    // The status decides, also where the rest of the answer never came: the service has the events then.
    const bool succeeded = response.status >= 200 && response.status < 300;
    upload.complete(succeeded, response.status ? std::optional(response.status) : std::nullopt);
    UnityThreadExecutor::Execute([events = upload.events, response, succeeded] {
        if (response.status) TellAnswer(events, response, succeeded);
        else AnalyticsEventLogger::GetInstance().LogEventsSentError(events, response.error);
    });
}

void CarryAll() {
    std::unique_lock guard(sender->lock);
    for (;;) {
        sender->changed.wait(guard, [] { return sender->isEnding || !sender->waiting.empty(); });
        if (sender->waiting.empty()) return;
        const Upload upload = std::move(sender->waiting.front());
        guard.unlock();
        if (sender->isEnding) upload.complete(false, std::nullopt);
        else Carry(upload);
        guard.lock();
        sender->waiting.pop_front();
        sender->changed.notify_all();
    }
}

}  // namespace

void AnalyticsApi::SetAnalyticsGatewayUrl(std::string address) {
    const std::lock_guard guard(sender->lock);
    sender->gatewayUrl = std::move(address);
}
std::string AnalyticsApi::AnalyticsGatewayUrl() {
    const std::lock_guard guard(sender->lock);
    return sender->gatewayUrl;
}
void AnalyticsApi::SetProxyServer(std::string host) {
    const std::lock_guard guard(sender->lock);
    sender->proxyServer = std::move(host);
}
std::string AnalyticsApi::ProxyServer() {
    const std::lock_guard guard(sender->lock);
    return sender->proxyServer;
}
void AnalyticsApi::SetHttpClient(HttpClient client) {
    const std::lock_guard guard(sender->lock);
    sender->_httpClientOverride = std::move(client);
}

AnalyticsApi::HttpClient AnalyticsApi::DefaultTolvexAnalyticsHttpClient() {
    const std::lock_guard guard(sender->lock);
    if (sender->_httpClientOverride) return sender->_httpClientOverride;
    if (!sender->_defaultHttpClient)
        sender->_defaultHttpClient = CreateHttpClient(
            sender->proxyServer.empty() ? nullptr : std::make_shared<TolvexWebProxy>(sender->proxyServer));
    return sender->_defaultHttpClient;
}

AnalyticsApi::HttpClient AnalyticsApi::CreateHttpClient(std::shared_ptr<const IWebProxy> proxy) {
    if (!proxy) return &Exchange;
    return [proxy](WebRequest request, const std::atomic<bool>& abandon) {
        if (!proxy->IsBypassed(request.url)) {
            const NetworkCredentials credentials = proxy->Credentials();
            request.proxy = proxy->GetProxy(request.url);
            request.proxyUser = credentials.userName;
            request.proxyPassword = credentials.password;
        }
        return Exchange(request, abandon);
    };
}

void AnalyticsApi::SendEvents(std::vector<std::string> events, std::string bundleId, Complete complete) {
    UnityThreadExecutor::Execute(
        [count = events.size()] { AnalyticsLogger::WrappedLog(SenderTag, Format("Send {0} event(s)", count)); });
    WebRequest request{.method = "POST",
                       .headers = {"Content-Type: application/json", "Charset: UTF-8", "X-Tolvex-App: " + bundleId},
                       .timeoutSeconds = UploadTimeoutSeconds};
    request.body = "[";
    for (const std::string& event : events) request.body += (&event == &events.front() ? "" : ",") + event;
    request.body += "]";

    const HttpClient client = DefaultTolvexAnalyticsHttpClient();
    const std::lock_guard guard(sender->lock);
    request.url = sender->gatewayUrl;
    sender->waiting.push_back({std::move(events), std::move(request), client, std::move(complete)});
    if (!sender->thread.joinable()) sender->thread = std::thread(CarryAll);
    sender->changed.notify_all();
}

void AnalyticsApi::WaitUntilIdle() {
    std::unique_lock guard(sender->lock);
    sender->changed.wait(guard, [] { return sender->waiting.empty(); });
}

void AnalyticsApi::Shutdown() {
    {
        const std::lock_guard guard(sender->lock);
        sender->isEnding = true;
    }
    sender->changed.notify_all();
    if (sender->thread.joinable()) sender->thread.join();
    sender->isEnding = false;
}

}  // namespace flumeway
