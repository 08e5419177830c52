/*
 * Declares the VK part of a platform, which works through the owner and the VkService that it is
 * given.
 */
#pragma once

#include "game/platform/SignInService.h"
#include "game/platform/SocialNetBase.h"

namespace tess {

// Friends and social missions of players who have signed in with VK.
class MobileVK : public SocialNetBase {
public:
    MobileVK(IPlatform& owner, VkService& vk);

    void signedIn() override;
    void Logout() override { vk_.signOut(); }
    std::string GetUserUrl(const std::string& uid) const override;

    List<SnMissionDesc> getMissions() override;
    void gotoMission(int id) override;

    void FillFriendsRating(Object& target, Name method) override;
    void getFriendsToInvite(FriendCallback answer) override;
    void Invite(const std::string& uid) override;

private:
    // OnMissionDone subtracts 1 from these ids to find the flag, so they must begin at 1; group is
    // 4.
    enum Mission { tellFriends = 1, rate, inviteFriends, group };
    void call(const std::string& query, std::function<void(const Json& response)> answer);

    // Only a reference, so the service must outlive this object.
    VkService& vk_;
    Asset<SNViral> viralConfig_;
};

}
