#include "engine/base/Json.h"
#include "engine/base/WallClock.h"
#include "services/gameserver/GameServer.h"
#include "services/gameserver/cards.h"
#include "services/gameserver/chests.h"

namespace tess {

namespace {

bool isHex(std::string_view text, size_t digits) {
    return text.size() == digits && text.find_first_not_of("0123456789abcdef") == text.npos;
}

// Writes eleven slots, each with the kind and the number of its thing. The kind 255 means an empty slot.
Bytes quickSlots(const Json& codes) {
    constexpr uint8_t none = 255, items = 3, weapons = 4;
    Bytes bytes;
    for (size_t i = 0; i < 11; ++i) {
        const std::string code = i < codes.size() ? codes[i].text() : "";
        const auto number = code.empty() ? 0 : wholeNumber(std::string_view(code).substr(1)).value();
        bytes.push_back(code.empty() ? none : code[0] == 'w' ? weapons : items);
        bytes.push_back(static_cast<uint8_t>(number));
    }
    return bytes;
}

bool isGuest(std::string_view uid) { return uid.starts_with("mob@") && isHex(uid.substr(4), 32); }

Account create(Database& database, const Catalogue& catalogue, const std::string& uid, const std::string& secret,
               int64_t time) {
    database.run("INSERT INTO accounts (uid, secret, registered, seen) VALUES (?1, ?2, ?3, ?3)", uid, sha256(secret), time);
    Account account(database, database.lastId());
    std::string name = "Player " + std::to_string(account.id());
    while (!account.rename(name)) name = "Player " + std::to_string(account.id()) + "-" + toHex(randomBytes(2));
    database.run("UPDATE accounts SET named = 0 WHERE id = ?1", account.id());    // the player has yet to choose a name
    const Json& start = catalogue["newAccount"];
    account.set(Entry::money, start["money"].as<int64_t>());
    account.set(Entry::glory, start["glory"].as<int64_t>());
    account.set(Entry::experience, start["experience"].as<int64_t>());
    account.set(Entry::bonusDay, time / 86400);    // no login bonus on the day of registration
    for (const Json& thing : start["things"]) give(account, catalogue, thing.text());
    account.setQuickSlots(toBase64(quickSlots(start["slots"])));
    return account;
}

// Builds the login reply with everything that the account owns, in the same forms as in the answers to purchases.
class LoginReply {
public:
    LoginReply(Database& database, const Account& account, const Catalogue& catalogue, int64_t time)
        : database_(database), account_(account), catalogue_(catalogue), time_(time) {}

    Json write(const std::string& token, const std::string& firstVisit, int64_t bonus) const {
        Json reply = Json::object({{"token", token},
                                   {"offer", offers()},
                                   {"mss", missionsOf(account_, catalogue_)},
                                   {"sq", socialQuest()},
                                   {"phr", 1},
                                   {"tss", tasksOf(account_, catalogue_, time_)},
                                   {"r", record()},
                                   {"exp", account_.get(Entry::experience)},
                                   {"id", account_.id()},
                                   {"nick", name_},
                                   {"t", time_},
                                   {"d", bonus},
                                   {"price", prices()},
                                   {"owned", owned()},
                                   {"fi", Json::object({{"a", account_.quickSlots()}})},
                                   {"wpu", weapons()},
                                   {"chars", characters()},
                                   {"unlock", unlocked()},
                                   {"pcs", catalogue_["packs"]},
                                   {"hideconf", catalogue_["infection"]},
                                   {"f", firstVisit}});
        if (const std::optional<Json> clan = clanOf(account_)) reply.set("clan", *clan);
        reply.set("asking",
                  *database_.number("SELECT count(*) FROM clanOrders JOIN clans ON clans.id = clan WHERE owner = ?1",
                                    account_.id()));
        return reply;
    }

private:
    std::vector<int64_t> all(Goods kind) const { return account_.all(kind, catalogue_.count(kind)); }

    Json offers() const {
        std::vector<Json> running;
        for (const Json& offer : catalogue_["offers"]) {
            if (DateTime::parse(offer["expire"].text()) > DateTime::utc(static_cast<double>(time_)))
                running.push_back(offer);
        }
        return running;
    }

    // A running offer doubles the coins of some packages. Players of Facebook get the prices in dollars, which the game converts
    // to their own money.
    Json prices() const {
        constexpr size_t firstPackage = 6;
        std::vector<Json> list = catalogue_.priceList().items();
        const std::string uid = *database_.text("SELECT uid FROM accounts WHERE id = ?1", account_.id());
        for (const std::string& code : catalogue_.offered(Catalogue::Offer::bank, time_)) {
            const auto row = static_cast<size_t>(wholeNumber(std::string_view(code).substr(1)).value());
            list[firstPackage + row] = doubled(catalogue_["bank"][row].text());
        }
        for (size_t row = 0; uid.starts_with("fb@") && row < catalogue_["bank"].size(); ++row)
            list[firstPackage + row] = inDollars(list[firstPackage + row].text());
        return list;
    }

    Json socialQuest() const {
        const Json& quest = catalogue_["socialQuest"];
        std::string bonus;    // items and counts: "1;3;9;2"
        for (const Json& thing : quest["things"]) bonus += (bonus.empty() ? "" : ";") + thing.text().substr(1);
        return Json::object({{"m", account_.get(Entry::socialMissions)},
                             {"c", account_.get(Entry::socialReward)},
                             {"money", quest["money"].text()},
                             {"gold", "0"},
                             {"bonus", bonus}});
    }

    // The name is empty until the player has chosen one, so that the game asks for it. Others know him by the given name.
    Json record() const {
        using namespace protocol::record;
        std::vector<Json> record(size, "");
        const bool isNamed = *database_.number("SELECT named FROM accounts WHERE id = ?1", account_.id());
        if (isNamed) record[name] = name_;
        record[items] = joined(all(Goods::items));
        record[cards] = cardCodes();
        record[appearances] = joined(all(Goods::looks));
        const std::pair<size_t, Entry> entries[] = {{money, Entry::money},           {frags, Entry::frags},
                                                    {level, Entry::level},           {payments, Entry::payments},
                                                    {vipEnd, Entry::vipEnd},         {character, Entry::character},
                                                    {glory, Entry::glory},           {gloryOpened, Entry::gloryOpened},
                                                    {registered, Entry::registered}, {deaths, Entry::deaths}};
        for (auto [place, entry] : entries) record[place] = account_.get(entry);
        record[moderator] = account_.get(Entry::moderType);
        record[contest] = 0;
        record[variant] = 1;
        return record;
    }

    std::string cardCodes() const {
        std::string codes;
        const std::vector<int64_t> counts = all(Goods::cards);
        for (size_t key = 0; key < counts.size(); ++key) {
            for (int64_t copy = 0; copy < counts[key]; ++copy) codes += cardCode(static_cast<int64_t>(key));
        }
        return codes;
    }

    // Each key is the number of the request that buys such things.
    Json owned() const {
        auto list = [&](const auto& purchase, Goods kind) {
            return Json::Member(std::to_string(purchase.number), joined(all(kind)));
        };
        return Json::object({list(requests::buyWeapon, Goods::weapons), list(requests::rentSpecial, Goods::special),
                             list(requests::buySkin, Goods::skins), list(requests::buyClothes, Goods::clothes),
                             list(requests::raiseParameter, Goods::parameters),
                             list(requests::buyAmmunition, Goods::ammunition)});
    }

    Json weapons() const {
        std::vector<Json::Member> levels = upgradeLevels(account_, catalogue_);
        const std::vector<int64_t> paints = all(Goods::chosenPaints), skins = all(Goods::weaponSkins);
        for (size_t weapon = 0; weapon < paints.size(); ++weapon) {
            if (paints[weapon] > 0) levels.emplace_back("w" + std::to_string(weapon), std::to_string(paints[weapon] - 1));
        }
        for (size_t skin = 0; skin < skins.size(); ++skin) {
            if (skins[skin] > 0) levels.emplace_back("s" + std::to_string(skin), 1);
        }
        return Json::object(std::move(levels));
    }

    Json characters() const {
        std::vector<Json> list;
        const std::vector<int64_t> owned = all(Goods::characters), looks = all(Goods::chosenLooks),
                                   levels = all(Goods::levels), experience = all(Goods::experience),
                                   cards = all(Goods::wornCards), clothes = all(Goods::wornClothes);
        // Takes the values of one character from the list, and subtracts the 1 that is added in the database.
        auto worn = [](const std::vector<int64_t>& list, size_t character, size_t places) {
            std::vector<int64_t> part(list.begin() + character * places, list.begin() + (character + 1) * places);
            for (int64_t& one : part) --one;
            return part;
        };
        for (size_t i = 0; i < owned.size(); ++i) {
            if (owned[i] == 0) continue;
            std::string slots;
            for (int64_t card : worn(cards, i, cardPlaces)) slots += cardCode(card);
            list.push_back(Json::object({{"skin", i},
                                         {"curskin", looks[i]},
                                         {"exp", experience[i]},
                                         {"level", levels[i]},
                                         {"slots", slots},
                                         {"worn", joined(worn(clothes, i, clothesPlaces))}}));
        }
        return list;
    }

    Json unlocked() const {
        std::vector<Json> codes;
        for (auto [letter, kind] : {std::pair('w', Goods::openWeapons), std::pair('i', Goods::openItems),
                                    std::pair('s', Goods::openSpecial), std::pair('m', Goods::openMissions)}) {
            const std::vector<int64_t> open = all(kind);
            for (size_t i = 0; i < open.size(); ++i) {
                if (open[i] > 0) codes.emplace_back(letter + std::to_string(i));
            }
        }
        return codes;
    }

    Database& database_;
    const Account& account_;
    const Catalogue& catalogue_;
    const int64_t time_;
    const std::string name_ = *database_.text("SELECT name FROM accounts WHERE id = ?1", account_.id());
};

}

std::string GameServer::login(const Request& request, const Parameters& sent, int64_t time) {
    const std::string &uid = sent.text("uid"), &secret = sent.text("secret");
    if (sent.number("b") < leastBuild_) return std::string(protocol::outdated);
    const bool isOfNetwork = vouches && vouches(uid, secret);
    if (!isOfNetwork && (!isGuest(uid) || !isHex(secret, 32))) throw BadRequest("an identity that nobody can check");

    std::optional<Account> account;
    if (auto id = database_.number("SELECT id FROM accounts WHERE uid = ?1", uid)) {
        account.emplace(database_, *id);
        if (!isOfNetwork && !sameSecret(*database_.text("SELECT secret FROM accounts WHERE id = ?1", *id), sha256(secret)))
            throw BadRequest("a wrong secret");
        if (account->isBanned()) return std::string(protocol::banned);
    }
    const bool isNew = !account;
    const bool isCounted = isNew && !isOfNetwork && request.newcomers;
    if (isCounted && !request.newcomers->take(1, static_cast<double>(time))) return std::string(protocol::crowded);
    if (isNew) account.emplace(create(database_, catalogue_, uid, secret, time));

    if (trialPayments_) bookPayments(*account, catalogue_, *trialPayments_, time);

    // A game repeats its first login when the answer was lost. The repeated one still counts as the first visit.
    const std::string firstVisit = earlierAnswer(*account, request, sent).value_or(isNew ? "1" : "0").substr(0, 1);
    if (isNew) keepAnswer(*account, request, sent, firstVisit);
    passOwnCharacters(*account, catalogue_);
    const int64_t bonus = loginBonus(*account, catalogue_, time);
    // A game that only reads its profile again keeps its token, since its connection to the relay needs that for a rejoin.
    const std::optional<Account> session = Account::ofToken(database_, request.token);
    const std::string token = session && session->id() == account->id() ? request.token : account->newToken();
    const Json reply = LoginReply(database_, *account, catalogue_, time).write(token, firstVisit, bonus);
    return protocol::loginReply(reply.write(), signingKey_);
}

}
