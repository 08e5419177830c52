/*
 * Writes the login request and turns the reply into the state of the game. The reply passes
 * through openEnvelope, which checks its digest, then the open parts are read, and only a genuine
 * reply goes on to takeProfile. Components register readers for single keys, and the two key
 * tables decide when each reader runs. A refresh of the profile takes the same path but leaves out
 * the open parts.
 */
#include "game/server/login.h"

#include "engine/app/device.h"
#include "engine/base/ByteReader.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/Settings.h"
#include "engine/net/Realtime.h"
#include "game/core/DataUtils.h"
#include "game/core/Tess.h"
#include "game/core/TessApp.h"
#include "game/core/TryConvert.h"
#include "game/platform/IPlatform.h"
#include "game/progress/ownedUpgrades.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/ServerScript.h"
#include "game/server/playerRecord.h"
#include "game/server/purchases.h"
#include "game/server/wardrobe.h"

#include <map>
#include <optional>

namespace tess {

namespace {

// The parts of the first row are public. They are read before the reply's signature is checked.
constexpr const char* openParts[] = {"offer", "sq", "mss", "phr", "cdn", "tss", "bp"};
// The readers run in this order, whatever the order in the reply. A reader whose key is in neither
// table is registered but isn't called.
constexpr const char* provenParts[] = {"exp", "owned", "fi", "wpu", "clan", "chars", "unlock", "pcs", "hideconf", "asking"};

// The table is created at its first use, because LoginPart objects in other source files may
// register before the statics of this file exist. Several readers may share a key, and they run in
// the order of their registration. The keys are views, so their text has to live as long as the
// table; string literals do.
std::multimap<std::string_view, LoginPart::Read>& readers() {
    static std::multimap<std::string_view, LoginPart::Read> readers;
    return readers;
}

template<size_t count>
void readParts(const Json& reply, const char* const (&keys)[count]) {
    // A missing key is skipped, but a null value reaches the reader. That is why some readers test
    // for null themselves.
    for (const char* key : keys) {
        const Json* value = reply.find(key);
        if (!value) continue;
        auto [from, to] = readers().equal_range(key);
        for (auto reader = from; reader != to; ++reader) reader->second(*value);
    }
}

// The text is a view into the reply's bytes, so the envelope mustn't outlive them.
struct Envelope {
    std::string_view json;
    bool isGenuine = false;
};

// An envelope has a length, a text of that many bytes, and the text's digest.
std::optional<Envelope> openEnvelope(ByteView reply, std::string_view key) {
    constexpr size_t digestSize = 32;
    // Ensures that the subtraction of the digest's size below can't fall under zero. Of a reply
    // with 100 bytes, 96 are left after the length, so the text may have 64 at most.
    if (reply.size() < sizeof(int32_t) + digestSize) return std::nullopt;
    ByteReader reader(reply);
    const auto size = reader.read<int32_t>();
    if (size < 0 || static_cast<size_t>(size) > reader.left() - digestSize) return std::nullopt;
    const std::string_view rest = reply.text().substr(sizeof size);
    const std::string_view json = rest.substr(0, size);
    // The digest covers the text followed by the key. A wrong digest isn't a failure here: the
    // caller still reads the open parts of such a reply.
    return Envelope{json, md5(std::string(json).append(key)) == rest.substr(size, digestSize)};
}

const LoginPart parts[] = {
    {"phr",
     [](const Json& mask) {
         Regions& regions = realtime().regions;
         // The mask has to be set first, because the test below asks whether the best region is
         // still enabled.
         regions.enable(static_cast<uint32_t>(DataUtils::ParseInt(mask.text())));
         const std::string version(protocol::version);
         if (!regions.isEnabled(regions.best()) || settings().getText("phrv", version) != version) regions.forgetBest();
     }},
    {"cdn",
     [](const Json& address) {
         List<std::string>& addresses = Tess::SS->bundles.assetPaths;
         if (addresses.empty()) addresses.emplace_back();
         // Only the first address comes from the server. Further ones in the list stay as they
         // are.
         addresses[0] = address.as<std::string>();
     }},
    {"bp",
     [](const Json& numbers) {
         // Null keeps the present parts, while an empty list clears them.
         if (numbers.isNull()) return;
         Tess::GPS->parts.clear();
         for (const Json& number : numbers) Tess::GPS->parts.push_back(TryConvert::ToInt(number.text()));
     }},
    {"exp", [](const Json& experience) { Tess::GPS->playerExp = experience.as<int>(); }},
    {"owned",
     [](const Json& owned) {
         // The server's time was set by takeTime from the same reply, before this reader runs.
         // Without it, the ends of rented things would be moved to the game's clock by an old
         // difference.
         bookOwned(*Tess::GPS, owned, {static_cast<int64_t>(Tess::SS->serverTime), gameTime()});
         WeaponUpgrade::applyAmmunition();
     }},
    {"fi", [](const Json& slots) { Tess::IS->takeQuickInventory(slots); }},
    {"chars",
     [](const Json& characters) {
         if (characters.isNull()) return;
         readCharacters(characters, *Tess::GPS);
         // takeProfile has dressed the characters already, but readCharacters may have changed who
         // is owned and what they wear.
         dressCharacters(*Tess::GPS, *Tess::IS);
         Tess::GPS->CalcNextGlory();    // the glory track skips characters that the player owns
     }},
    {"hideconf", [](const Json& settings) { Tess::GPS->readInfection(settings); }},
};

// Kept apart from the profile's name, which stays empty until the player's record has one. A reply
// without "nick" leaves the earlier name.
std::string givenName;

// The record has to be read before the proven parts: readPlayerRecord clears the special items,
// and the part "owned" fills them again.
void takeProfile(const Json& reply, const Json& record) {
    GameParamsScript& profile = *Tess::GPS;
    ServerScript& server = *Tess::SS;
    profile.playerId = TryConvert::ToInt(reply["id"].text());
    logInfo("id = " + std::to_string(profile.playerId));

    const double time = TryConvert::ToDouble(reply["t"].text());
    // Whole days: a time of 172900 seconds gives day 2.
    profile.dayNum = static_cast<int>(time / 86400);
    logInfo(std::to_string(static_cast<int64_t>(time)) + " " + std::to_string(profile.dayNum));
    profile.bonusDay = TryConvert::ToInt(reply["d"].text());
    if (const Json* given = reply.find("nick")) givenName = given->text();

    // The profile is passed twice, since it is both the account and the goods.
    readPlayerRecord(record, {static_cast<int64_t>(time), gameTime()}, profile, profile);
    // The lowest bit of the id splits the players into two halves: even ids report 0, odd ones 1.
    if (DataUtils::ParseInt(record[protocol::record::variant].text()) == 0)
        TessAnalytics::SendStat("ABplayer", profile.playerId & 1);
    // Once set, the flag isn't cleared by a later reply.
    server.payer |= profile.playerVoices > 0;
    profile.CalcNextGlory();
    dressCharacters(*Tess::GPS, *Tess::IS);

    profile.readPrices(reply["price"]);
    server.sendStat = profile.countsPurchases;
    readParts(reply, provenParts);
    profile.firstVisit = profile.needTraining = TryConvert::ToInt(reply["f"].text()) == 1;
}

}

namespace {

// Comes before the parts of the reply, since the task of the day goes by the server's clock.
void takeTime(const Json& reply) {
    const Json* time = reply.find("t");
    if (!time) return;
    Tess::SS->serverTime = TryConvert::ToDouble(time->text());
    // Both clocks are noted at the same moment, so that they form a pair.
    Tess::SS->serverLocalTime = realTime();
}

// Every standard exception from decoding or from a reader ends here as a log entry and false. What
// was written before the exception stays.
bool take(ByteView bytes, void (*readOpenParts)(const Json& reply)) {
    try {
        std::optional<Envelope> envelope = openEnvelope(bytes, Tess::SS->phpSecret);
        if (!envelope) throw std::invalid_argument("the length is wrong");
        const Json reply = Json::parse(envelope->json);
        if (const Json* token = reply.find("token"); token && !token->isNull()) Tess::SS->secret_token = token->text();
        if (envelope->isGenuine) takeTime(reply);
        readOpenParts(reply);
        const Json& record = reply["r"];
        // Tested only after the open parts, so a reply without a usable record still delivers
        // those.
        if (!envelope->isGenuine || record.size() < 2)
            throw std::invalid_argument("the signature is wrong, or there is no record");
        takeProfile(reply, record);
        return true;
    } catch (const std::exception& error) {
        logException("the login reply", error);
        return false;
    }
}

}

std::string ownName() { return Tess::GPS->playerName.empty() ? givenName : Tess::GPS->playerName; }

LoginPart::LoginPart(const char* key, Read read) { readers().emplace(key, read); }

bool applyLoginReply(ByteView bytes) {
    return take(bytes, [](const Json& reply) { readParts(reply, openParts); });
}

ServerRequest loginRequest() {
    const IPlatform& platform = *Tess::SN;
    protocol::Fields fields{{"v", std::string(protocol::version)},
                            {"b", std::to_string(protocol::build)},
                            {"uid", platform.playerUID},
                            {"pt", platformName()},
                            {"sn", platform.platformName()},
                            {"sex", std::to_string(platform.sex)},
                            {"age", std::to_string(platform.age)},
                            {"session_key", platform.sessionKey},
                            {"secret", platform.secret}};
    // The field is left out entirely when there is no referring site.
    if (!platform.refSite.empty()) fields.emplace_back("ref", platform.refSite);
    return requests::login.named(std::move(fields));
}

// Offers, missions and tasks aren't read again, because their users keep references to the records.
void refreshProfile() {
    // The request is built anew at each call, so it carries the platform's values of that moment.
    auto write = [] {
        ServerRequest request = loginRequest();
        request.manner |= unseen | mayFail;
        return request;
    };
    Tess::SS->ask({"profile", write},
                  {*Tess::GPS, [](const std::string& reply) {
                       // The menus are told only when the whole profile was taken. An empty reply
                       // is too short for an envelope, so it ends here too.
                       if (!take(Bytes(reply.begin(), reply.end()), [](const Json&) {})) return;
                       for (const char* news : {"ItemsCubesUpdate", "WeaponsUpdate", "UpdateChar", "WasBought",
                                                "NotifyUpdate", "EventUpdatePlayerMoney", "WeaponUpgradeEvent"})
                           Tess::SendSceneMessage(news);
                   }});
}

}
