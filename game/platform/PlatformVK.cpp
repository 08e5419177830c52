/*
 * Connects the game to VK through the web page and the network's web service. Start-up takes two
 * steps: GetWebData stores the keys and asks the page for the profile, and OnUserInfo reads the
 * answer and lets the host go on. Purchases open the page's order box. Friends and screenshots use
 * call, which builds the address, and responseOf unwraps the lists of friends. Posts take their
 * pictures from viralConfig.
 */
#include "game/platform/PlatformVK.h"

#include "engine/app/Page.h"
#include "engine/base/WallClock.h"
#include "engine/graphics/Screen.h"
#include "game/core/Localize.h"
#include "game/core/TryConvert.h"
#include "game/platform/PlatformWeb.h"
#include "game/progress/PackBox.h"
#include "services/gameserver/protocol.h"

#include <algorithm>

namespace tess {

namespace {

constexpr size_t FRIENDSMAX = 100;    // profiles in one call

// The "response" of an answer; null after an error.
const Json* responseOf(const Json& answer) {
    const bool isObject = answer.kind() == Json::Kind::object;
    if (isObject && answer.has("error")) return nullptr;
    // The result points into `answer`, so the caller must keep the parsed Json in a variable.
    // {"response": [5, 6]} gives the inner list, and a bare [5, 6] gives itself.
    return isObject && answer.has("response") ? &answer["response"] : &answer;
}

void showOrderBox(const Json& order) { page().call("VK.callMethod", Json::array("showOrderBox", order)); }

const std::string& pictureOf(const List<std::string>& pictures, int number) {
    // Numbers outside the list use its nearest end: with 3 pictures, 7 gives the last and -1 the
    // first. The list must not be empty, which the callers test.
    return pictures[std::clamp<size_t>(static_cast<size_t>(std::max(number, 0)), 0, pictures.size() - 1)];
}

}

void PlatformVK::GetWebData(const std::string& launch) {
    Parameters given = read(launch);
    playerUID = given["viewer_id"];
    access_token = given["access_token"];
    host_.secret = given["auth_key"];
    if (given.contains("api_server")) api_server = given["api_server"];
    // The host isn't told yet that the start is done; OnUserInfo does that.
    page().call("GetUserInfo", Json::array(playerUID));
}

void PlatformVK::OnUserInfo(const Json& user) {
    if (const Json* sex = user.find("sex")) host_.sex = TryConvert::ToInt(sex->text());
    if (const Json* born = user.find("bdate")) {    // "17.5.1990"; some players hide the year
        const std::string date = born->text();
        const size_t last = date.rfind('.');
        // A full date has two dots, and the text after the last one is the year. "17.5" has one
        // dot and leaves the age unset. The age is a difference of years: born in 1990, a player
        // counts as 30 throughout 2020.
        if (std::ranges::count(date, '.') > 1)
            host_.age = DateTime::localNow().year() - TryConvert::ToInt(date.substr(last + 1));
    }
    // Runs even if the profile lacks both fields, or the start would stop here.
    host_.InitDone();
}

void PlatformVK::ShowPayment(float price, float) {
    showOrderBox(Json::object({{"type", "votes"}, {"votes", static_cast<int>(price)}}));
}
std::string PlatformVK::priceOfVip(int tariff) const {
    // A tariff outside the table gets the price at its nearest end.
    return std::to_string(protocol::vipPrices[std::clamp(tariff, 0, static_cast<int>(std::size(protocol::vipPrices)) - 1)]);
}
void PlatformVK::BuyPack(const PackInfo& pack) {
    // The number becomes part of the item's name: pack 7 is ordered as "item7".
    showOrderBox(Json::object({{"type", "item"}, {"item", "item" + std::to_string(pack.id)}}));
}
void PlatformVK::BuyVIP(int tariff) {
    showOrderBox(Json::object({{"type", "item"}, {"item", "vip" + std::to_string(tariff)}}));
}

// Web service of the network

Transfer PlatformVK::call(const std::string& method,
                          const std::vector<std::pair<std::string, std::string>>& parameters) const {
    // The first parameter follows a "?" and later ones an "&", as in "getProfiles?uids=5&https=1".
    // Values are escaped, but names are used as they are.
    std::string address = api_server + "method/" + method;
    for (const auto& [name, value] : parameters)
        address += (address.find('?') == address.npos ? "?" : "&") + name + "=" + escapeForAddress(value);
    return http().get(address);
}

Routine PlatformVK::findFriends(FoundFriends found) {
    Transfer answer = call("friends.getAppUsers", {{"access_token", access_token}});
    co_await answer;
    if (!answer.ok()) co_return;
    // Needs a name of its own, because `ids` points into it for the rest of the routine.
    const Json players = Json::parse(answer.text());
    const Json* ids = responseOf(players);
    // An error gives null, and anything but a list can't hold ids; `found` then stays untouched.
    if (!ids || ids->kind() != Json::Kind::array) co_return;
    noteFriends(ids->size());

    Friends friends;
    // Asks for the profiles in blocks, one after the other: 250 ids make blocks from 0, 100 and
    // 200, the last with 50. An empty list skips the loop and gives an empty result.
    for (size_t first = 0; first < ids->size(); first += FRIENDSMAX) {
        std::string uids;
        for (size_t i = first; i < std::min(first + FRIENDSMAX, ids->size()); ++i)
            uids += (uids.empty() ? "" : ",") + (*ids)[i].text();
        Transfer profiles = call("getProfiles", {{"uids", uids}, {"fields", "first_name,last_name,photo"}, {"https", "1"}});
        co_await profiles;
        // One failed block gives up the whole search, so no partial list is handed over.
        if (!profiles.ok()) co_return;
        const Json people = Json::parse(profiles.text());
        const Json* list = responseOf(people);
        if (!list) co_return;
        for (const Json& person : *list)
            friends.push_back(recordOf(person["uid"].text(), person["first_name"].text() + " " + person["last_name"].text(),
                                       person["photo"].text()));
    }
    *found = friends;
}

// Goes through four steps that depend on each other: get an upload address, send the picture, save
// it with the values the upload returned, and let the page post the saved photo by its id.
Routine PlatformVK::TakeScreenshot() {
    Transfer place =
        call("photos.getWallUploadServer",
             {{"uid", playerUID}, {"gid", playerUID}, {"save_big", "1"}, {"access_token", access_token}, {"https", "1"}});
    co_await place;
    const Json server = Json::parse(place.text());
    const std::string address = server["response"]["upload_url"].text();
    // The frame must be complete before the screen is read.
    co_await frameEnd();
    Transfer upload = http().post(address, pictureOfScreen("photo"));
    co_await upload;
    const Json photo = Json::parse(upload.text());
    Transfer saved = call("photos.saveWallPhoto", {{"uid", playerUID},
                                                   {"gid", playerUID},
                                                   {"photo", photo["photo"].text()},
                                                   {"server", photo["server"].text()},
                                                   {"hash", photo["hash"].text()},
                                                   {"access_token", access_token}});
    co_await saved;
    const Json posted = Json::parse(saved.text());
    page().call("PostOnWallLevelUp", Json::array(playerUID, posted["response"][0]["id"].text()));
    screen().setFullScreen(false);
}

// Posts

void PlatformVK::PostLevelUpOnWall(int level) {
    // Without pictures nothing is posted, which also protects pictureOf from an empty list. Levels
    // beyond the last picture share it.
    if (!viralConfig->rank.empty()) postOnWall(newRank(level), pictureOf(viralConfig->rank, level));
}
void PlatformVK::PostWeaponOnWall(int weapon) {
    if (!viralConfig->weapon.empty()) postOnWall("", pictureOf(viralConfig->weapon, weapon));
}
void PlatformVK::PostItemOnWall(int item) {
    if (!viralConfig->item.empty()) postOnWall("", pictureOf(viralConfig->item, item));
}
void PlatformVK::PostSpecOnWall(int item) {
    if (!viralConfig->spec.empty()) postOnWall("", pictureOf(viralConfig->spec, item));
}
void PlatformVK::PostMissionOnWall(int) { postOnWall("Миссия пройдена", viralConfig->mission_passed); }

// Social missions

List<SnMissionDesc> PlatformVK::getMissions() {
    // These numbers are the ones gotoMission receives, so both must change together.
    return {{1, Localize::T("social_tell_friends"), ""},
            {2, Localize::T("social_menu"), ""},
            {3, Localize::T("social_invite_num_friends"), ""},
            {4, Localize::T("social_group"), ""}};
}

// The page handles the first two missions itself. The base class gets 3 for the third and 4 for
// any other number.
void PlatformVK::gotoMission(int id) {
    if (id == 1)
        page().call("PostInvite", Json::array(viralConfig->inviteImage));
    else if (id == 2)
        page().call("InstallMenu");
    else
        PageNetwork::gotoMission(id == 3 ? 3 : 4);
}

}
