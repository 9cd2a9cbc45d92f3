// Requests over HTTP and HTTPS. They run beside the game and never throw: what went wrong stands in the answer.
//
//     WebRequest request{.url = "https://...", .method = "HEAD"};
//     const WebResponse answer = co_await Send(request);
#pragma once

#include "engine/async/Task.h"

#include <atomic>
#include <map>
#include <string>

namespace engine {

struct WebRequest {
    std::string url;
    std::string method = "GET";
    std::string body;                  // a request with one follows no redirect: that is an error
    std::vector<std::string> headers;  // "Content-Type: application/json"
    float timeoutSeconds = 10;
    size_t mostBytes = 16 << 20;  // a longer answer is an error
    std::string proxy;            // "http://host:port"; empty: the system's choice
    std::string proxyUser;        // empty: none is named
    std::string proxyPassword;
};

struct WebResponse {
    int status = 0;      // 0: nobody answered
    std::string reason;  // the status in words, as the server gave it
    std::string error;   // of the connection or the protocol; empty when all went well
    std::string body;
    std::map<std::string, std::string> headers;  // names in lower case

    bool Succeeded() const { return error.empty(); }
    std::string Header(std::string_view name) const;  // empty where there is none
};

Task<WebResponse> Send(WebRequest request);
// For a thread of one's own: waits for the answer, but no longer than until `abandon` turns true.
WebResponse Exchange(const WebRequest& request, const std::atomic<bool>& abandon);

// Offline, every request is answered at once with an error. Tests and runs without a window are, unless they say so.
class Web {
public:
    static void SetOnline(bool value);
    static bool IsOnline();
};

}  // namespace engine
