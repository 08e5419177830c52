#include "game/people/clanAnswers.h"

#include "engine/base/Json.h"
#include "engine/base/format.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/server/GameParamsScript.h"
#include "game/server/login.h"

namespace tess {

namespace {

int asking = 0;
const LoginPart part("asking", [](const Json& count) { asking = count.as<int>(); });

}

int askingPlayers() { return asking; }
void setAskingPlayers(int count) { asking = count; }

void takeOwnClan(const Json& answer) {
    const Json* own = answer.find("info");
    Tess::GPS->clan = own ? std::optional(Clans::parseClan(*own)) : std::nullopt;
}

std::string refusalIn(const Json& answer) {
    if (answer["r"].text() != "0") return {};
    const Json* word = answer.find("why");
    const std::string why = word ? word->text() : "";
    const GameParamsScript& profile = *Tess::GPS;
    // The server counts levels from 0 and players from 1. A clan takes players above its least level.
    if (why == "levelToFound")
        return formatText(Localize::T("Clans can be founded from level {0} on"), profile.playerLevelToCreateClan + 1);
    if (why == "levelToJoin")
        return formatText(Localize::T("Clans take players from level {0} on"), profile.playerLevelToJoinClan + 2);
    if (why == "name")
        return Localize::T("A clan's name has 3 to 20 letters or digits. Between them may stand - _ . ! and single blanks.");
    if (why == "tag") return Localize::T("A tag has 3 to 6 letters or digits, without blanks");
    if (why == "link") return Localize::T("A clan's page needs a complete address, like https://example.org/wolves");
    if (why == "taken") return Localize::ui_tagbusy;
    if (why == "money") return Localize::T("You have too few coins for a clan");
    if (why == "member") return Localize::ui_ihaveclan;
    if (why == "orders") return Localize::ui_orderlimit;
    if (why == "owner") return Localize::T("Only the clan's owner can do that");
    if (why == "gone") return Localize::T("This clan is gone");
    if (why == "order") return Localize::T("This player no longer asks to join");
    if (why == "full") return Localize::T("Your clan is full");
    return Localize::T("The server refuses this");
}

}
