/*
 * Connects the game to the My World network through the web page and the network's web service.
 * GetWebData has to run first, because it stores the keys that addressOf puts into each signed
 * address. Payments and profile visits go to the page, while friends and screenshots are requests
 * to the service that routines wait for.
 */
#include "game/platform/PlatformMM.h"

#include "engine/app/Page.h"
#include "engine/base/Log.h"
#include "engine/base/format.h"
#include "engine/graphics/Screen.h"
#include "game/core/Localize.h"
#include "game/platform/PlatformWeb.h"

namespace tess {

namespace {

constexpr const char* plainPicture = "img/50x50.jpg";

}

// The page passes the key that signs calls, since a key in the program could be read by every player.
void PlatformMM::GetWebData(const std::string& launch) {
    Parameters given = read(launch);
    // The address in the header stays in force when the page names no other one.
    if (given.contains("api_server")) api_server = given["api_server"];
    session_key = given["session_key"];
    private_key = given["private_key"];
    api_id = given["app_id"];
    playerUID = given["vid"];
    hasMoneyIcon = false;
    moneyName = "мэйликов";
    // Comes last, when the id and the keys are already in place for whatever the host does next.
    host_.InitDone();
}

void PlatformMM::ShowPayment(float price, float) {
    // The cast drops the fraction, so a price of 9.9 is sent as 9.
    page().call("showPaymentBox", Json::array(static_cast<int>(price)));
    logInfo("ShowPaymentBox");
}

void PlatformMM::gotoUserByUID(const std::string& uid) { page().call("GotoUserByUID", Json::array(uid)); }

// Takes the parameters by value because it adds the common ones before signing. The signature
// covers the player's id and the private key as well.
std::string PlatformMM::addressOf(const std::string& method, Parameters parameters) const {
    parameters.insert({{"app_id", api_id}, {"session_key", session_key}, {"format", "JSON"}, {"method", method}});
    return signedAddress(api_server, parameters, playerUID, private_key);
}

// Works in two requests: first the ids of friends who use the game, then their profiles. When a
// request fails, `found` stays as it was, so the caller never sees half a list.
Routine PlatformMM::findFriends(FoundFriends found) {
    Transfer answer = http().get(addressOf("friends.getAppUsers"));
    co_await answer;
    if (!answer.ok()) co_return;
    const Json ids = Json::parse(answer.text());
    // Without friends the list still holds the player himself, and the second request is spared.
    if (ids.size() == 0) {
        *found = Friends{recordOf(playerUID)};
        co_return;
    }
    noteFriends(ids.size());

    std::string uids;
    // Joins the ids with commas and puts none before the first: 5 and 8 become "5,8".
    for (const Json& id : ids) uids += (uids.empty() ? "" : ",") + id.text();
    Transfer profiles = http().get(addressOf("users.getInfo", {{"uids", uids}}));
    co_await profiles;
    if (!profiles.ok()) co_return;
    Friends friends;
    for (const Json& person : Json::parse(profiles.text()))
        friends.push_back(recordOf(person["uid"].text(), person["nick"].text(), person["pic_40"].text()));
    *found = friends;
}

Routine PlatformMM::TakeScreenshot() {
    // Waits for the end of the frame, so that the picture shows a finished one.
    co_await frameEnd();
    Transfer upload = http().post(addressOf("photos.upload", {{"aid", "1"}}), pictureOfScreen("img_file"));
    co_await upload;
    logInfo(upload.ok() ? "The picture is in the album." : "The picture wasn't taken.");
    // Runs after a failed upload too.
    screen().setFullScreen(false);
}

void PlatformMM::PostLevelUpOnWall(int level) { postOnWall(newRank(level), plainPicture); }
void PlatformMM::PostWeaponOnWall(int weapon) {
    // The number must be a valid index of weaponNames, since nothing checks it here.
    postOnWall(formatText("Я купил новое оружие - {0}!", Localize::weaponNames[static_cast<size_t>(weapon)]), plainPicture);
}
void PlatformMM::PostMissionOnWall(int) { postOnWall("Миссия пройдена!", plainPicture); }
void PlatformMM::PostBonusOnWall() { postOnWall("Я получил награду!", plainPicture); }

}
