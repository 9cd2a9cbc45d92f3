// A small HTTP server in the test's own process. It answers one request after another.
#pragma once

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <functional>
#include <string>
#include <thread>

class LoopbackServer {
public:
    // `answer` gets the whole request and gives the whole reply. With an empty one the client is left waiting.
    explicit LoopbackServer(std::function<std::string(const std::string& request)> answer) {
        listener = socket(AF_INET, SOCK_STREAM, 0);
        sockaddr_in address{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
        socklen_t size = sizeof address;
        bind(listener, reinterpret_cast<sockaddr*>(&address), size);
        listen(listener, 4);
        getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
        url = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port));
        thread = std::thread([this, answer] {
            for (int client; (client = accept(listener, nullptr, nullptr)) >= 0; close(client)) {
                const std::string reply = answer(ReadRequest(client));
                if (reply.empty()) ReadRequest(client);  // until it gives up
                else send(client, reply.data(), reply.size(), MSG_NOSIGNAL);
            }
        });
    }
    ~LoopbackServer() {
        shutdown(listener, SHUT_RDWR);
        thread.join();
        close(listener);
    }
    static std::string Reply(int status) {
        return "HTTP/1.1 " + std::to_string(status) + " So\r\nContent-Length: 0\r\n\r\n";
    }
    static std::string BodyOf(const std::string& request) { return request.substr(request.find("\r\n\r\n") + 4); }

    std::string url;

private:
    static std::string ReadRequest(int client) {
        std::string request;
        char piece[4096];
        for (ssize_t count; (count = read(client, piece, sizeof piece)) > 0;) {
            request.append(piece, size_t(count));
            if (request.find("\r\n\r\n") == request.npos) continue;
            const size_t length = request.find("Content-Length: ");
            if (length == request.npos || BodyOf(request).size() >= std::stoul(request.substr(length + 16))) break;
        }
        return request;
    }

    int listener;
    std::thread thread;
};
