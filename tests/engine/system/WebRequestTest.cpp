// Web requests against a small server in this process.
#include "engine/scene/Loop.h"
#include "engine/system/WebRequest.h"
#include "tests/support/LoopbackServer.h"

#include <gmock/gmock.h>

using namespace engine;

namespace {

WebResponse Ask(const std::string& url, const std::string& method, const std::string& body = "") {
    const Task<WebResponse> task = Send({.url = url, .method = method, .body = body, .timeoutSeconds = 5});
    while (!task.IsOver()) Loop::RunFrame(0.01f);
    return task.Result();
}

TEST(WebRequest, TellsWhatCameBackOrWhatWentWrong) {
    Loop::Restart();
    EXPECT_EQ(Ask("http://127.0.0.1/", "GET").error, "offline");
    Web::SetOnline(true);
    std::string url;
    {
        const LoopbackServer server([](const std::string& line) -> std::string {
            if (line.starts_with("HEAD")) return "HTTP/1.1 200 OK\r\nDate: Wed, 24 Dec 2025 10:00:00 GMT\r\n\r\n";
            if (line.starts_with("GET /missing")) return "HTTP/1.1 404 Not Found\r\nContent-Length: 0\r\n\r\n";
            if (line.find(" /moved ") != line.npos)
                return "HTTP/1.1 302 Found\r\nLocation: /\r\nContent-Length: 0\r\n\r\n";
            return "HTTP/1.1 200 OK\r\nContent-Length: 5\r\n\r\nhello";
        });
        url = server.url;
        EXPECT_EQ(Ask(url, "HEAD").Header("DATE"), "Wed, 24 Dec 2025 10:00:00 GMT");
        EXPECT_EQ(Ask(url, "GET").body, "hello");
        const WebResponse missing = Ask(url + "/missing", "GET");
        EXPECT_TRUE(missing.status == 404 && !missing.Succeeded());
        EXPECT_EQ(Ask(url + "/moved", "GET").body, "hello");
        EXPECT_FALSE(Ask(url + "/moved", "PUT", "a letter").Succeeded()) << "it would arrive without its words";
    }
    const WebResponse refused = Ask(url, "GET");
    EXPECT_TRUE(refused.status == 0 && !refused.Succeeded());
    EXPECT_FALSE(Ask("file:///etc/passwd", "GET").Succeeded());
    Loop::Restart();
}

}  // namespace
