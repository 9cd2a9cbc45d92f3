// The id that players quote when they ask for help.
#pragma once

#include <memory>
#include <string>

namespace flumeway {

class ISupportUserIdProvider {
public:
    virtual ~ISupportUserIdProvider() = default;
    virtual bool IsAvailable() const = 0;
    virtual std::string GetUserId() const = 0;  // may be empty
};

struct SupportUserId {
    static ISupportUserIdProvider& Provider();  // at first the one of the maker's analytics
    static void SetProvider(std::shared_ptr<ISupportUserIdProvider> provider);
};

}  // namespace flumeway
