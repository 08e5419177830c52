#include "engine/base/Settings.h"
#include "engine/base/format.h"
#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/battle/BattleControllerScript.h"
#include "game/battle/roundResult.h"
#include "game/core/ClientRoot.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/core/TessApp.h"
#include "game/net/NetworkObjectScript.h"
#include "game/net/tellWhy.h"
#include "game/player/PlayerScript.h"
#include "game/player/Spectator.h"
#include "game/progress/MissionBox.h"
#include "game/progress/OfferBox.h"
#include "game/rules/BattleListener.h"
#include "game/rules/HideConfigObject.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/ResourceManager.h"
#include "game/ui/SystemMessages.h"
#include "game/ui/Tes2UI.h"

// The end of a battle, and the player's earnings of a round.
namespace tess {

namespace {

constexpr float leastPlayed = 0.2f;    // seconds; a battle that ends sooner was already over when the player joined

}

void BattleControllerScript::EndGame(EndGameType how, bool) {
    if (gameProcess == GameProcess::exit || (gameProcess == GameProcess::end && how == _lastEndGameType)) return;
    _lastEndGameType = how;
    gameProcess = GameProcess::end;
    if (std::exchange(isReconnecting, false)) realtime().disconnect();    // it would rejoin this room from the menu
    if (battleCamera) battleCamera->setActive(true);
    tellBattle(&BattleListener::screenShown, false);
    if (how >= EndGameType::win && NO) NO->tellEnd();
    if (how >= EndGameType::win) closeRoom();
    const bool hasJustCome = realtime().player().number() > 1 && realTime() - beganAt_ < leastPlayed && !tutorialGO;
    if (how >= EndGameType::win && hasJustCome) return giveUp(Localize::T("This battle is over"));
    if (how >= EndGameType::win && showResults(how)) return;
    if (tutorialGO && ps) {
        settings().set("characterOffered", 1);    // the server offers it because of this report
        report(*CalcGameStats(EndGameType::exit, false, false));
    }
    if (how == EndGameType::netError)
        SystemMessages::tellInMenu(whyLost_ ? tellWhy(*whyLost_) : Localize::BCS_endGame_lostConnection);
    realtime().leaveRoom();
    ExitGame();
}

// Hides the room, so that nobody joins a battle that is over.
void BattleControllerScript::closeRoom() {
    const Ref<NetworkRoom> room = realtime().room();
    if (!room) return;
    room->setVisible(false);
    if (realtime().player().isMaster()) room->setOpen(false);
}

// Shows the results at the end of the battle. The player leaves the battle from there.
bool BattleControllerScript::showResults(EndGameType how) {
    const Ref<Object> dialog = Tes2UI::FindObject("dialog_results");
    if (!dialog || !(ps || _spectator) || tutorialGO) return false;
    RefreshPlayersTable();    // includes the last kill
    Asset<tess::EndGameStats> stats = make<tess::EndGameStats>();
    if (gameType == GameType::mission && how == EndGameType::win) {
        stats = CalcGameStats(how, false, true);
        // The server only pays for missions that are open to the player. He may have followed a friend into another one.
        MissionBox::updateMissions();
        const MissionDesc mission = MissionBox::FindMissionById(Tess::OH->tempMap->missionId);
        stats->deltaExp = mission.enabled ? Tess::OH->pointsFroMission : 0;
        stats->deltaMoney = mission.enabled ? mission.money : 0;
    }
    stats->endGameType = how;
    if (ps) ps->paused = true;
    if (ps && ps->CamerasOBJECT) ps->CamerasOBJECT->setActive(false);
    if (_spectator) _spectator->object().setActive(false);
    Tess::OH->setIsMenu(true);
    const int seconds = static_cast<int>(realTime() - gameStartTime);
    dialog->setActive(true);
    return dialog->sendTo("Open", std::vector<Value>{stats, seconds, endGameTitle});
}

void BattleControllerScript::ExitGame() {
    if (isReconnecting) return;
    gameProcess = GameProcess::end;
    if (ps && realtime().room()) realtime().destroy(ps->object());
    LoadMainMenu();
}

void BattleControllerScript::LoadMainMenu() {
    if (Tess::OH) Tess::OH->setIsMenu(false);
    realtime().leaveRoom();
    world().load("MainMenu");
}

void BattleControllerScript::Revive() {
    gameProcess = GameProcess::game;
    if (ps) ps->Respawn();
}

// Results

Asset<EndGameStats> BattleControllerScript::CalcGameStats(EndGameType how, bool, bool calcBonus) {
    if (calcBonus) sumRoundBonuses(how);
    GameParamsScript& profile = *Tess::GPS;
    const PlayerScript& avatar = *ps;
    const int players = static_cast<int>(playersInfo.size());
    const bool won = how == EndGameType::win;
    const List<float>& worth = KOOFICIENTBONUSESCALCULATE;
    const float points = roundResult::points(avatar, won, worth);
    auto stats = make<tess::EndGameStats>();
    stats->endGameType = how;
    stats->inTutorial = bool(tutorialGO);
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
                                {{"gameType", static_cast<int>(gameType)}, {"won", static_cast<int>(won)}});

    const bool isPrivate = Tess::OH && Tess::OH->tempMap && Tess::OH->tempMap->privateRoom;
    if (!isPrivate) {
        const int factor = OfferBox::special.contains("drop") ? 2 : 1;
        stats->deltaExp = static_cast<int>(points * worth[roundResult::experience]) * factor;
        stats->deltaInfection = avatar.infection;
        if (won) stats->deltaGlory = roundResult::gloryOfWinner(avatar, avatar.team, players) * factor;
        if (how == EndGameType::lose)
            stats->deltaGlory = roundResult::gloryOfLoser(avatar, avatar.team, players, profile.glory) * factor;
    }
    stats->glory = roundResult::gloryTaken(profile.glory, stats->deltaGlory);
    if (tutorialGO && profile.glory == 0) stats->glory = profile.glory = 10;

    stats->playerExp = profile.currentCharacterXp();
    stats->playerFrags = profile.playerFrags;
    stats->playerMoney1 = profile.playerMoney;
    stats->playerLevel = profile.playerLevel;
    stats->bonuses = bonusCounters.earned;
    ps->SynhronizePlayer();
    // Fills up the experience to the beginning of the character's present level.
    if (const int missing = -profile.GetCurentExp(profile.shownCharacter()); missing > 0) stats->deltaExp = missing;
    return stats;
}

// Makes the lines about bonuses that the player reads after the round.
void BattleControllerScript::sumRoundBonuses(EndGameType how) {
    sumBonusesTex.clear();
    sumBonusesStr.clear();
    sumBonusesExp.clear();
    if (!ps || (Tess::OH && Tess::OH->tempMap && Tess::OH->tempMap->privateRoom)) return;
    const ResourceManager& pictures = Tess::RM();
    auto add = [&](const Asset<Texture>& picture, const std::string& text, int experience) {
        sumBonusesTex.push_back(picture);
        sumBonusesStr.push_back(text + (experience < 0 ? "\n" : "\n+") + std::to_string(experience));
        sumBonusesExp.push_back(experience);
    };

    if (gameType == GameType::mission) {
        if (how == EndGameType::win && Tess::OH) add(pictures.mission, Localize::mission_done, Tess::OH->pointsFroMission);
        return;
    }
    static const HideConfigObject usual;
    const Asset<HideConfigObject> config = getGameTypeConfig().as<HideConfigObject>();
    const HideConfigObject& worth = config ? *config : usual;
    if (ps->frags > 0) {
        const int killed = ps->frags - ps->infection;
        add(pictures.frags, formatText("{0}: {1}", Localize::frags_killed, killed), killed * worth.moneyforkillzombie);
    }
    if (ps->infection > 0)
        add(pictures.kills, formatText("{0}: {1}", Localize::zombies_killed, ps->infection),
            ps->infection * worth.moneyforkillplayer);

    const List<int>& earned = bonusCounters.earned;
    for (size_t i = 0; i < earned.size(); ++i) {
        if (earned[i] == 0) continue;
        const InventoryScript::BonusParams& bonus = Tess::IS->bonusParams[i];
        std::string text = i < Localize::bonusName.size() ? Localize::bonusName[i] : bonus.name;
        if (earned[i] >= 2) text += " X" + std::to_string(earned[i]);
        add(i < pictures.bonusTex.size() ? pictures.bonusTex[i] : nullptr, text, earned[i] * bonus.experience);
    }
}

void BattleControllerScript::report(const tess::EndGameStats& stats) {
    Tess::GPS->EndRound(static_cast<int>(gameType), stats, {*Tess::OH, [](const std::string& answer) {
                                                                Tess::OH->object().send("SendLevelDoneDone", answer);
                                                            }});
}

void BattleControllerScript::CalculatePlayerStat(int winner) {
    for (const Ref<PlayerScript>& bot : ownBots()) bot->TeamWinner = bot->team == winner && !bot->caught;
    if (!ps) return;
    ps->Score = 0;
    EndGameStats = CalcGameStats(GetTheResult(winner), false, true);
    if (Tess::OH && Tess::OH->tempMap) Tess::OH->tempMap->endGameStats = EndGameStats;
    ps->Score = static_cast<int>(EndGameStats->NewDeltaPoints);
    report(*EndGameStats);
    RebuildPlayersTable(true);
    ps->SynhronizePlayer();
}

// A player who was caught has changed sides. If his first team wins, he wins only if he still belongs to it.
EndGameType BattleControllerScript::GetTheResult(int winner) {
    PlayerScript& avatar = *ps;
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
