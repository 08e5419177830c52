#include "engine/base/Log.h"
#include "engine/graphics/Renderer.h"
#include "engine/graphics/TextMesh.h"
#include "engine/net/Realtime.h"
#include "engine/scene/Object.h"
#include "game/catalogue/WeaponParamsObj.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/core/packs.h"
#include "game/core/shownName.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"
#include "game/rules/BattleListener.h"
#include "game/rules/GameTypeControllerBase.h"
#include "game/server/GameParamsScript.h"
#include "game/server/ResourceManager.h"
#include "game/weapons/WeaponWorld.h"

// What others know of an avatar for longer than a moment: properties of its player, and its team.
namespace tess {

// Properties

Table PlayerScript::ownProperties() const {
    return {{"@name", playerName},
            {"@id", onlineId},
            {"@select_char", selectCharacter},
            {"@skin", playerSkin},
            {"@clothes", playerClothes},
            {"@person", person},
            {"@frags", frags},
            {"@d_time", deadTimes},
            {"@lvl", level},
            {"@clvl", characterLevel},
            {"@team", team},
            {"@w_team", TeamWinner},
            {"@infected", Infected},
            {"@z_kill", KillZombi},
            {"@score", Score},
            {"@hp", health},
            {"@Mhp", maxHealth},
            {"@sp", super},
            {"@Inv", invulnerable}};
}

// A bot has no client that would tell them: they stand in the room, under its name.
void PlayerScript::tellProperties(const Table& news) {
    Ref<NetworkPlayer> who = player();
    if (!who || who->isLocal()) return realtime().player().set(news);
    who->properties.merge(news);
    if (Ref<NetworkRoom> room = realtime().room()) room->set({{who->nickname, who->properties}});
}

void PlayerScript::SynhronizePlayer() {
    if (!isPlayedHere() || !realtime().room()) return;
    if (isOwn() && Tess::BCS && Tess::BCS->isReconnecting) {
        restoreProperties(Table(player()->properties));
        return;
    }
    if (isOwn() && Tess::GPS && selectCharacter >= 0 && selectCharacter < PlayerGoods::characterLimit) {
        int worn = Tess::GPS->numSkinsCharacters[selectCharacter];
        std::string clothes = Tess::GPS->GetClothCharacter(selectCharacter);
        if (playerSkin != worn || playerClothes != clothes) PlayerDressSkin(worn, clothes, false);
    }
    Table news;
    for (const auto& [key, value] : ownProperties()) {
        if (player()->properties[key] != value) news.set(key, value);
    }
    if (!news.empty()) tellProperties(news);
}

// The room has kept what the lost connection left behind.
void PlayerScript::restoreProperties(const Table& stored) {
    notSetMaxHealth = true;
    auto restore = [&](std::string_view key, auto& field) { field = stored[key].as(field); };
    restore("@score", Score);
    restore("@team", team);
    restore("@frags", frags);
    restore("@w_team", TeamWinner);
    restore("@infected", Infected);
    restore("@z_kill", KillZombi);
    restore("@select_char", selectCharacter);
    restore("@skin", playerSkin);
    restore("@clothes", playerClothes);
    restore("@hp", health);
    restore("@Mhp", maxHealth);
    restore("@sp", super);
    restore("@Inv", invulnerable);
    ConvertCardsToValue();
    if (Tess::BCS->battleCamera) Tess::BCS->battleCamera->setActive(false);
    const std::optional<Battle::Life>& last = Tess::BCS->lastLife;
    const Comeback comeback = rules().comebackOf(health <= 0 || (last && last->isOver));
    if (comeback == Comeback::begins) {
        health = maxHealth;
        const SpawnPlace place = rules().placeFor(team);
        transform().setPose(place.position, place.rotation);
        rotationX = transform().angles().y;
    } else if (last) {
        transform().setPosition(last->place);
    }
    dead = comeback == Comeback::staysDead;
    if (!dead) view()->call("_Respawn", To::others, transform().position());
    PlayerDressSkin(playerSkin, playerClothes, true);
    if (Tess::BCS->gameType == GameType::hide && !super) ImRiconnectingSayMyTeam();
    ChangeBossFlags(invulnerable, super);
}

// A wrong kind of value leaves its field as it is: others may send anything.
void PlayerScript::ReadSynhronizePlayer(const Table& changes) {
    Ref<NetworkPlayer> who = player();
    if (!who || who->isLocal()) return;
    const Table all = who->properties;
    const Table& news = changes.empty() ? all : changes;
    auto read = [&](std::string_view key, auto& field) {
        if (news.contains(key)) field = news[key].as(field);
    };
    if (news.contains("@name")) playerName = shownName(news, playerName);
    if (textGO) {
        if (Ref<TextMesh> plate = textGO->getBelow<TextMesh>(true)) plate->text = playerName;
    }
    int oldTeam = team;
    read("@team", team);
    read("@select_char", selectCharacter);
    read("@person", person);
    if (isDressed_ || (news.contains("@skin") && news.contains("@clothes")))
        PlayerDressSkin(news["@skin"].as(playerSkin), news["@clothes"].as(playerClothes), team != oldTeam);
    read("@frags", frags);
    read("@d_time", deadTimes);
    read("@lvl", level);
    showRank();
    read("@clvl", characterLevel);
    read("@w_team", TeamWinner);
    read("@infected", Infected);
    read("@z_kill", KillZombi);
    read("@score", Score);
    read("@hp", health);
    read("@Mhp", maxHealth);
    ChangeBossFlags(all["@Inv"].as(invulnerable), all["@sp"].as(super));
    ConvertCardsToValue();
}

// The badges come with the menus' pictures, which may arrive after the avatar.
void PlayerScript::onAssetsLoaded(int) { showRank(); }

void PlayerScript::showRank() {
    const int ranks = static_cast<int>(Tess::RM().RankTex.size());
    if (!rankPlane || ranks == 0) return;
    rankPlane->setMaterial(Tess::RM().ligaMatForRating(std::clamp(level, 0, ranks - 1)));
}

// Teams

void PlayerScript::SetTeam(int newTeam, bool resp) {
    super = false;
    team = newTeam;
    if (isDressed_) PlayerDressSkin(playerSkin, playerClothes, true);
    if (team < -1 || team > 1) return;
    invulnerabilityTime = 0;
    damageTaken = 0;
    ShowName(Tess::BCS && Tess::BCS->ps && Tess::BCS->ps->team == team);
    if (!isPlayedHere()) {
        Ref<NetworkPlayer> who = player();
        if (!who) return;
        maxHealth = who->properties["@Mhp"].as<int>(0);
        health = who->properties["@hp"].as(health);
        _playerConfig = isZombie() && zombieConfig ? zombieConfig : playerConfig;
        ChangeWeapon(currentWeapon, currentWeaponSkin);    // it may have become a claw
        return;
    }
    if (isOwn()) {
        if (Tess::BCS) Tess::BCS->RefreshPlayersTable();
        tellBattle(&BattleListener::teamChanged, team);
        WeaponWorld::_ChangeMaterial(isZombie());
        if (CamerasOBJECT) CamerasOBJECT->setActive(team != -1);
    }
    SetConfig(team, resp);
    showPanic = false;
    tellProperties({{"@team", team}});
}

void PlayerScript::SendSetTeam(int newTeam, bool respawn, bool alpha, bool sourceTeamToo, bool isSuper) {
    Ref<NetworkView> network = view();
    network->call("_SendSetTeam", To::all, newTeam, respawn, alpha, isSuper);
    if (sourceTeamToo) network->call("_SetMySourceTeam", network->player(), newTeam);
}

void PlayerScript::_SendSetTeam(int newTeam, bool respawn, bool alpha, bool isSuper, const CallInfo&) {
    if (newTeam < -1 || newTeam > 3) return;
    if (newTeam == 0 && team != 0 && isOwn() && Tess::BCS && Tess::BCS->gameType == GameType::hide)
        tellBattle(&BattleListener::message, Localize::ieatyou, 5.f);
    const bool turns = newTeam == 0 && team != 0 && rules().traits().hasZombies;
    if (turns && Tess::ASS4 && Tess::ASS4->zombieSounds.size() > 1)
        Tess::PlayClipAtPoint(Tess::ASS4->zombieSounds[alpha ? 0 : 1], transform().position(), 1, 1);
    alphaZombie = alpha;
    SetTeam(newTeam, respawn);
    if (respawn && runsHere()) Respawn();
    ChangeBossFlags(false, isSuper);
    const WeaponParamsObj* weapon = isSuper && !isZombie() && isPlayedHere() ? rules().bossWeapon() : nullptr;
    if (weapon) GetNewWeapon(weapon->id, weapon->maxAmount, -1);
    SynhronizePlayer();
}

void PlayerScript::ImRiconnectingSayMyTeam() {
    logInfo("_ImRiconnectingSayMyTeam");
    view()->call("_ImRiconnectingSayMyTeam", To::master, static_cast<int16_t>(team));
}

void PlayerScript::_ImRiconnectingSayMyTeam(int16_t, const CallInfo&) {
    if (!isOwn() && realtime().player().isMaster()) rules().cameBack(*this);
}

// Bosses

void PlayerScript::ChangeBossFlags(bool isInvulnerable, bool isSuper) {
    invulnerable = isInvulnerable;
    super = isSuper;
    if (!skin) return;
    auto outlineOf = [](const Asset<Material>& material, Color otherwise) {
        return material ? material->outline : otherwise;
    };
    Color outline{0, 0, 0, 0};
    if (invulnerable)
        outline = outlineOf(Tess::GPS ? Tess::GPS->waponRimOutLineMat : nullptr, {1, 1, 1, 1});
    else if (super)
        outline = outlineOf(Tess::GPS ? Tess::GPS->superRimOutLineMat : nullptr, {1, 0.75f, 0.2f, 1});
    if (skin->sharedMaterial() ? skin->sharedMaterial()->outline != outline : outline.a > 0)
        skin->material()->outline = outline;
}

void PlayerScript::SendChangeBossFlags(bool isInvulnerable, bool isSuper) {
    view()->call("_SendChangeBossFlags", To::all, isInvulnerable, isSuper);
}

void PlayerScript::_SendChangeBossFlags(bool isInvulnerable, bool isSuper, const CallInfo&) {
    ChangeBossFlags(isInvulnerable, isSuper);
    SynhronizePlayer();
}

void PlayerScript::ApplySuperMaterial() {
    super = true;
    SendChangeBossFlags(false, true);
}

// The name above a copy's head; team mates see it always.
void PlayerScript::ShowName(bool show) {
    if (isOwn() || !textGO || !Tess::BCS) return;
    const Battle& battle = *Tess::BCS;
    bool isMate = battle.gameMode == GameMode::teams && battle.ps && battle.ps->team == team;
    textGO->setActive(!dead && !isHide && (show || isMate));
    if (battle.gameMode != GameMode::teams || team < 0 || static_cast<size_t>(team) >= battle.teamColor.size()) return;
    if (Ref<TextMesh> plate = textGO->getBelow<TextMesh>(true)) plate->material()->color = battle.teamColor[team];
}

}
