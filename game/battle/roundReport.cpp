#include "game/battle/roundReport.h"

#include "engine/base/format.h"
#include "game/battle/roundResult.h"
#include "game/core/ClientRoot.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/core/TessApp.h"
#include "game/player/PlayerScript.h"
#include "game/progress/OfferBox.h"
#include "game/rules/Battle.h"
#include "game/rules/HideConfigObject.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/ResourceManager.h"

namespace tess::roundReport {

namespace {

bool isPrivate() { return Tess::OH && Tess::OH->tempMap && Tess::OH->tempMap->privateRoom; }

}

Asset<EndGameStats> earnings(const Battle& battle, EndGameType how, const List<float>& worth) {
    GameParamsScript& profile = *Tess::GPS;
    const PlayerScript& avatar = *battle.ps;
    const int players = static_cast<int>(battle.playersInfo.size());
    const bool won = how == EndGameType::win;
    const float points = roundResult::points(avatar, won, worth);
    auto stats = make<EndGameStats>();
    stats->endGameType = how;
    stats->inTutorial = bool(battle.tutorialGO);
    stats->NewDeltaPoints = points;
    stats->NewDeltaDollar = static_cast<int>(points * worth[roundResult::money]);
    if (won && (avatar.team == 0 || avatar.team == 1)) {
        const auto& characters = Tess::IS->characters;
        const auto character = static_cast<size_t>(profile.playerCharacter);
        TessAnalytics::SendStat("Win", {{avatar.team == 1 ? "people " : "zombie ",
                                         character < characters.size() ? characters[character]->name() : ""}});
    }

    if (how != EndGameType::exit)
        TessAnalytics::SendStat("Finished rounds",
                                {{"gameType", static_cast<int>(battle.gameType)}, {"won", static_cast<int>(won)}});

    if (!isPrivate()) {
        const int factor = OfferBox::special.contains("drop") ? 2 : 1;
        stats->deltaExp = static_cast<int>(points * worth[roundResult::experience]) * factor;
        stats->deltaInfection = avatar.infection;
        stats->deadTimes = avatar.deadTimes;
        if (won) stats->deltaGlory = roundResult::gloryOfWinner(avatar, avatar.team, players) * factor;
        if (how == EndGameType::lose)
            stats->deltaGlory = roundResult::gloryOfLoser(avatar, avatar.team, players, profile.glory) * factor;
    }
    stats->glory = roundResult::gloryTaken(profile.glory, stats->deltaGlory);
    if (battle.tutorialGO && profile.glory == 0) stats->glory = profile.glory = 10;

    stats->playerExp = profile.currentCharacterXp();
    stats->playerFrags = profile.playerFrags;
    stats->playerMoney1 = profile.playerMoney;
    stats->playerLevel = profile.playerLevel;
    stats->bonuses = battle.bonusCounters.earned;
    battle.ps->SynhronizePlayer();
    // Fills up the experience to the beginning of the character's present level.
    if (const int missing = -profile.GetCurentExp(profile.shownCharacter()); missing > 0) stats->deltaExp = missing;
    return stats;
}

List<BonusLine> bonusLines(const Battle& battle, EndGameType how) {
    List<BonusLine> lines;
    if (!battle.ps || isPrivate()) return lines;
    const PlayerScript& avatar = *battle.ps;
    const ResourceManager& pictures = Tess::RM();
    auto add = [&](const Asset<Texture>& picture, const std::string& text, int experience) {
        lines.push_back({picture, text + (experience < 0 ? "\n" : "\n+") + std::to_string(experience), experience});
    };

    if (battle.gameType == GameType::mission) {
        if (how == EndGameType::win && Tess::OH) add(pictures.mission, Localize::mission_done, Tess::OH->pointsFroMission);
        return lines;
    }
    static const HideConfigObject usual;
    const Asset<HideConfigObject> config = battle.getGameTypeConfig().as<HideConfigObject>();
    const HideConfigObject& worth = config ? *config : usual;
    if (avatar.frags > 0) {
        const int killed = avatar.frags - avatar.infection;
        add(pictures.frags, formatText("{0}: {1}", Localize::frags_killed, killed), killed * worth.moneyforkillzombie);
    }
    if (avatar.infection > 0)
        add(pictures.kills, formatText("{0}: {1}", Localize::zombies_killed, avatar.infection),
            avatar.infection * worth.moneyforkillplayer);

    const List<int>& earned = battle.bonusCounters.earned;
    for (size_t i = 0; i < earned.size(); ++i) {
        if (earned[i] == 0) continue;
        const InventoryScript::BonusParams& bonus = Tess::IS->bonusParams[i];
        std::string text = i < Localize::bonusName.size() ? Localize::bonusName[i] : bonus.name;
        if (earned[i] >= 2) text += " X" + std::to_string(earned[i]);
        add(i < pictures.bonusTex.size() ? pictures.bonusTex[i] : nullptr, text, earned[i] * bonus.experience);
    }
    return lines;
}

void send(GameType type, const EndGameStats& stats) {
    Tess::GPS->EndRound(static_cast<int>(type), stats, {*Tess::OH, [](const std::string& answer) {
                                                            Tess::OH->object().send("SendLevelDoneDone", answer);
                                                        }});
}

// A player who was caught has changed sides. If his first team wins, he wins only if he still belongs to it.
EndGameType resultOf(PlayerScript& avatar, int winner, bool isWaiting) {
    bool won = avatar.team == winner;
    if (winner == avatar.SourceTeam) {
        if (avatar.team == 1 && avatar.dead && !avatar.escaped)
            won = false;
        else
            avatar.TeamWinner = won;
    } else {
        won = won && !avatar.caught;
        if (!won) avatar.TeamWinner = winner == 0;
    }
    return won && !isWaiting ? EndGameType::win : EndGameType::lose;
}

}
