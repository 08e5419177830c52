#pragma once

#include <functional>
#include <limits>
#include <string>
#include <vector>

namespace tess {

class Json;

// The player's identity at another service.
struct ServiceIdentity {
    std::string uid;
    std::string secret;
    int secondsLeft = std::numeric_limits<int>::max();    // seconds until the secret expires
};

// A sign-in that belongs to the system or to a network.
class SignInService {
public:
    // Calls the function once, at once or later. The identity is null when the service is missing or the player has refused.
    using Answer = std::function<void(const ServiceIdentity* identity)>;
    virtual ~SignInService() = default;
    virtual bool isThere() const { return true; }
    virtual const ServiceIdentity* signedIn() const { return nullptr; }    // the identity of an earlier run
    virtual void signIn(Answer answer) = 0;
    virtual void signOut() {}
};

// The social network VK, with the functions of its own library for phones.
class VkService : public SignInService {
public:
    // A query is a text such as "users.get?fields=city". The function gets the answer's "response", or null and the error.
    using ApiAnswer = std::function<void(const Json* response, const std::string& error)>;
    virtual void call(const std::string& query, ApiAnswer answer) = 0;
    // Lets the player post to his friends. `answered` is called even if he doesn't post.
    virtual void share(const std::string& text, const std::string& picture, std::function<void()> answered) = 0;
};

// Stand-ins for machines without these services.
class NoSignIn : public SignInService {
public:
    bool isThere() const override { return false; }
    void signIn(Answer answer) override { answer(nullptr); }
};
class NoVk : public VkService {
public:
    bool isThere() const override { return false; }
    void signIn(Answer answer) override { answer(nullptr); }
    void call(const std::string&, ApiAnswer answer) override { answer(nullptr, "VK isn't there"); }
    void share(const std::string&, const std::string&, std::function<void()> answered) override { answered(); }
};

}
