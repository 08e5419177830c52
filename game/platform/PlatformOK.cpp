/*
 * Connects the game to Odnoklassniki through the web page and the network's web service.
 * GetWebData stores the keys of the session, and wwwreq signs each request with them, so it must
 * come before any request. Friends come from an XML list of ids and a JSON list of profiles. A
 * screenshot passes through upload and commit before the page is asked to post it.
 */
#include "game/platform/PlatformOK.h"

#include "engine/app/Page.h"
#include "engine/base/format.h"
#include "engine/base/xml.h"
#include "engine/graphics/Screen.h"
#include "game/core/Localize.h"
#include "game/platform/PlatformWeb.h"

namespace tess {

namespace {

constexpr const char* plainPicture = "img/50x50.jpg";

// The service's lists have elements with names such as "0", which XML doesn't allow. Renames them.
std::string readable(const std::string& answer) {
    std::string text;
    for (char letter : answer) {
        // Looks at the text written so far, so only the first character of a name is tested:
        // "<0>5</0>" becomes "<El0>5</El0>", and the 5 stays as it is.
        const bool beginsName = text.ends_with('<') || text.ends_with("</");
        if (beginsName && letter >= '0' && letter <= '9') text += "El";
        text += letter;
    }
    return text;
}

}

void PlatformOK::GetWebData(const std::string& launch) {
    Parameters given = read(launch);
    api_server = given["api_server"];
    application_key = given["application_key"];
    session_key = given["session_key"];
    session_secret_key = given["session_secret_key"];
    playerUID = given["logged_user_id"];
    host_.secret = given["auth_sig"];
    host_.sessionKey = session_key;
    // Must follow the lines above, which give the host its secret and session key.
    host_.InitDone();
}

// The cast drops the fraction: 9.9 is sent as 9.
void PlatformOK::ShowPayment(float price, float) { page().call("showPaymentBox", Json::array(static_cast<int>(price))); }

Transfer PlatformOK::wwwreq(const std::string& method, const std::string& format, Parameters parameters) const {
    parameters.insert(
        {{"application_key", application_key}, {"session_key", session_key}, {"format", format}, {"method", method}});
    // All methods share one address and differ in the "method" parameter. The signature uses the
    // session's secret key and no player id.
    return http().get(signedAddress(api_server + "fb.do", parameters, "", session_secret_key));
}

// When a request fails, `found` is left alone. With no friends it gets the player himself, and
// with friends it is filled after both answers have arrived.
Routine PlatformOK::findFriends(FoundFriends found) {
    Transfer answer = wwwreq("friends.getAppUsers", "XML");
    co_await answer;
    if (!answer.ok()) co_return;
    // The names have to be repaired before the XML is read.
    const std::vector<std::string> ids = xmlTexts(readable(answer.text()), "uid");
    if (ids.empty()) {
        *found = Friends{recordOf(playerUID)};
        co_return;
    }
    noteFriends(ids.size());

    std::string uids;
    for (const std::string& id : ids) uids += (uids.empty() ? "" : ",") + id;
    Transfer profiles = wwwreq("users.getInfo", "JSON", {{"uids", uids}, {"fields", "uid,name,pic_2"}});
    co_await profiles;
    if (!profiles.ok()) co_return;
    Friends friends;
    for (const Json& person : Json::parse(profiles.text()))
        friends.push_back(recordOf(person["uid"].text(), person["name"].text(), person["pic_2"].text()));
    *found = friends;
}

Routine PlatformOK::TakeScreenshot() {
    Transfer place = wwwreq("photosV2.getUploadUrl", "JSON");
    co_await place;
    const Json server = Json::parse(place.text());
    // The photo's id is needed again for the commit, after the upload has returned its token.
    const std::string address = server["upload_url"].text(), photo = server["photo_ids"][0].text();
    // The picture is taken at the end of a frame, when drawing is complete.
    co_await frameEnd();
    Transfer upload = http().post(address, pictureOfScreen("photo"));
    co_await upload;
    const Json uploaded = Json::parse(upload.text());
    // Without an uploaded photo there is no token, so the routine ends here, with no post and no
    // change of the screen mode.
    if (uploaded["photos"].size() == 0) co_return;
    // "photos" is an object whose keys aren't known beforehand, so the token is taken from its
    // last member.
    const std::string token = uploaded["photos"].members().back().second["token"].text();
    Transfer committed = wwwreq("photosV2.commit", "JSON", {{"photo_id", photo}, {"token", token}});
    co_await committed;
    const Json posted = Json::parse(committed.text());
    page().call("PostOnWallLevelUp", Json::array(playerUID, posted["photos"][0]["assigned_photo_id"].text()));
    screen().setFullScreen(false);
}

// Each rank has its own picture: level 12 uses "ok/l/12.png".
void PlatformOK::PostLevelUpOnWall(int level) { postOnWall(newRank(level), "ok/l/" + std::to_string(level) + ".png"); }
void PlatformOK::PostWeaponOnWall(int weapon) {
    // The number must be a valid index of weaponNames.
    const std::string& name = Localize::weaponNames[static_cast<size_t>(weapon)];
    postOnWall(formatText("Я купил новое оружие - {0}!", name), "ok/w/" + std::to_string(weapon) + ".png");
}
void PlatformOK::PostMissionOnWall(int) { postOnWall("Миссия пройдена!", plainPicture); }
void PlatformOK::PostBonusOnWall() { postOnWall("Я получил награду!", plainPicture); }

}
