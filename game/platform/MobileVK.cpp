/*
 * Asks VK for the player's data and friends, and reports finished missions to the owner. Queries
 * go through call(), which passes on only successful responses; a failure is logged and the
 * waiting function never runs. Answers arrive later, so functions that need the owner keep a Ref
 * to it and test it before use. For the rating, the friends' pictures are fetched before the list
 * is sent.
 */
#include "game/platform/MobileVK.h"

#include "engine/assets/Bundle.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/graphics/Texture.h"
#include "game/core/Localize.h"
#include "game/ui/Tes2UI.h"

namespace tess {

namespace {

Asset<FriendRecord> friendOf(const Json& person) {
    auto record = make<FriendRecord>();
    // The id and the photo may be missing; uid or avatarUrl then keeps its default.
    if (const Json* id = person.find("id")) record->uid = id->text();
    record->name = person["first_name"].text() + " " + person["last_name"].text();
    if (const Json* photo = person.find("photo_50")) record->avatarUrl = photo->text();
    record->tx = make<Texture>();
    return record;
}

List<Asset<FriendRecord>> friendsOf(const Json& response) {
    List<Asset<FriendRecord>> friends;
    for (const Json& person : response["items"]) friends.push_back(friendOf(person));
    return friends;
}

}

MobileVK::MobileVK(IPlatform& owner, VkService& vk)
    : SocialNetBase(owner), vk_(vk), viralConfig_(findAsset<SNViral>("SN/vk")) {
    // An empty object replaces a missing asset, so later code can read viralConfig_ without a test
    // for null.
    if (!viralConfig_) viralConfig_ = make<SNViral>();
    public_url = viralConfig_->group_url;
    sn_url = "https://vk.com/games";
}

void MobileVK::call(const std::string& query, std::function<void(const Json& response)> answer) {
    vk_.call(query, [answer = std::move(answer)](const Json* response, const std::string& error) {
        if (response)
            answer(*response);
        else
            logInfo("VK: " + error);
    });
}

void MobileVK::signedIn() {
    // Without user ids, users.get answers with the signed-in user alone, hence people[0] below.
    call("users.get?fields=photo_50,city,verified", [owner = Ref(_owner)](const Json& people) {
        if (!owner || people.size() == 0) return;
        // The record is set before its picture is fetched, so the name can be used at once.
        owner->playerInfo = friendOf(people[0]);
        owner->startRoutine(fetchPictures({owner->playerInfo}, {}));
    });
}

std::string MobileVK::GetUserUrl(const std::string& uid) const { return "https://vk.com/id" + uid; }

// Social missions

List<SnMissionDesc> MobileVK::getMissions() {
    // A row's index is also the index of its flag, so the order must follow the ids: tellFriends
    // has id 1, row 0 and bit 0.
    return {{tellFriends, Localize::T("social_tell_friends"), ""},
            {rate, Localize::T("social_rate"), ""},
            {inviteFriends, Localize::T("social_invite_num_friends"), ""},
            {group, Localize::T("social_group"), ""}};
}

void MobileVK::gotoMission(int id) {
    auto report = [owner = Ref(_owner)](Mission mission) {
        if (owner) owner->OnMissionDone(std::to_string(mission));
    };
    switch (id) {
    case inviteFriends: Tes2UI::FindAndOpenDialog("dialog_invite"); break;    // this mission is done after an invitation
    // This report waits for the callback of share, while rating and group are reported at once.
    case tellFriends: vk_.share("Я играю в Tessora", viralConfig_->inviteImage, [report] { report(tellFriends); }); break;
    case rate:
        _owner.ShowRateApp();
        report(rate);
        break;
    default: OpenURL(viralConfig_->group_url); report(group);
    }
}

// Friends

void MobileVK::FillFriendsRating(Object& target, Name method) {
    call("apps.getFriendsList?type=request&extended=1&fields=photo_50&count=500",
         [owner = Ref(_owner), target = Ref(target), method](const Json& response) {
             List<Asset<FriendRecord>> friends = friendsOf(response);
             // With no friends the target gets no message, unlike the default in IPlatform, which
             // sends an empty array.
             if (!owner || friends.empty()) return;
             owner->startRoutine(fetchPictures(friends, [target, method, friends] {
                 if (target) target->send(method, std::vector<Value>(friends.begin(), friends.end()));
             }));
         });
}

void MobileVK::getFriendsToInvite(FriendCallback answer) {
    call("apps.getFriendsList?type=invite&extended=1&count=20", [answer = std::move(answer)](const Json& response) {
        List<Asset<FriendRecord>> friends = friendsOf(response);
        // The caller hears nothing when the list is empty or the query fails, so it must not
        // depend on an answer.
        if (!friends.empty()) answer(friends);
    });
}

void MobileVK::Invite(const std::string& uid) {
    call("apps.sendRequest?user_id=" + uid + "&text=Tessora!?&type=invite", [owner = Ref(_owner)](const Json&) {
        // One successful request is enough to report the mission.
        if (owner) owner->OnMissionDone(std::to_string(inviteFriends));
    });
}

}
