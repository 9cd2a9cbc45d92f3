#include "engine/system/WebRequest.h"

#include "engine/core/Static.h"

#include <curl/curl.h>

#include <algorithm>
#include <thread>

namespace engine {
namespace {

Static<bool> online{false};

std::string InLowerCase(std::string_view text) {
    std::string lower(text);
    std::ranges::transform(lower, lower.begin(), [](unsigned char c) { return char(std::tolower(c)); });
    return lower;
}

struct Body {
    std::string& text;
    size_t mostBytes;
};
size_t ReadBody(char* data, size_t size, size_t count, void* body) {
    const auto& [text, mostBytes] = *static_cast<Body*>(body);
    return text.append(data, size * count).size() > mostBytes ? 0 : size * count;
}
size_t ReadHeader(char* data, size_t size, size_t count, void* response) {
    const std::string_view line(data, size * count);
    const size_t colon = line.find(':');
    if (line.starts_with("HTTP/")) {
        const size_t start = std::min(line.find(' ', line.find(' ') + 1), line.size() - 1) + 1;
        static_cast<WebResponse*>(response)->reason = line.substr(start, line.find('\r') - start);
    } else if (colon != std::string_view::npos) {
        const size_t start = std::min(line.find_first_not_of(' ', colon + 1), line.size());
        const size_t end = line.find_last_not_of("\r\n ") + 1;
        static_cast<WebResponse*>(response)->headers[InLowerCase(line.substr(0, colon))] =
            line.substr(start, std::max(start, end) - start);
    }
    return line.size();
}

CURLcode Perform(CURL* curl, const std::atomic<bool>& abandon) {
    CURLM* const transfers = curl_multi_init();
    curl_multi_add_handle(transfers, curl);
    int count = 1;
    while (!abandon && curl_multi_perform(transfers, &count) == CURLM_OK && count > 0)
        curl_multi_poll(transfers, nullptr, 0, 20, nullptr);
    const CURLMsg* const done = curl_multi_info_read(transfers, &count);
    const CURLcode result = done ? done->data.result : CURLE_ABORTED_BY_CALLBACK;
    curl_multi_remove_handle(transfers, curl);
    curl_multi_cleanup(transfers);
    return result;
}

}  // namespace

WebResponse Exchange(const WebRequest& request, const std::atomic<bool>& abandon) {
    static const bool ready = curl_global_init(CURL_GLOBAL_DEFAULT) == 0;
    WebResponse response;
    CURL* const curl = ready ? curl_easy_init() : nullptr;
    if (!curl) return response.error = "no web library", response;
    curl_slist* headers = nullptr;
    for (const std::string& header : request.headers) headers = curl_slist_append(headers, header.c_str());
    curl_easy_setopt(curl, CURLOPT_URL, request.url.c_str());
    curl_easy_setopt(curl, CURLOPT_PROTOCOLS_STR, "http,https");
    // What was asked under protection isn't answered in clear text.
    curl_easy_setopt(curl, CURLOPT_REDIR_PROTOCOLS_STR, request.url.starts_with("https:") ? "https" : "http,https");
    const bool hasBody = !request.body.empty();  // it would get lost on the way to another address
    curl_easy_setopt(curl, CURLOPT_FOLLOWLOCATION, hasBody ? 0L : 1L);
    curl_easy_setopt(curl, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(curl, CURLOPT_QUICK_EXIT, 1L);  // a name that is still being looked up is not waited for
    if (!request.proxy.empty()) {
        curl_easy_setopt(curl, CURLOPT_PROXY, request.proxy.c_str());
        curl_easy_setopt(curl, CURLOPT_NOPROXY, "");
        if (!request.proxyUser.empty()) {
            curl_easy_setopt(curl, CURLOPT_PROXYUSERNAME, request.proxyUser.c_str());
            curl_easy_setopt(curl, CURLOPT_PROXYPASSWORD, request.proxyPassword.c_str());
        }
    }
    curl_easy_setopt(curl, CURLOPT_TIMEOUT_MS, long(request.timeoutSeconds * 1000));
    curl_easy_setopt(curl, CURLOPT_HTTPHEADER, headers);
    curl_easy_setopt(curl, CURLOPT_CUSTOMREQUEST, request.method.c_str());
    if (request.method == "HEAD") curl_easy_setopt(curl, CURLOPT_NOBODY, 1L);
    if (hasBody) {
        curl_easy_setopt(curl, CURLOPT_POSTFIELDS, request.body.data());
        curl_easy_setopt(curl, CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(request.body.size()));
    }
    curl_easy_setopt(curl, CURLOPT_WRITEFUNCTION, ReadBody);
    Body body{response.body, request.mostBytes};
    curl_easy_setopt(curl, CURLOPT_WRITEDATA, &body);
    curl_easy_setopt(curl, CURLOPT_HEADERFUNCTION, ReadHeader);
    curl_easy_setopt(curl, CURLOPT_HEADERDATA, &response);
    const CURLcode result = Perform(curl, abandon);
    long status = 0;
    curl_easy_getinfo(curl, CURLINFO_RESPONSE_CODE, &status);
    response.status = int(status);
    if (result != CURLE_OK) response.error = curl_easy_strerror(result);
    else if (status >= (hasBody ? 300 : 400)) response.error = "HTTP status " + std::to_string(status);
    curl_slist_free_all(headers);
    curl_easy_cleanup(curl);
    return response;
}

std::string WebResponse::Header(std::string_view name) const {
    const auto found = headers.find(InLowerCase(name));
    return found == headers.end() ? std::string() : found->second;
}

void Web::SetOnline(bool value) { online = value; }
bool Web::IsOnline() { return *online; }

Task<WebResponse> Send(WebRequest request) {
    WebResponse response;
    response.error = "offline";
    if (!Web::IsOnline()) co_return response;
    // A thread of its own: a slow server must hold up neither the game nor the workers.
    const auto shared = std::make_shared<WebResponse>();
    Completion<> answered;
    std::thread([shared, answered, request = std::move(request)] {
        *shared = Exchange(request, false);
        PostToMainThread([answered] { answered.Complete(); });
    }).detach();
    co_await answered;
    co_return std::move(*shared);
}

}  // namespace engine
