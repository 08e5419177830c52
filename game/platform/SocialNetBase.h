#pragma once

#include "game/platform/IPlatform.h"

namespace tess {

// The part of a platform that differs by social network.
class SocialNetBase {
public:
    explicit SocialNetBase(IPlatform& owner) : _owner(owner) {}
    virtual ~SocialNetBase() = default;
    SocialNetBase(const SocialNetBase&) = delete;

    std::string public_url, sn_url;    // the game's page on the network, and the network's own page

    virtual void signedIn() {}
    virtual void Logout() {}
    virtual void OpenURL(const std::string& address);
    virtual std::string GetUserUrl(const std::string&) const { return {}; }

    virtual List<SnMissionDesc> getMissions() { return {}; }
    virtual void gotoMission(int) {}

    virtual void FillFriendsRating(Object& target, Name method);    // sends the friends who play this game
    virtual void getFriendsToInvite(FriendCallback) {}              // not called when there are none
    virtual void Invite(const std::string&) {}

protected:
    // Loads the pictures one after the other. A friend without a picture keeps the plain one.
    static Routine fetchPictures(List<Asset<FriendRecord>> friends, std::function<void()> done);

    IPlatform& _owner;
};

// Used for guests, and for players of a sign-in service without friends.
class MobileBase : public SocialNetBase {
public:
    explicit MobileBase(IPlatform& owner);
};

}
