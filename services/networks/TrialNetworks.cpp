#include "services/networks/TrialNetworks.h"

#include "engine/base/compress.h"

#include <zlib.h>

#include <algorithm>

namespace tess {

namespace {

constexpr size_t mostPosts = 100, mostPictures = 50;

// Draws a symmetric pattern that is different for each player.
std::string face(const std::string& uid) {
    constexpr int cells = 6, cell = 8, side = cells * cell;
    const std::string digits = md5(uid);
    Bytes rows;
    for (int y = 0; y < side; ++y) {
        rows.push_back(0);    // no filter
        for (int x = 0; x < side; ++x) {
            const int column = std::min(x / cell, cells - 1 - x / cell);
            const bool isLit = digits[static_cast<size_t>(y / cell * 3 + column)] >= '8';
            for (size_t channel = 0; channel < 3; ++channel)
                rows.push_back(isLit ? static_cast<uint8_t>(100 + 8 * (digits[24 + channel] % 16)) : 40);
        }
    }
    std::string png = "\x89PNG\r\n\x1a\n";
    auto number = [](uint32_t value) {
        return std::string{static_cast<char>(value >> 24), static_cast<char>(value >> 16), static_cast<char>(value >> 8),
                           static_cast<char>(value)};
    };
    auto add = [&](std::string part, size_t size) {
        const uLong check = crc32(0, reinterpret_cast<const Bytef*>(part.data()), static_cast<uInt>(part.size()));
        png += number(static_cast<uint32_t>(size)) + part + number(static_cast<uint32_t>(check));
    };
    const Bytes packed = deflate(rows);
    add("IHDR" + number(side) + number(side) + std::string("\x08\x02\0\0\0", 5), 13);
    add("IDAT" + std::string(packed.begin(), packed.end()), packed.size());
    add("IEND", 0);
    return png;
}

std::vector<std::string> listed(const std::string& numbers) {
    std::vector<std::string> list;
    for (size_t from = 0; from < numbers.size();) {
        const size_t end = std::min(numbers.find(',', from), numbers.size());
        list.push_back(numbers.substr(from, end - from));
        from = end + 1;
    }
    return list;
}

// The id with which the player of a network signs in. Players of VK have their bare number.
std::string uidOf(const std::string& network, const std::string& user) {
    return network == "vk" ? user : network + "@" + user;
}
std::string numberOf(const std::string& uid) { return uid.substr(uid.find('@') + 1); }

}

struct TrialNetworks::Visit {
    const Question& question;
    std::string network, page;    // for example "ok" and "fb.do"
    Parameters sent;              // the fields of the address, or of a form

    std::string here() const { return question.origin + "/networks/" + network + "/"; }
    std::string faceOf(const std::string& user) const {
        return question.origin + "/networks/" + network + "/face?user=" + user;
    }
};

TrialNetworks::TrialNetworks(GameServer& game) : game_(game), secret_(toHex(randomBytes(16))) {
    game.vouches = [this](const std::string& uid, const std::string& secret) {
        return !uid.starts_with("mob@") && sameSecret(secret, keyFor("sign-in", uid));
    };
}

std::string TrialNetworks::keyFor(const std::string& purpose, const std::string& uid) const {
    return md5(secret_ + " " + purpose + " " + uid);
}
std::string TrialNetworks::tokenOf(const std::string& network, const std::string& user) const {
    return user + "." + keyFor("token", network + "@" + user);
}
std::string TrialNetworks::userOf(const std::string& network, const std::string& token) const {
    const std::string user = token.substr(0, token.find('.'));
    if (!sameSecret(token, tokenOf(network, user))) throw BadRequest("a token that isn't valid");
    return user;
}

std::vector<std::pair<std::string, std::string>> TrialNetworks::friendsOf(const std::string& network,
                                                                          const std::string& user) const {
    auto players = game_.playersOf(network);
    std::erase_if(players, [&](const auto& one) { return one.first == uidOf(network, user); });
    return players;
}

// Stores the file of an uploaded form.
std::string TrialNetworks::keepPicture(const std::string& form) {
    const std::string line = form.substr(0, form.find("\r\n"));
    const size_t from = form.find("\r\n\r\n", form.find("filename=")) + 4, to = form.find("\r\n" + line, from);
    if (form.find("filename=") == form.npos || to == form.npos || form.compare(from, 4, "\x89PNG") != 0)
        throw BadRequest("a form without a picture");
    pictures_[++lastPicture_] = form.substr(from, to - from);
    if (pictures_.size() > mostPictures) pictures_.erase(pictures_.begin());
    return std::to_string(lastPicture_);
}

TrialNetworks::Answer TrialNetworks::answer(const Question& question) {
    const size_t slash = question.path.find('/');
    const std::string network = question.path.substr(0, slash),
                      page = slash == question.path.npos ? "" : question.path.substr(slash + 1);
    if (network != "vk" && network != "ok" && network != "mm" && network != "fb") throw BadRequest("no network " + network);
    const std::string& form = question.query.empty() ? question.body : question.query;
    const Visit visit{question, network, page, Parameters(form)};
    if (page == "picture") {
        const auto found = pictures_.find(visit.sent.number("id"));
        if (found == pictures_.end()) throw BadRequest("no such picture");
        return {found->second, "image/png"};
    }
    if (page == "face") return {face(visit.sent.text("user")), "image/png"};
    if (page == "start") return {start(visit).write()};
    if (page == "user") return {about(visit).write()};
    if (page == "order") return {order(visit).write()};
    if (page == "wall") return {wall(visit).write()};
    if (network == "vk") return {vk(visit).write()};
    if (network == "ok") return {ok(visit)};
    return {(network == "mm" ? mm(visit) : fb(visit)).write()};
}

// Requests of the network's page

Json TrialNetworks::start(const Visit& visit) const {
    const std::string& user = visit.sent.text("user");
    if (!wholeNumber(user)) throw BadRequest("a player who is no number");
    const std::string uid = uidOf(visit.network, user), token = tokenOf(visit.network, user), proof = keyFor("sign-in", uid),
                      signing = keyFor("signing", uid);
    std::vector<Json::Member> settings = {
        {"sn", visit.network}, {"server", visit.question.origin + "/"}, {"api_server", visit.here()}};
    auto add = [&](std::vector<Json::Member> more) { settings.insert(settings.end(), more.begin(), more.end()); };
    if (visit.network == "vk") add({{"viewer_id", user}, {"access_token", token}, {"auth_key", proof}});
    if (visit.network == "fb") add({{"uid", user}, {"access_token", token}, {"secret", proof}});
    if (visit.network == "mm")
        add({{"vid", user}, {"app_id", "1"}, {"session_key", token}, {"private_key", signing}, {"secret", proof}});
    if (visit.network == "ok")
        add({{"logged_user_id", user},
             {"application_key", "TESSORA"},
             {"session_key", token},
             {"session_secret_key", signing},
             {"auth_sig", proof}});
    return Json::object(settings);
}

Json TrialNetworks::about(const Visit& visit) const {
    if (visit.network == "vk") return Json::object({{"uid", visit.sent.text("user")}, {"sex", 2}, {"bdate", "17.5.1990"}});
    return Json::object({{"id", visit.sent.text("user")},
                         {"currency", Json::object({{"user_currency", "RUB"}, {"usd_exchange_inverse", 30.25}})},
                         {"locale", "ru_RU"},
                         {"gender", "female"},
                         {"birthday", "05/17/1990"}});
}

Json TrialNetworks::order(const Visit& visit) {
    const std::string uid = uidOf(visit.network, userOf(visit.network, visit.sent.text("token")));
    return game_.sell(uid, visit.network + " " + keyFor("order", std::to_string(++lastOrder_)), visit.sent.text("what"));
}

Json TrialNetworks::wall(const Visit& visit) {
    if (visit.sent.has("token")) {
        posts_.push_front({visit.network, userOf(visit.network, visit.sent.text("token")), visit.sent.text("text"),
                           visit.sent.text("picture")});
        if (posts_.size() > mostPosts) posts_.pop_back();
    }
    std::vector<Json> list;
    for (const Post& post : posts_) {
        if (post.network == visit.network && post.user == visit.sent.text("user"))
            list.push_back(Json::object({{"text", post.text}, {"picture", post.picture}}));
    }
    return list;
}

// Requests of the game

Json TrialNetworks::vk(const Visit& visit) {
    const Parameters& sent = visit.sent;
    auto response = [](Json what) { return Json::object({{"response", std::move(what)}}); };
    std::vector<Json> list;
    if (visit.page == "upload") {
        userOf("vk", sent.text("token"));
        const std::string picture = keepPicture(visit.question.body);
        return Json::object(
            {{"server", 1}, {"photo", "[{\"photo\":\"" + picture + "\"}]"}, {"hash", keyFor("picture", picture)}});
    }
    if (visit.page == "method/getProfiles") {
        for (const std::string& user : listed(sent.text("uids")))
            list.push_back(Json::object({{"uid", wholeNumber(user).value_or(0)},
                                         {"first_name", "Player"},
                                         {"last_name", user},
                                         {"photo", visit.faceOf(user)}}));
        return response(list);
    }
    const std::string token = sent.text("access_token"), user = userOf("vk", token);
    if (visit.page == "method/friends.getAppUsers") {
        for (const auto& [uid, name] : friendsOf("vk", user)) list.push_back(wholeNumber(numberOf(uid)).value_or(0));
        return response(list);
    }
    if (visit.page == "method/photos.getWallUploadServer")
        return response(Json::object({{"upload_url", visit.here() + "upload?token=" + token}}));
    if (visit.page != "method/photos.saveWallPhoto") throw BadRequest("no method " + visit.page);
    const std::string picture = Json::parse(sent.text("photo"))[0]["photo"].text();
    if (sent.text("hash") != keyFor("picture", picture)) throw BadRequest("a picture of somebody else");
    list.push_back(Json::object({{"id", picture}}));
    return response(list);
}

std::string TrialNetworks::ok(const Visit& visit) {
    const Parameters& sent = visit.sent;
    if (visit.page == "upload") {
        userOf("ok", sent.text("token"));
        const std::string picture = keepPicture(visit.question.body);
        return Json::object({{"photos", Json::object({{picture, Json::object({{"token", keyFor("picture", picture)}})}})}})
            .write();
    }
    if (visit.page != "fb.do") throw BadRequest("no page " + visit.page);
    const std::string token = sent.text("session_key"), user = userOf("ok", token), method = sent.text("method");
    sent.checkSignature(keyFor("signing", "ok@" + user));
    if (method == "friends.getAppUsers") {
        std::string list;
        int count = 0;
        for (const auto& [uid, name] : friendsOf("ok", user)) {
            const std::string place = std::to_string(count++);
            list += "<" + place + "><uid>" + numberOf(uid) + "</uid></" + place + ">";
        }
        return "<?xml version=\"1.0\" encoding=\"UTF-8\"?><friends_getAppUsers_response>" + list +
               "</friends_getAppUsers_response>";
    }
    if (method == "users.getInfo") {
        std::vector<Json> list;
        for (const std::string& other : listed(sent.text("uids")))
            list.push_back(Json::object({{"uid", other}, {"name", "Player " + other}, {"pic_2", visit.faceOf(other)}}));
        return Json(list).write();
    }
    if (method == "photosV2.getUploadUrl")
        return Json::object({{"photo_ids", Json::array("next")}, {"upload_url", visit.here() + "upload?token=" + token}})
            .write();
    if (method != "photosV2.commit") throw BadRequest("no method " + method);
    for (const auto& [id, picture] : pictures_) {
        if (keyFor("picture", std::to_string(id)) == sent.text("token"))
            return Json::object({{"photos", Json::array(Json::object({{"assigned_photo_id", std::to_string(id)}}))}})
                .write();
    }
    throw BadRequest("a picture of somebody else");
}

Json TrialNetworks::mm(const Visit& visit) {
    const Parameters& sent = visit.sent;
    const std::string user = userOf("mm", sent.text("session_key")), method = sent.text("method");
    const protocol::Fields fields(sent.fields().begin(), sent.fields().end() - 1);
    std::string text = user;
    for (const auto& [name, value] : fields) text += name + "=" + value;
    if (sent.text("sig") != md5(text + keyFor("signing", "mm@" + user))) throw BadRequest("a wrong signature");
    std::vector<Json> list;
    if (method == "friends.getAppUsers") {
        for (const auto& [uid, name] : friendsOf("mm", user)) list.push_back(numberOf(uid));
        return list;
    }
    if (method == "users.getInfo") {
        for (const std::string& other : listed(sent.text("uids")))
            list.push_back(Json::object({{"uid", other}, {"nick", "Player " + other}, {"pic_40", visit.faceOf(other)}}));
        return list;
    }
    if (method != "photos.upload") throw BadRequest("no method " + method);
    const std::string picture = keepPicture(visit.question.body);
    posts_.push_front({"mm", user, "", picture});
    return Json::object({{"aid", sent.text("aid")}, {"pid", picture}});
}

Json TrialNetworks::fb(const Visit& visit) {
    const std::string user = userOf("fb", visit.sent.text("access_token"));
    if (visit.page == "me/friends/") {
        std::vector<Json> list;
        for (const auto& [uid, name] : friendsOf("fb", user))
            list.push_back(Json::object({{"id", numberOf(uid)}, {"name", "Player " + numberOf(uid)}, {"installed", true}}));
        return Json::object({{"data", list}});
    }
    if (visit.page != "me/photos") throw BadRequest("no page " + visit.page);
    const std::string picture = keepPicture(visit.question.body);
    posts_.push_front({"fb", user, "", picture});
    return Json::object({{"id", picture}});
}

}
