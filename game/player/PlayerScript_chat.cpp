#include "engine/base/utf8.h"
#include "engine/net/Realtime.h"
#include "game/core/GameUtils.h"
#include "game/core/Tess.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"
#include "game/rules/BattleListener.h"

// Chat lines travel through the speaker's avatar. Each client drops the lines of members who flood the chat.
namespace tess {

namespace {

constexpr float pause = 2;    // seconds between two lines that are no flood
constexpr int linesAtOnce = 3;
constexpr size_t longestLine = 500;    // bytes

// A colour as "FF8000"; empty for players without a team.
std::string teamColorCode(int team) {
    if (!Tess::BCS || team < 0 || static_cast<size_t>(team) >= Tess::BCS->teamColor.size()) return "";
    return GameUtils::HexColor(Tess::BCS->teamColor[team]);
}

void show(const std::string& line) { tellBattle(&BattleListener::chatLine, shortened(line, longestLine)); }

}

void PlayerScript::ChatPlayerMessage(const std::string& message, bool toTeam) {
    std::string line = playerName + (dead ? "(RIP)" : "") + ": " + message;
    if (toTeam)
        ChatTeamMessage(line, team);
    else
        ChatMessage(line);
}

void PlayerScript::ChatMessage(const std::string& message) {
    if (!message.empty()) view()->call("_ChatMessage", To::all, message);
}

void PlayerScript::ChatTeamMessage(const std::string& message, int toTeam) {
    if (!message.empty() && realtime().room()) view()->call("_ChatTeamMessage", To::all, message, toTeam);
}

// Paints the speaker's name in the colour of his team.
void PlayerScript::_ChatMessage(const std::string& message, const CallInfo& info) {
    if (!chatFilter(message, info)) return;
    const std::string color = teamColorCode(team);
    const bool isNamed = !color.empty() && !playerName.empty() && message.starts_with(playerName);
    show(isNamed ? '[' + color + ']' + playerName + "[-]" + message.substr(playerName.size()) : message);
}

void PlayerScript::_ChatTeamMessage(const std::string& message, int toTeam, const CallInfo& info) {
    if (!chatFilter(message, info) || !Tess::BCS || !Tess::BCS->ps || Tess::BCS->ps->team != toTeam) return;
    const std::string color = teamColorCode(toTeam);
    if (!color.empty()) show('[' + color + "] [Team]" + message + "[-]");
}

// Each message is one line that begins with its speaker's whole name, so nobody can speak in another player's name.
bool PlayerScript::chatFilter(const std::string& message, const CallInfo& info) {
    if (!info.sender || info.sender->isLocal()) return true;
    const bool isNamed = message.starts_with(playerName + ": ") || message.starts_with(playerName + "(RIP): ");
    if (info.sender != view()->player() || !isNamed || message.find('\n') != message.npos) return false;
    _lastNNChatMsg = gameTime() < _lastChatMessage + pause ? _lastNNChatMsg + 1 : 0;
    _lastChatMessage = gameTime();
    return _lastNNChatMsg < linesAtOnce;
}

}
