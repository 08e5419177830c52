/*
 * Decodes the compact forms in which the server sends the player's data: a list with fixed places,
 * texts of numbers and card codes, and byte pairs in Base64. readPlayerRecord fills account and
 * goods, and readCharacters then adds the details of each character. Times are moved from the
 * server's clock to the game's on the way. The quick inventory can also be written back in the
 * same form.
 */
#include "game/server/playerRecord.h"

#include "engine/base/digest.h"
#include "game/catalogue/FastInventar.h"
#include "game/core/AuxFunc.h"
#include "game/core/DataUtils.h"
#include "game/core/TryConvert.h"
#include "services/gameserver/protocol.h"

#include <algorithm>

namespace tess {

namespace {

constexpr int64_t forEver = 1;    // as the end of VIP

// Reads "2;0;1" into the table. Numbers beyond its end are ignored.
void readList(const std::string& text, List<int>& into) {
    List<std::string_view> pieces = StringExtensions::Pieces(text, ';');
    // When the text is shorter than the table, the remaining entries keep their values.
    for (size_t i = 0; i < std::min(pieces.size(), into.size()); ++i) into[i] = TryConvert::ToInt(pieces[i]);
}

List<CardProgress> readCards(const std::string& codes) {
    List<CardProgress> cards;
    // The codes stand side by side without separators, each of the same length.
    for (const std::string& code : StringExtensions::Split(codes, CardProgress::codeLength)) {
        CardProgress card = CardProgress::ofCode(code);
        if (!card) throw std::invalid_argument("\"" + code + "\" is no card");
        // A level above the top is lowered rather than refused, while an unknown card ends the
        // reading.
        card.levelCard = std::min(card.levelCard, CardProgress::topLevel);
        cards.push_back(card);
    }
    return cards;
}

}

void readPlayerRecord(const Json& record, const ServerTime& now, PlayerAccount& account, PlayerGoods& goods) {
    using namespace protocol::record;
    // A longer record is accepted, so the server may append values. Nothing has been changed yet
    // when this throws, but a malformed value further down leaves the earlier fields already
    // written.
    if (record.size() < protocol::record::size) throw std::invalid_argument("the player's record is too short");
    auto number = [&](size_t place) { return TryConvert::ToInt(record[place].text()); };

    // Null means that the record has no name, and the present one stays.
    if (!record[name].isNull()) account.playerName = record[name].text();
    account.registerTime = DataUtils::UnixTimeStampToDateTime(DataUtils::ParseInt(record[registered].text()));
    readList(record[items].text(), goods.inventarItems);
    account.playerMoney = number(money);
    goods.cards = readCards(record[cards].text());
    account.playerFrags = number(frags);
    account.playerLevel = number(level);
    readList(record[appearances].text(), goods.hasAppearance);
    account.playerVoices = number(payments);
    const int64_t vip = number(vipEnd);
    // With a server time of 1000 and a game time of 50, an end at 1600 becomes 650. For ever
    // becomes a moment too distant to be reached.
    account.vipEnd = vip == forEver ? 1e12f : static_cast<float>(now.game + static_cast<double>(vip - now.unix));
    goods.playerCharacter = number(character);
    // The record doesn't contain these ends. They come later in the login reply, through
    // bookOwned.
    std::fill(goods.inventarSpecItems.begin(), goods.inventarSpecItems.end(), 0);
    account.moderType = number(moderator);
    account.moderLastContest = static_cast<int>(now.onGameClock(number(contest)));
    account.glory = number(glory);
    account.lastGloryOpen = number(gloryOpened);
    account.playerDead = number(deaths);
}

void readCharacters(const Json& characters, PlayerGoods& goods) {
    std::fill(goods.playerCharacters.begin(), goods.playerCharacters.end(), 0);
    // Character 0 is owned even when the list doesn't mention him.
    goods.playerCharacters[0] = 1;
    for (const Json& one : characters) {
        auto number = [&](const char* member) { return TryConvert::ToInt(one[member].text()); };
        const auto character = static_cast<size_t>(number("skin"));
        goods.playerCharacters[character] = 1;
        goods.appearance[character] = number("curskin");
        goods.characterXp[character] = number("exp");
        goods.characterLvl[character] = std::clamp(number("level"), 0, PlayerGoods::characterTopLevel);
        List<std::string> slots = StringExtensions::Split(one["slots"].text(), CardProgress::codeLength);
        // slot 0 holds the character's own card, which never changes
        for (size_t slot = 1; slot < slots.size(); ++slot)
            goods.usedCard[character][slot] = CardProgress::ofCode(slots[slot]);
        if (const Json* worn = one.find("worn")) {
            // Places that the text doesn't name get -1. The first piece is the skin, and the
            // others are clothes whose places count from 1: "7;3" means skin 7, and 3 in place 1.
            List<int> pieces(PlayerGoods::clothesPlaces, -1);
            readList(worn->text(), pieces);
            goods.boughtSkins[character] = pieces[0];
            std::copy(pieces.begin() + 1, pieces.end(), goods.numClothesCharacters[character].begin() + 1);
        }
    }
}

List<FastInventar> readQuickInventory(std::string_view base64) {
    const Bytes bytes = fromBase64(base64);
    List<FastInventar> slots;
    // Two bytes make a slot: kind, then number. The kind 255 stands for -1. A single byte at the
    // end is ignored, and an empty text gives no slots.
    for (size_t i = 0; i + 1 < bytes.size(); i += 2) slots.emplace_back(bytes[i] == 255 ? -1 : bytes[i], bytes[i + 1]);
    return slots;
}

std::string writeQuickInventory(const List<FastInventar>& slots) {
    Bytes bytes;
    for (const FastInventar& slot : slots) {
        // A number of 300 would be cut to 44 in a byte and come back as another thing. The kind
        // needs no such test for -1, which becomes 255 and is turned back by the reader.
        if (slot.Num < 0 || slot.Num > 255) throw std::invalid_argument(slot.ToString() + " doesn't fit into a quick slot");
        bytes.push_back(static_cast<uint8_t>(slot.Type));
        bytes.push_back(static_cast<uint8_t>(slot.Num));
    }
    return toBase64(bytes);
}

}
