#include "engine/net/Realtime.h"
#include "game/battle/BattleControllerScript.h"
#include "game/core/GameUtils.h"
#include "game/core/Tess.h"
#include "game/hud/HUDChat.h"
#include "game/hud/UIHUD.h"
#include "game/player/PlayerScript.h"

// A player speaks through his own avatar; each client keeps out those who flood.
namespace tess {

namespace {

constexpr float pause = 2;    // seconds between lines that don't count as a flood
constexpr int linesAtOnce = 3;
constexpr size_t longestLine = 500;    // bytes

bool isEmpty(const std::string& line) { return line.empty(); }

void show(std::string line) {
    if (line.size() > longestLine) line.resize(longestLine);
    if (Tess::BCS) Tess::BCS->hud->chat->Add(line);
}

}

void PlayerScript::ChatPlayerMessage(const std::string& message, bool toTeam) {
    std::string line = playerName + (dead ? "(RIP)" : "") + ": " + message;
    if (toTeam)
        ChatTeamMessage(line, team);
    else
        ChatMessage(line);
}

void PlayerScript::ChatMessage(const std::string& message) {
    if (!isEmpty(message)) view()->call("_ChatMessage", To::all, message);
}

void PlayerScript::ChatTeamMessage(const std::string& message, int toTeam) {
    if (!isEmpty(message) && realtime().room()) view()->call("_ChatTeamMessage", To::all, message, toTeam);
}

void PlayerScript::_ChatMessage(const std::string& message, const CallInfo& info) {
    if (chatFilter(info)) show(message);
}

void PlayerScript::_ChatTeamMessage(const std::string& message, int toTeam, const CallInfo& info) {
    if (!chatFilter(info) || !Tess::BCS || !Tess::BCS->ps || Tess::BCS->ps->team != toTeam) return;
    const List<Color>& colors = Tess::BCS->teamColor;
    if (toTeam < 0 || static_cast<size_t>(toTeam) >= colors.size()) return;
    show('[' + GameUtils::HexColor(colors[toTeam]) + "] [Team]" + message + "[-]");
}

bool PlayerScript::chatFilter(const CallInfo& info) {
    if (!info.sender || info.sender->isLocal()) return true;
    if (info.sender != view()->player()) return false;
    _lastNNChatMsg = gameTime() < _lastChatMessage + pause ? _lastNNChatMsg + 1 : 0;
    _lastChatMessage = gameTime();
    return _lastNNChatMsg < linesAtOnce;
}

}
