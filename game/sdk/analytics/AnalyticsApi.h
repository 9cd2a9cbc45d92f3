// Uploads batches of events to the analytics gateway, one after another, on a thread of its own.
#pragma once

#include "engine/system/WebRequest.h"
#include "game/sdk/analytics/TolvexWebProxy.h"

#include <optional>

namespace flumeway {

class AnalyticsApi {
public:
    // Blocks until it has the answer, or until `abandon` turns true.
    using HttpClient = std::function<engine::WebResponse(const engine::WebRequest&, const std::atomic<bool>& abandon)>;
    using Complete = std::function<void(bool succeeded, std::optional<int> statusCode)>;

    static void SetAnalyticsGatewayUrl(std::string address);
    static std::string AnalyticsGatewayUrl();
    static void SetProxyServer(std::string host);
    static std::string ProxyServer();
    static void SetHttpClient(HttpClient client);          // for all later uploads
    static HttpClient DefaultTolvexAnalyticsHttpClient();  // the one that was set, else one that minds the proxy server
    static HttpClient CreateHttpClient(std::shared_ptr<const IWebProxy> proxy);  // null: none

    // Returns at once. `complete` is called once, on the uploading thread.
    static void SendEvents(std::vector<std::string> events, std::string bundleId, Complete complete);
    static void WaitUntilIdle();  // for tests
    static void Shutdown();       // what is under way or waiting fails at once
};

}  // namespace flumeway
