// The proxy that analytics go through when a developer has named one.
#pragma once

#include <memory>
#include <string>
#include <string_view>

namespace flumeway {

struct NetworkCredentials {  // without a name: whatever the system has for the proxy
    std::string userName;
    std::string password;
};

class IWebProxy {
public:
    virtual ~IWebProxy() = default;
    virtual std::string GetProxy(std::string_view destination) const = 0;  // "http://host:port"
    virtual bool IsBypassed(std::string_view host) const = 0;
    virtual NetworkCredentials Credentials() const = 0;
    virtual void SetCredentials(NetworkCredentials value) = 0;
};

// Leads every request through one host, in plain HTTP; or answers as the proxy that it wraps.
class TolvexWebProxy final : public IWebProxy {
public:
    explicit TolvexWebProxy(std::string proxyServer) : _proxyServer(std::move(proxyServer)) {}
    explicit TolvexWebProxy(std::shared_ptr<IWebProxy> wrapped) : _wrappedProxy(std::move(wrapped)) {}

    std::string GetProxy(std::string_view destination) const override {
        return _wrappedProxy ? _wrappedProxy->GetProxy(destination) : "http://" + _proxyServer + ":8888";
    }
    bool IsBypassed(std::string_view host) const override { return _wrappedProxy && _wrappedProxy->IsBypassed(host); }
    NetworkCredentials Credentials() const override {
        return _wrappedProxy ? _wrappedProxy->Credentials() : _credentials;
    }
    void SetCredentials(NetworkCredentials value) override {
        if (_wrappedProxy) _wrappedProxy->SetCredentials(std::move(value));
        else _credentials = std::move(value);
    }

private:
    std::shared_ptr<IWebProxy> _wrappedProxy;
    NetworkCredentials _credentials;
    std::string _proxyServer;
};

}  // namespace flumeway
