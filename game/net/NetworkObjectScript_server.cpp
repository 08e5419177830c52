#include "engine/base/Clock.h"
#include "engine/net/Realtime.h"
#include "game/core/Tess.h"
#include "game/net/NetworkObjectScript.h"
#include "game/rules/Battle.h"
#include "game/rules/GameTypeControllerBase.h"
#include "game/server/ServerScript.h"

// The hub's operations that need the game server.
namespace tess {

namespace {

// Moderators name a member by his account number or by the id with which he signs in. That id can be a bare number, too, so
// account numbers count first. Returns a name that no member has as it is.
std::string accountOf(const std::string& user) {
    std::string account = user;
    for (const Ref<NetworkPlayer>& player : realtime().players()) {
        if (player->userId == user) return user;
        if (player->nickname == user) account = player->userId;
    }
    return account;
}

// The server answers a senseless request with an error, which ends the run. So a member can't make another client send one.
bool isWord(const std::string& text, size_t longest) {
    auto fits = [](char sign) { return sign > ' ' && sign < 127; };
    return !text.empty() && text.size() <= longest && std::ranges::all_of(text, fits);
}

// The ids of the two clans, then their scores.
std::array<int, 4> clanWarResult() {
    Value clans;
    Tess::BCS->gameTypeController->call("clanids", {}, &clans);
    List<int> ids = clans.as<List<int>>();
    const List<int>& score = Tess::BCS->teamScore;
    return {ids[0], ids[1], score[0], score[1]};
}

}

bool NetworkObjectScript::mayCauseRequest() { return requests_.take(1, realTime()); }

// The server closes the connection of the kicked player.
void NetworkObjectScript::KickPlayer(const std::string& user) {
    const std::string account = accountOf(user);
    for (const Ref<NetworkPlayer>& player : realtime().players()) {
        if (!account.empty() && player->userId == account) Tess::SS->Request(requests::kick(account));
    }
}

void NetworkObjectScript::BanPlayer(const std::string& user) {
    if (!inRoom()) return;
    const std::string account = accountOf(user);
    Tess::SS->Request(requests::ban(account),
                      {*Tess::SS, [self = Ref<NetworkObjectScript>(this), account](const std::string& answer) {
                           if (answer == "0") return;
                           Tess::BanOther(account);
                           if (self) self->tellRoom(To::others, "_BanPlayer", account);
                       }});
}

// Any member can send this call, so the client asks the server whether the user is banned.
void NetworkObjectScript::_BanPlayer(const std::string& user, const CallInfo&) {
    if (!isWord(user, 100) || !mayCauseRequest()) return;
    Tess::SS->Request(requests::tellBan(user, 1), {*Tess::SS, [user](const std::string& answer) {
                                                       if (answer != "0") Tess::BanOther(user);
                                                   }});
}

// All members report the end: the master might keep silent about a war that his clan has lost. The others are told before the
// server has answered, since a member may leave at any moment.
void NetworkObjectScript::SendClanWarEnd() {
    const auto [clan0, clan1, score0, score1] = clanWarResult();
    Tess::SS->Request(requests::endClanWar(clan0, clan1, score0, score1));
    if (isMaster()) tellRoom(To::others, "_SendClanWarEnd", score0 > score1 ? clan0 : score1 > score0 ? clan1 : 0);
}

namespace {

// Any member can report the end of the war. The report counts if this client sees the end, too, within some seconds.
Routine confirmClanWar(int clan) {
    constexpr float patience = 10;
    const float latest = realTime() + patience;
    auto isOver = [] { return Tess::BCS && Tess::BCS->gameProcess == Battle::GameProcess::end; };
    co_await until([=] { return isOver() || realTime() > latest; });
    if (!isOver()) co_return;
    const auto [clan0, clan1, score0, score1] = clanWarResult();
    Tess::SS->Request(requests::confirmClanWar(clan0, clan1, score0, score1, clan));
}

}

void NetworkObjectScript::_SendClanWarEnd(int clan, const CallInfo&) {
    if (Tess::BCS->gameType == GameType::clanwar && mayCauseRequest()) startRoutine(confirmClanWar(clan));
}

}
