/*
 * Builds the requests and passes each one through SendAndCacheAsync, which adds the shared header
 * and hands it to the engine. The task variants return the engine's answer as it is. The callback
 * variants wrap their two functions in a handler, and Handle waits for the answer and calls one
 * side of it. The header is the only state that requests share, and it is read at the moment of
 * sending.
 */
#include "game/sdk/core/WebRequest.h"

#include "engine/core/Log.h"
#include "engine/core/Static.h"

namespace flumeway::Network {
namespace {

// One name and value, not a list: setting another header replaces the former one.
engine::Static<std::pair<std::string, std::string>> requestHeader;

class WebRequestHandler final : public IWebRequestHandler {
public:
    WebRequestHandler(WebRequest::Callback onSuccess, WebRequest::Callback onError)
        : _onSuccess(std::move(onSuccess)), _onError(std::move(onError)) {}
    void OnSuccess(const engine::WebResponse& response) override {
        if (_onSuccess) _onSuccess(response);
    }
    // The failure is logged before the callback is looked at, so it leaves a trace even where the
    // caller gave none.
    void OnError(const std::string& url, const engine::WebResponse& response) override {
        engine::Log::Error("{0} {1}\nFailed with message : \n{2}", url, response.status, response.error);
        if (_onError) _onError(response);
    }

private:
    WebRequest::Callback _onSuccess;
    WebRequest::Callback _onError;
};

engine::WebRequest JsonRequest(std::string method, std::string url, std::string content) {
    return {.url = std::move(url),
            .method = std::move(method),
            .body = std::move(content),
            .headers = {"Content-Type: application/json"}};
}

void ApplyHeader(engine::WebRequest& request) {
    const auto& [name, value] = *requestHeader;
    // The whole value must pass: "abc 12" is sent, "abc-12" drops the header without a message.
    // The test for empty is needed because all_of is true for an empty range. The characters are
    // taken as unsigned because isalnum is undefined for negative ones.
    if (!value.empty() && std::ranges::all_of(value, [](unsigned char c) { return std::isalnum(c) || c == ' '; }))
        request.headers.push_back(name + ": " + value);
}

// The handler lives in the task of its own request, so no other answer can reach it.
engine::Task<> Handle(engine::WebRequest request, std::shared_ptr<IWebRequestHandler> handler) {
    // Passes a copy, since the url is still needed for the error message once the answer is there.
    const WebRequest::Answer answer = WebRequest::SendAndCacheAsync(request);
    const engine::WebResponse response = co_await answer;
    if (WebRequest::HadErrors(response)) handler->OnError(request.url, response);
    else handler->OnSuccess(response);
}

}  // namespace

void WebRequest::Get(std::string url, Callback onSuccess, Callback onError) {
    SendAndCache({.url = std::move(url)}, std::move(onSuccess), std::move(onError));
}
void WebRequest::Put(std::string url, std::string content, Callback onSuccess, Callback onError) {
    SendAndCache(JsonRequest("PUT", std::move(url), std::move(content)), std::move(onSuccess), std::move(onError));
}
void WebRequest::Post(std::string url, std::string content, Callback onSuccess, Callback onError) {
    SendAndCache(JsonRequest("POST", std::move(url), std::move(content)), std::move(onSuccess), std::move(onError));
}
WebRequest::Answer WebRequest::GetAsync(std::string url) { return SendAndCacheAsync({.url = std::move(url)}); }
WebRequest::Answer WebRequest::PutAsync(std::string url, std::string content) {
    return SendAndCacheAsync(JsonRequest("PUT", std::move(url), std::move(content)));
}
WebRequest::Answer WebRequest::PostAsync(std::string url, std::string content) {
    return SendAndCacheAsync(JsonRequest("POST", std::move(url), std::move(content)));
}

void WebRequest::SendAndCache(engine::WebRequest request, Callback onSuccess, Callback onError) {
    Handle(std::move(request), std::make_shared<WebRequestHandler>(std::move(onSuccess), std::move(onError)));
}
// Both the callback and the task variants end here, so this is the one place where the shared
// header is added. A new kind of request should go through it too.
WebRequest::Answer WebRequest::SendAndCacheAsync(engine::WebRequest request) {
    ApplyHeader(request);
    return engine::Send(std::move(request));
}
void WebRequest::SetRequestHeader(std::string name, std::string value) {
    *requestHeader = {std::move(name), std::move(value)};
}

}  // namespace flumeway::Network
