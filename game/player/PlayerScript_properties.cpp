#include "engine/base/Log.h"
#include "engine/net/Realtime.h"
#include "engine/scene/Object.h"
#include "game/catalogue/WeaponParamsObj.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/core/gameTypes.h"
#include "game/core/packs.h"
#include "game/core/shownName.h"
#include "game/player/Claims.h"
#include "game/player/Looks.h"
#include "game/player/PlayerScript.h"
#include "game/player/Wounds.h"
#include "game/rules/Battle.h"
#include "game/rules/BattleListener.h"
#include "game/rules/GameTypeControllerBase.h"
#include "game/server/GameParamsScript.h"
#include "game/weapons/WeaponWorld.h"

#include <algorithm>

// The lasting state of an avatar, as properties of its player, and its team.
namespace tess {

// Properties

Table PlayerScript::ownProperties() const {
    return {{"@name", playerName},
            {"@id", onlineId},
            {"@select_char", selectCharacter},
            {"@skin", playerSkin},
            {"@clothes", looks->playerClothes},
            {"@person", looks->person},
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

// A bot has no client of its own, so its properties are stored in the room's, under its nickname.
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
        if (playerSkin != worn || looks->playerClothes != clothes) looks->PlayerDressSkin(worn, clothes, false);
    }
    Table news;
    for (const auto& [key, value] : ownProperties()) {
        if (player()->properties[key] != value) news.set(key, value);
    }
    if (isOwn()) news.remove("@name");    // that is the relay's affair, and this avatar may not know it yet
    if (!news.empty()) tellProperties(news);
}

// After a reconnect: takes the avatar's state back from the player's properties in the room.
void PlayerScript::restoreProperties(const Table& stored) {
    claims->cameBack();
    notSetMaxHealth = isOwn();
    auto restore = [&](std::string_view key, auto& field) { field = stored[key].as(field); };
    restore("@team", team);
    restore("@select_char", selectCharacter);
    restore("@skin", playerSkin);
    restore("@clothes", looks->playerClothes);
    restore("@hp", health);
    restore("@Mhp", maxHealth);
    restore("@sp", super);
    restore("@Inv", invulnerable);
    ConvertCardsToValue();
    if (isOwn() && Tess::BCS->battleCamera) Tess::BCS->battleCamera->setActive(false);
    const auto known = Tess::BCS->lastLives.find(player()->nickname);
    const Battle::Life* last = known == Tess::BCS->lastLives.end() ? nullptr : &known->second;
    if (last) static_cast<RoundRecord&>(*this) = last->record;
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
    keepsArms_ = last && comeback == Comeback::goesOn && last->team == team;
    if (dead) {
        onlooker = last && last->isWatching;
        deadAlphaPos = transform().position();
        deadTime = gameTime();
        nextRespawnTime = gameTime() + revivalTime();
    }
    if (last) wounds->lastDeath = last->lastDeath;
    if (last && last->record.deadTimes > stored["@d_time"].as<int>(0)) wounds->tellLastDeath();
    if (!dead) view()->call("_Respawn", To::others, transform().position());
    looks->PlayerDressSkin(playerSkin, looks->playerClothes, true);
    if (!super) ImRiconnectingSayMyTeam();
    ChangeBossFlags(invulnerable, super);
}

// Properties of a wrong type are ignored; other members may send anything.
void PlayerScript::ReadSynhronizePlayer(const Table& changes) {
    Ref<NetworkPlayer> who = player();
    if (!who || who->isLocal()) return;
    const Table all = who->properties;
    const Table& news = changes.empty() ? all : changes;
    auto read = [&](std::string_view key, auto& field) {
        if (news.contains(key)) field = news[key].as(field);
    };
    if (playerName.empty()) playerName = shownName(news);    // nobody takes another name in a battle
    int oldTeam = team;
    if (const int told = news["@team"].as(team); claims->mayJoin(told, true)) team = told;
    read("@select_char", selectCharacter);
    read("@person", looks->person);
    if (looks->isDressed() || (news.contains("@skin") && news.contains("@clothes")))
        looks->PlayerDressSkin(news["@skin"].as(playerSkin), news["@clothes"].as(looks->playerClothes), team != oldTeam);
    // All clients count these themselves. This one asks the others for what has happened before, and begins with these numbers.
    if (changes.empty() && view()->wasHereFirst()) {
        read("@frags", frags);
        read("@d_time", deadTimes);
        read("@infected", Infected);
        constexpr int most = 2000;
        for (int* number : {&frags, &deadTimes, &Infected}) *number = std::clamp(*number, 0, most);
    }
    read("@lvl", level);
    looks->showNameAndRank();
    read("@clvl", characterLevel);
    read("@w_team", TeamWinner);
    read("@z_kill", KillZombi);
    read("@score", Score);
    read("@hp", health);
    read("@Mhp", maxHealth);
    if (news.contains("@hp")) wounds->toldHealth();
    // The master makes bosses, and the owner's property follows. Copies that are made later take the flag from there.
    bool isShielded = invulnerable, isSuper = super;
    read("@Inv", isShielded);
    read("@sp", isSuper);
    ChangeBossFlags(isShielded, isSuper && (super || changes.empty()));
    ConvertCardsToValue();
}

// Teams

void PlayerScript::SetTeam(int newTeam, bool resp) {
    super = false;
    if (std::exchange(team, newTeam) != newTeam) wounds->forget();
    looks->dressAgain();
    if (team < -1 || team > 1) return;
    wounds->invulnerabilityTime = 0;
    looks->ShowName(Tess::BCS && Tess::BCS->ps && Tess::BCS->ps->team == team);
    if (!isPlayedHere()) {
        Ref<NetworkPlayer> who = player();
        if (!who) return;
        maxHealth = who->properties["@Mhp"].as<int>(0);
        health = who->properties["@hp"].as(health);
        _playerConfig = isZombie() && zombieConfig ? zombieConfig : playerConfig;
        ChangeWeapon(currentWeapon, currentWeaponSkin);    // a new zombie holds claws instead of its blade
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

void PlayerScript::_SendSetTeam(int newTeam, bool respawn, bool alpha, bool isSuper, const CallInfo& info) {
    const bool isByOwner = !realtime().room() || info.sender == view()->player();
    if (newTeam < -1 || newTeam > 3 || !claims->mayJoin(newTeam, isByOwner)) return;
    const bool isByMaster = info.sender && info.sender->isMaster();
    isSuper &= super || !realtime().room() || (isByMaster && (!isByOwner || rules().choosesZombies()));
    if (newTeam == 0 && team != 0 && isOwn() && rules().traits().isHunt)
        tellBattle(&BattleListener::message, Localize::ieatyou, 5.f);
    const bool turns = newTeam == 0 && team != 0 && rules().traits().hasZombies;
    if (turns && Tess::ASS4 && Tess::ASS4->zombieSounds.size() > 1)
        Tess::PlayClipAtPoint(Tess::ASS4->zombieSounds[alpha ? 0 : 1], transform().position(), 1, 1);
    alphaZombie = alpha;
    SetTeam(newTeam, respawn);
    if (respawn && runsHere() && isByOwner) Respawn();
    ChangeBossFlags(false, isSuper);
    if (isSuper && isPlayedHere()) view()->call("_SendHealth", To::others, health);
    const WeaponParamsObj* weapon = isSuper && !isZombie() && isPlayedHere() ? rules().bossWeapon() : nullptr;
    if (weapon) GetNewWeapon(weapon->id, weapon->maxAmount, -1);
    SynhronizePlayer();
}

void PlayerScript::ImRiconnectingSayMyTeam() {
    logInfo("_ImRiconnectingSayMyTeam");
    view()->call("_ImRiconnectingSayMyTeam", To::master, static_cast<int16_t>(team));
}

void PlayerScript::_ImRiconnectingSayMyTeam(int16_t known, const CallInfo&) {
    if (isOwn() || !realtime().player().isMaster()) return;
    // The avatar may have become a zombie while its client was away, and all others know it as one.
    if (known == 1 && isZombie()) SendSetTeam(team, false, alphaZombie, true, super);
    rules().cameBack(*this);
}

// Bosses

void PlayerScript::ChangeBossFlags(bool isInvulnerable, bool isSuper) {
    invulnerable = isInvulnerable;
    claims->shield(isInvulnerable);
    super = isSuper;
    looks->showOutline();
}

void PlayerScript::SendChangeBossFlags(bool isInvulnerable, bool isSuper) {
    view()->call("_SendChangeBossFlags", To::all, isInvulnerable, isSuper);
}

void PlayerScript::_SendChangeBossFlags(bool isInvulnerable, bool isSuper, const CallInfo&) {
    ChangeBossFlags(isInvulnerable, isSuper && super);
    SynhronizePlayer();
}

}
