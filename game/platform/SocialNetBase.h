#pragma once

#include "game/platform/IPlatform.h"

namespace tess {

// What a social network adds to the platform that the player signed in on.
class SocialNetBase {
public:
    explicit SocialNetBase(IPlatform& owner) : _owner(owner) {}
    virtual ~SocialNetBase() = default;
    SocialNetBase(const SocialNetBase&) = delete;

    std::string public_url, sn_url;    // the game's page there, and that of the network

    virtual void signedIn() {}
    virtual void Logout() {}
    virtual void OpenURL(const std::string& address);
    virtual std::string GetUserUrl(const std::string&) const { return {}; }

    virtual List<SnMissionDesc> getMissions() { return {}; }
    virtual void gotoMission(int) {}

    virtual void FillFriendsRating(Object& target, Name method);    // who plays
    virtual void getFriendsToInvite(FriendCallback) {}              // not called when there are none
    virtual void Invite(const std::string&) {}

protected:
    // One after the other. Who has no picture keeps the plain one.
    static Routine fetchPictures(List<Asset<FriendRecord>> friends, std::function<void()> done);

    IPlatform& _owner;
};

// Guests, and players known by a service without friends.
class MobileBase : public SocialNetBase {
public:
    explicit MobileBase(IPlatform& owner);
};

}
