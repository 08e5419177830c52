#include "engine/base/Json.h"
#include "engine/scene/World.h"
#include "game/client/ObjectsHolderScript.h"
#include "game/core/AuxFunc.h"
#include "game/core/DataUtils.h"
#include "game/core/Tess.h"
#include "game/core/TryConvert.h"
#include "game/platform/IPlatform.h"
#include "game/server/ServerScript.h"

// Friends. The platform knows friends by its own ids, and the game server knows them by their accounts.
namespace tess {

namespace {

constexpr size_t namesAtOnce = 100;

}

void ObjectsHolderScript::FillFriendsRating() { Tess::SN->FillFriendsRating(object(), "GotFriends"); }

void ObjectsHolderScript::GotFriends(const List<Asset<FriendRecord>>& onPlatform) {
    std::string ids;
    for (const Asset<FriendRecord>& record : onPlatform) faces_[record->uid] = record->tx;
    for (const Asset<FriendRecord>& record : onPlatform) ids += (ids.empty() ? "" : "^") + record->uid;
    ServerRequest request = ids.empty() ? requests::tellFriends() : requests::findFriends(ids);
    request.manner |= unseen | mayFail;    // the menu asks from time to time, without the player's doing
    Tess::SS->Request(std::move(request), {*this, &ObjectsHolderScript::onFriendsIds905});
}

void ObjectsHolderScript::UpdateFriendList() { GotFriends({}); }

// In the answer "1abc^17^2^18", friend 17 is "abc" on the platform, and friend 18 has no account there.
void ObjectsHolderScript::onFriendsIds905(const std::string& answer) {
    if (answer == "0") return;    // this server keeps no friends
    const List<std::string_view> fields = answer.empty() ? List<std::string_view>() : StringExtensions::Pieces(answer, '^');
    if (fields.size() % 2) throw std::invalid_argument("the list of friends has an incomplete entry");
    // Guests are known by this list alone, so a guest who is missing from it is no longer a friend.
    std::erase_if(friends, [&](const Asset<FriendRecord>& record) {
        return record->uid.starts_with("mob@") && !fields.contains(std::to_string(record->id));
    });
    for (size_t i = 0; i < fields.size(); i += 2) {
        int type = DataUtils::ParseInt(fields[i].substr(0, 1)), id = DataUtils::ParseInt(fields[i + 1]);
        Asset<FriendRecord> record = FriendID(id);
        if (!record) {
            record = make<FriendRecord>();
            record->id = id;
            record->uid = fields[i].substr(1);
            record->tx = faces_[record->uid];
            friends.push_back(record);
        }
        record->relation = type;
    }
    world().broadcast("FrindProfilesUpdate");
    startRoutine(_loadProfiles());
}

Routine ObjectsHolderScript::_loadProfiles() {
    List<int> nameless;
    for (size_t i = 0; i < friends.size(); ++i) {
        if (friends[i]->name.empty()) nameless.push_back(friends[i]->id);
        if (nameless.empty() || (nameless.size() < namesAtOnce && i + 1 < friends.size())) continue;
        Tess::SS->Request(requests::tellNames(DataUtils::Join(std::exchange(nameless, {}), ',')),
                          {*this, &ObjectsHolderScript::cbLoadProfiles906});
        co_await seconds(5);
    }
}

void ObjectsHolderScript::cbLoadProfiles906(const std::string& answer) {
    if (answer.empty()) return;
    const Json names = Json::parse(answer);
    for (const Json& profile : names["p"]) {
        int id = TryConvert::ToInt(profile["id"].text());
        if (Asset<FriendRecord> record = FriendID(id)) record->name = profile["name"].text();
    }
    world().broadcast("FrindProfilesUpdate");
}

Asset<FriendRecord> ObjectsHolderScript::FriendID(int id) const {
    auto found =
        std::find_if(friends.begin(), friends.end(), [&](const Asset<FriendRecord>& record) { return record->id == id; });
    return found == friends.end() ? nullptr : *found;
}

}
