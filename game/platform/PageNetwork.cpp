/*
 * Holds what the networks on web pages share: launch parameters, signed addresses, friends, posts
 * and the four missions. Derived classes supply findFriends. FillFriendsRating starts sendFriends
 * on the host, which waits for that search and then for the pictures, and at last sends the list
 * to the target.
 */
#include "game/platform/PageNetwork.h"

#include "engine/app/Page.h"
#include "engine/assets/Bundle.h"
#include "engine/base/Log.h"
#include "engine/base/digest.h"
#include "engine/base/format.h"
#include "engine/graphics/Texture.h"
#include "engine/graphics/drawing.h"
#include "game/core/Localize.h"
#include "game/platform/PlatformWeb.h"

namespace tess {

std::string signedAddress(const std::string& address, const std::map<std::string, std::string>& parameters,
                          const std::string& before, const std::string& secret) {
    std::string whole = address + "?", text = before;
    // The map yields the names sorted, whatever the order of insertion. The address carries
    // escaped values, the signature raw ones: a = 1 and b = 2 with `before` "5" and the secret "k"
    // sign the text "5a=1b=2k".
    for (const auto& [name, value] : parameters) {
        whole += name + "=" + escapeForAddress(value) + "&";
        text += name + "=" + value;
    }
    return whole + "sig=" + md5(text + secret);
}

PageNetwork::PageNetwork(PlatformWeb& host, const std::string& name)
    : SocialNetBase(host),
      prefix(name == "vk" ? "" : name + "@"),
      host_(host),
      viralConfig(findAsset<SNViral>("SN/" + name)) {
    if (!viralConfig) viralConfig = make<SNViral>();
    public_url = viralConfig->group_url;
}

PageNetwork::Parameters PageNetwork::read(const std::string& launch) {
    Parameters parameters;
    // A piece counts only if '&' follows it, so `launch` must end with '&'. The first '=' splits
    // it, so values may contain more of them; a piece without one is skipped.
    for (size_t from = 0, end; (end = launch.find('&', from)) != launch.npos; from = end + 1) {
        const std::string piece = launch.substr(from, end - from);
        if (const size_t equals = piece.find('='); equals != piece.npos)
            parameters[piece.substr(0, equals)] = piece.substr(equals + 1);
    }
    return parameters;
}

// Friends

Asset<FriendRecord> PageNetwork::recordOf(const std::string& uid, std::string name, std::string picture) const {
    auto record = make<FriendRecord>();
    record->uid = prefix + uid;
    record->name = std::move(name);
    record->avatarUrl = std::move(picture);
    record->tx = make<Texture>();
    return record;
}

void PageNetwork::FillFriendsRating(Object& target, Name method) { host_.startRoutine(sendFriends(target, method)); }

Routine PageNetwork::sendFriends(Ref<Object> target, Name method) {
    logInfo("Request friends...");
    // The optional tells a missing answer from an empty list: the first sends no message, the
    // second reaches the target as an empty array.
    auto found = std::make_shared<std::optional<Friends>>();
    co_await findFriends(found);
    if (!*found) co_return;
    logInfo("Got friends! " + std::to_string((*found)->size()));
    co_await fetchPictures(**found, {});
    // The target can vanish during the waits above, so the Ref is tested here.
    if (target) target->send(method, std::vector<Value>((*found)->begin(), (*found)->end()));
}

void PageNetwork::noteFriends(size_t count) {
    // "3" is the id of the invitation mission in getMissions.
    if (count > 2) host_.OnMissionDone("3");
}

void PageNetwork::gotoUserByUID(const std::string& uid) {
    if (const std::string address = GetUserUrl(uid); !address.empty()) page().call("OpenUrl", Json::array(address));
}

// Posts and missions

Form PageNetwork::pictureOfScreen(const char* field) {
    return Form().add({field, "screenShot.png", "image/png", captureScreen()});
}

void PageNetwork::postOnWall(const std::string& text, const std::string& picture) {
    page().call("TessPostOnWall", Json::array(text, picture));
}

std::string PageNetwork::newRank(int level) {
    // The level indexes RankName directly, so it must lie within that table; a negative one would
    // turn into a huge index.
    return formatText("У меня новое звание - {0}!", Localize::RankName[static_cast<size_t>(level)]);
}

List<SnMissionDesc> PageNetwork::getMissions() {
    // OnMissionDone stores id n as bit n - 1 and ViralDialog reads bit i for row i, so the ids
    // must follow the rows from 1. PlatformFB also relies on the group being last.
    return {{1, Localize::T("social_install_game"), ""},
            {2, Localize::T("social_tell_about_game"), ""},
            {3, Localize::T("social_invite_num_friends"), ""},
            {4, Localize::T("social_group"), ""}};
}

void PageNetwork::gotoMission(int id) {
    // No branch sets a flag; that happens through OnMissionDone. Missions 1 and 4 both lead to the
    // group's page.
    if (id == 2)
        postOnWall("Вступай!", "img/50x50.jpg");
    else if (id == 3)
        page().call("InviteFrends");
    else
        page().call("OpenUrl", Json::array(public_url));
}

}
