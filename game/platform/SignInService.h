#pragma once

#include <functional>
#include <string>

namespace tess {

// Who the player is at somebody else's service.
struct ServiceIdentity {
    std::string uid;
    std::string secret;
};

// A sign-in that belongs to the system or to a network. It answers once, later or at once: with the identity, or with
// nothing when the service isn't there or the player has refused.
class SignInService {
public:
    using Answer = std::function<void(const ServiceIdentity* identity)>;
    virtual ~SignInService() = default;
    virtual void signIn(Answer answer) = 0;
    virtual void signOut() {}
};

// On machines without such a service.
class AbsentService : public SignInService {
public:
    void signIn(Answer answer) override { answer(nullptr); }
};

}
