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

// The rules that the game and its server share. Requests are forms and answers are texts. Both are signed with a phrase that
// the two sides know.
namespace tess::protocol {

inline constexpr std::string_view version = "0.99.4";
inline constexpr int build = 324;

inline constexpr int clanWarPlayers = 10;    // of both clans

inline constexpr uint16_t defaultPort = 4774;
inline constexpr std::string_view scriptPath = "/mainScript.php";
inline constexpr std::string_view assetsPath = "/assets/";
inline constexpr const char* catalogueFile = "server.json";      // prices and odds; lies beside the assets
inline constexpr std::string_view realtimePath = "/realtime";    // path of the WebSocket to the relay
// A GET request whose answer never ends. The server counts the games with such a connection as present.
inline constexpr std::string_view presencePath = "/presence";

// Every request has its own key. A repeated request has the same key and gets the first answer again.
inline constexpr std::string_view keyHeader = "Idempotency-Key";
// All requests except the login send "Bearer " and the token of the login reply in this header.
inline constexpr std::string_view tokenHeader = "Authorization", tokenPrefix = "Bearer ";

inline std::string newKey() { return toHex(randomBytes(16)); }

// Answers that end the run. An answer below 16 bytes counts as one of them if it begins with the word. `crowded` refuses a
// new player when too many accounts were created from one address.
inline constexpr std::string_view banned = "ban", refused = "error", outdated = "error:v", crowded = "error:n";

// The environment variable TESSORA_PHRASE replaces the phrase. The game and the server need the same one.
inline std::string signingKey() {
    const char* phrase = std::getenv("TESSORA_PHRASE");
    return md5(phrase ? phrase : "Worlds of cubes may fall apart; what their players earned stay");
}

using Fields = std::vector<std::pair<std::string, std::string>>;

// The signature of the given fields. It is sent as the last field, "sig".
inline std::string signature(const Fields& fields, std::string_view key) {
    std::string text;
    for (const auto& [name, value] : fields) text += name + "=" + value;
    return md5(text.append(key));
}

// The answer to a purchase. `fields` begins with the balance, and `time` is in Unix seconds.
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

// The digits of short codes, such as "0q3" for card 10 at level 3.
inline constexpr std::string_view codeDigits = "0123456789qwertyuiopasdfghjklzxcvbnmQWERTYUIOPASDFGHJKLZXCVBNM-_";

// Requests about cards are lists of such codes; null is no card. The answers are lists, too, unless the server refuses:
//
//     to wear one    [character, place, card, the card that goes]            → [character, place, card]
//     to merge       [[cards that go], new card, price, character, place]    → the same; −1, −1 for one of the collection
//     to sell        [card, count, price]                                    → the same
//     to craft       [odds, [three cards], drawn card's number]              → the same
inline constexpr int cardLevels = 5;

// Prices of VIP for a day, a week and a month, in real money.
inline constexpr int vipPrices[] = {19, 59, 149};

// The field "crc" of a round's report, computed from its kills. It reveals results that were changed by accident.
inline std::string roundCheck(int value) {
    const uint32_t mixed = (static_cast<uint32_t>(value) + 17) * 2654435761u;
    const uint8_t byte = static_cast<uint8_t>(mixed >> 24);
    std::string digits = toHex(ByteView(&byte, 1));
    for (char& digit : digits) digit = static_cast<char>(std::toupper(static_cast<unsigned char>(digit)));
    return digits;
}

// The login reply has a length, a JSON text and the text's digest.
inline std::string loginReply(std::string_view json, std::string_view key) {
    ByteWriter reply;
    reply.write(static_cast<int32_t>(json.size()));
    reply.write(json);
    reply.write(md5(std::string(json).append(key)));
    return std::string(ByteView(reply.data()).text());
}

// The most pieces of an item in one purchase.
inline constexpr int mostBoughtAtOnce = 1000;

// The price after an offer has multiplied it.
inline int reduced(int64_t price, float factor) {
    return price > 0 ? std::max(1, static_cast<int>(std::lround(static_cast<double>(price) * factor))) : 0;
}

// Indexes of values in "r" of the login reply, the player's record. The other ones are unused.
namespace record {
inline constexpr size_t name = 1, items = 4, money = 5, cards = 7, frags = 11, level = 12, appearances = 13, payments = 16,
                        vipEnd = 17, character = 18, moderator = 21, contest = 22, glory = 23, gloryOpened = 24,
                        registered = 25, variant = 27, deaths = 28, size = 29;
}

}
