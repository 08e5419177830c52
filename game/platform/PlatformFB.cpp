/*
 * Connects the host with the page and the web service of the network "fb". GetWebData stores the
 * player's id and token and asks the page for the user; OnUserInfo takes over money, language, sex
 * and age and ends with InitDone. Friends and screenshots then go to api_server with the token, so
 * they need GetWebData first, while payments and stories go through functions of the page.
 */
#include "game/platform/PlatformFB.h"

#include "engine/app/Page.h"
#include "engine/base/Log.h"
#include "engine/base/WallClock.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/core/TryConvert.h"
#include "game/platform/PlatformWeb.h"
#include "game/server/GameParamsScript.h"

#include <algorithm>

namespace tess {

namespace {

constexpr const char* LOCALE = "en_US";

void postStory(const std::string& action, const std::string& kind, const std::string& what) {
    page().call("TessPostStory", Json::array(action, kind, what));
}

}

PlatformFB::PlatformFB(PlatformWeb& host) : PageNetwork(host, "fb") {
    host.locale = LOCALE;    // until the network names the player's language
    if (Tess::GPS) Tess::GPS->SetLocale(LOCALE);
}

void PlatformFB::GetWebData(const std::string& launch) {
    Parameters given = read(launch);
    // Without this parameter api_server keeps its present value.
    if (given.contains("api_server")) api_server = given["api_server"];
    playerUID = given["uid"];
    access_token = given["access_token"];
    page().call("GetUserInfo", Json::array(playerUID));
}

void PlatformFB::OnUserInfo(const Json& user) {
    if (const Json* money = user.find("currency")) {
        currency = (*money)["user_currency"].text();
        usd_exchange_inverse = TryConvert::ToFloat((*money)["usd_exchange_inverse"].text());
    }
    // This part also runs when the answer has no currency; the two fields then keep their former
    // values.
    hasMoneyIcon = false;
    moneyName = currency;
    moneyValue = usd_exchange_inverse;
    if (const Json* locale = user.find("locale")) host_.locale = PlatformWeb::localeFor(locale->text());
    if (const Json* gender = user.find("gender")) {
        // Other values leave host_.sex as it was.
        if (gender->text() == "male") host_.sex = 2;
        if (gender->text() == "female") host_.sex = 1;
    }
    if (const Json* born = user.find("birthday")) {    // "05/17/1990"; some players hide the year
        const std::string date = born->text();
        // Two slashes mean that the year is given. The text after the last one is "1990", which
        // makes the age 30 in the year 2020; month and day don't count.
        if (std::ranges::count(date, '/') > 1)
            host_.age = DateTime::localNow().year() - TryConvert::ToInt(date.substr(date.rfind('/') + 1));
    } else if (const Json* range = user.find("age_range"); range && range->has("min")) {
        host_.age = TryConvert::ToInt((*range)["min"].text(), host_.age);
    }
    // Comes last, because the host's fields must be complete when the sign-in ends.
    host_.InitDone();
}

// The price is not used: the page's box gets only the number of coins.
void PlatformFB::ShowPayment(float, float coins) { page().call("showPaymentBox", Json::array(coins)); }

Transfer PlatformFB::wwwreq(const std::string& path, const Parameters& parameters) const {
    std::string address = api_server + path + "/?";
    // Each parameter ends with '&', so the token can follow directly, even when there are no
    // parameters.
    for (const auto& [name, value] : parameters) address += name + "=" + escapeForAddress(value) + "&";
    return http().get(address + "access_token=" + escapeForAddress(access_token));
}

Routine PlatformFB::findFriends(FoundFriends found) {
    Transfer answer = wwwreq("me/friends", {{"fields", "installed,name"}});
    co_await answer;
    // This return leaves `found` empty, and sendFriends then sends no message.
    if (!answer.ok()) co_return;
    Friends friends;
    const Json people = Json::parse(answer.text());
    for (const Json& person : people["data"]) {
        const Json* name = person.find("name");
        // Only people with a field "installed" are kept, whatever its value. Their records get no
        // picture address, and an empty name if none is given.
        if (person.has("installed")) friends.push_back(recordOf(person["id"].text(), name ? name->text() : ""));
    }
    noteFriends(friends.size());
    *found = friends;
}

Routine PlatformFB::TakeScreenshot() {
    co_await frameEnd();
    // The token goes into the address, because the body is the form with the picture.
    Transfer upload = http().post(api_server + "me/photos?access_token=" + escapeForAddress(access_token),
                                  pictureOfScreen("source").add("message", "screenshot"));
    co_await upload;
    logInfo(upload.ok() ? "Got photo upload!" : "The picture wasn't taken.");
}

// Level 7 is posted as "gain", "level", "level7"; the page gets these names and no finished
// sentence, unlike in postOnWall.
void PlatformFB::PostLevelUpOnWall(int level) { postStory("gain", "level", "level" + std::to_string(level)); }
void PlatformFB::PostWeaponOnWall(int weapon) {
    if (weapon >= 2)
        postStory("buy", "weapon", "weapon" + std::to_string(weapon));    // weapons 0 and 1 belong to every player
}
void PlatformFB::PostMissionOnWall(int mission) { postStory("complete", "mission", "mission" + std::to_string(mission)); }
void PlatformFB::PostBonusOnWall() { postStory("complete", "quest", "quest"); }

List<SnMissionDesc> PlatformFB::getMissions() {
    List<SnMissionDesc> missions = PageNetwork::getMissions();
    // Only the text of the last row, the group mission, changes. Its id 4 and its place stay, so
    // its flag still fits.
    missions.back().name = Localize::T("social_folow_fanpage");
    return missions;
}

}
