// Web requests against a small server in this process.
#include "engine/scene/Loop.h"
#include "engine/system/WebRequest.h"

#include <gmock/gmock.h>

#include <arpa/inet.h>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>

using namespace engine;

namespace {

// Answers one request after another with what `answer` makes of its first line, until it is asked for "/end".
class Server {
public:
    explicit Server(std::function<std::string(const std::string& firstLine)> answer) {
        listener = socket(AF_INET, SOCK_STREAM, 0);
        sockaddr_in address{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
        socklen_t size = sizeof address;
        bind(listener, reinterpret_cast<sockaddr*>(&address), size);
        listen(listener, 4);
        getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
        url = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port));
        thread = std::thread([this, answer] {
            for (int client; (client = accept(listener, nullptr, nullptr)) >= 0; close(client)) {
                std::string request(4096, '\0');
                request.resize(size_t(std::max<ssize_t>(0, read(client, request.data(), request.size()))));
                const std::string reply = answer(request.substr(0, request.find('\r')));
                if (write(client, reply.data(), reply.size()) < 0) break;
            }
        });
    }
    ~Server() {
        shutdown(listener, SHUT_RDWR);
        thread.join();
        close(listener);
    }
    std::string url;

private:
    int listener;
    std::thread thread;
};

WebResponse Ask(const std::string& url, const std::string& method) {
    const Task<WebResponse> task = Send({.url = url, .method = method, .timeoutSeconds = 5});
    while (!task.IsOver()) Loop::RunFrame(0.01f);
    return task.Result();
}

TEST(WebRequest, TellsWhatCameBackOrWhatWentWrong) {
    Loop::Restart();
    EXPECT_EQ(Ask("http://127.0.0.1/", "GET").error, "offline");
    Web::SetOnline(true);
    std::string url;
    {
        const Server server([](const std::string& line) -> std::string {
            if (line.starts_with("HEAD")) return "HTTP/1.1 200 OK\r\nDate: Wed, 24 Dec 2025 10:00:00 GMT\r\n\r\n";
            if (line.starts_with("GET /missing")) return "HTTP/1.1 404 Not Found\r\nContent-Length: 0\r\n\r\n";
            return "HTTP/1.1 200 OK\r\nContent-Length: 5\r\n\r\nhello";
        });
        url = server.url;
        EXPECT_EQ(Ask(url, "HEAD").Header("DATE"), "Wed, 24 Dec 2025 10:00:00 GMT");
        EXPECT_EQ(Ask(url, "GET").body, "hello");
        const WebResponse missing = Ask(url + "/missing", "GET");
        EXPECT_TRUE(missing.status == 404 && !missing.Succeeded());
    }
    const WebResponse refused = Ask(url, "GET");
    EXPECT_TRUE(refused.status == 0 && !refused.Succeeded());
    EXPECT_FALSE(Ask("file:///etc/passwd", "GET").Succeeded());
    Loop::Restart();
}

}  // namespace
