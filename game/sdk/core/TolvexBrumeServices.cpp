/*
 * Keeps one registration for each type name and makes its service at the first request. Put
 * refuses a type that is already there, so a lookup has a single answer. Listeners are told after
 * the list has changed.
 */
#include "game/sdk/core/TolvexBrumeServices.h"

namespace flumeway {

namespace {

engine::Static<std::vector<TolvexBrumeServices::Registration>> registrations;

}  // namespace

const std::vector<TolvexBrumeServices::Registration>& TolvexBrumeServices::GetRegistrations() { return *registrations; }

// The pointer holds only until the list next changes.
TolvexBrumeServices::Registration* TolvexBrumeServices::RegistrationOf(std::string_view type) {
    const auto found = std::ranges::find(*registrations, type, &Registration::type);
    return found == registrations->end() ? nullptr : &*found;
}

void TolvexBrumeServices::Put(Registration registration) {
    if (RegistrationOf(registration.type))
        throw std::logic_error("There is a " + std::string(registration.type) + " already");
    registrations->push_back(registration);
    ServiceRegistered.Raise(registration);
}

void* TolvexBrumeServices::Find(std::string_view type, bool mustBe) {
    Registration* found = RegistrationOf(type);
    if (!found && mustBe) throw std::logic_error("There is no " + std::string(type));
    if (!found) return nullptr;
    if (!found->service) {
        std::shared_ptr<void> made = found->make();  // may ask for others, and add them
        // Making a service may have moved the list's entries, so the old pointer cannot be used.
        // Services that ask for each other in a circle would never finish, as the result is stored
        // only here.
        found = RegistrationOf(type);
        found->service = std::move(made);
    }
    return found->service.get();
}

bool TolvexBrumeServices::Remove(std::string_view type) {
    if (std::erase_if(*registrations, [&](const Registration& one) { return one.type == type; }) == 0) return false;
    ServiceRemoved.Raise(type);
    return true;
}

// Takes the newest registration out first.
void TolvexBrumeServices::Clear() {
    while (!registrations->empty()) registrations->pop_back();
    ServicesCleared.Raise();
}

}  // namespace flumeway
