// GET, PUT and POST of JSON text, with callbacks or as tasks. On the main thread only.
#pragma once

#include "engine/system/WebRequest.h"

namespace flumeway::Network {

class IWebRequestHandler {
public:
    virtual ~IWebRequestHandler() = default;
    virtual void OnSuccess(const engine::WebResponse& response) = 0;
    virtual void OnError(const std::string& url, const engine::WebResponse& response) = 0;
};

class WebRequest {
public:
    using Callback = std::function<void(const engine::WebResponse&)>;  // may be none
    using Answer = engine::Task<engine::WebResponse>;

    static void Get(std::string url, Callback onSuccess, Callback onError);
    static void Put(std::string url, std::string content, Callback onSuccess, Callback onError);
    static void Post(std::string url, std::string content, Callback onSuccess, Callback onError);
    static Answer GetAsync(std::string url);
    static Answer PutAsync(std::string url, std::string content);
    static Answer PostAsync(std::string url, std::string content);

    static void SendAndCache(engine::WebRequest request, Callback onSuccess, Callback onError);
    static Answer SendAndCacheAsync(engine::WebRequest request);
    static bool HadErrors(const engine::WebResponse& response) { return !response.Succeeded(); }
    static bool HadErrors(const Answer& finished) { return HadErrors(finished.Result()); }

    // For all later requests. A value of anything but letters, digits and spaces is left out.
    static void SetRequestHeader(std::string name, std::string value);
};

}  // namespace flumeway::Network
