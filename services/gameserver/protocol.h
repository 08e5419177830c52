#pragma once

#include "engine/base/ByteWriter.h"
#include "engine/base/digest.h"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <cstdlib>
#include <string>
#include <utility>
#include <vector>

// What the game and its server must agree on. Bodies are forms, answers are texts, and both are signed with a phrase that
// the two sides share.
namespace tess::protocol {

inline constexpr std::string_view version = "0.99.4";
inline constexpr int build = 324;

inline constexpr uint16_t defaultPort = 4774;
inline constexpr std::string_view scriptPath = "/mainScript.php";
inline constexpr std::string_view assetsPath = "/assets/";
inline constexpr const char* catalogueFile = "server.json";      // prices and odds, beside the assets
inline constexpr std::string_view realtimePath = "/realtime";    // a WebSocket to the relay
// A GET whose answer never ends: the server counts the games that hold one.
inline constexpr std::string_view presencePath = "/presence";

// Every request carries a key of its own. Only its resends have the same, and they get the first answer again.
inline constexpr std::string_view keyHeader = "Idempotency-Key";
// All requests but the login: "Bearer " and the token of the login reply.
inline constexpr std::string_view tokenHeader = "Authorization", tokenPrefix = "Bearer ";

inline std::string newKey() { return toHex(randomBytes(16)); }

// Short answers that end the game: those below 16 bytes that are or begin with these. The last one is for newcomers, when
// too many have come from one address.
inline constexpr std::string_view banned = "ban", refused = "error", outdated = "error:v", crowded = "error:n";

// TESSORA_PHRASE in the environment replaces the phrase; game and server need the same.
inline std::string signingKey() {
    const char* phrase = std::getenv("TESSORA_PHRASE");
    return md5(phrase ? phrase : "Worlds of cubes may fall apart; what their players earned stay");
}

using Fields = std::vector<std::pair<std::string, std::string>>;

// The last field of a request, "sig", over those before it.
inline std::string signature(const Fields& fields, std::string_view key) {
    std::string text;
    for (const auto& [name, value] : fields) text += name + "=" + value;
    return md5(text.append(key));
}

// The answer to a purchase. The fields begin with the balance; `time` is in Unix seconds.
inline std::string signedAnswer(std::string_view status, int64_t account, const std::vector<std::string>& fields,
                                int64_t time, std::string_view key) {
    std::string answer = std::string(status) + "^0", text = std::to_string(account);
    for (const std::string& field : fields) {
        answer += "^" + field;
        text += field;
    }
    std::string at = std::to_string(time);
    return answer + "^" + md5(text + at + std::string(key)) + "^" + at;
}

// The digits of short codes, such as "0q3" for level 3 of card 10.
inline constexpr std::string_view codeDigits = "0123456789qwertyuiopasdfghjklzxcvbnmQWERTYUIOPASDFGHJKLZXCVBNM-_";

// Cards travel as such codes; null is none. Their requests are lists, and so are the answers, unless they are refused:
//
//     to wear one    [character, place, card, the card that goes]            → [character, place, card]
//     to merge       [[cards that go], new card, price, character, place]    → the same; −1, −1 for one of the collection
//     to sell        [card, count, price]                                    → the same
//     to craft       [odds, [three cards], drawn card's number]              → the same
inline constexpr int cardLevels = 5;

// For a day, a week, a month, in real money like the bank's packages and the packs.
inline constexpr int vipPrices[] = {19, 59, 149};

// "crc" of a round's report, over its frags and kills: tells slips of memory from results.
inline std::string roundCheck(int value) {
    const uint32_t mixed = (static_cast<uint32_t>(value) + 17) * 2654435761u;
    const uint8_t byte = static_cast<uint8_t>(mixed >> 24);
    std::string digits = toHex(ByteView(&byte, 1));
    for (char& digit : digits) digit = static_cast<char>(std::toupper(static_cast<unsigned char>(digit)));
    return digits;
}

// The login reply: a length, a JSON text, its digest.
inline std::string loginReply(std::string_view json, std::string_view key) {
    ByteWriter reply;
    reply.write(static_cast<int32_t>(json.size()));
    reply.write(json);
    reply.write(md5(std::string(json).append(key)));
    return std::string(ByteView(reply.data()).text());
}

// Of one item, in one purchase.
inline constexpr int mostBoughtAtOnce = 1000;

// What something costs while an offer multiplies its price.
inline int reduced(int64_t price, float factor) {
    return price > 0 ? std::max(1, static_cast<int>(std::lround(static_cast<double>(price) * factor))) : 0;
}

// Places in "r" of the login reply, the player's record. The others are free.
namespace record {
inline constexpr size_t name = 1, items = 4, money = 5, cards = 7, frags = 11, level = 12, appearances = 13, payments = 16,
                        vipEnd = 17, character = 18, moderator = 21, contest = 22, glory = 23, gloryOpened = 24,
                        registered = 25, variant = 27, deaths = 28, size = 29;
}

}
