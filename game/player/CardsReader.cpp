#include "game/player/CardsReader.h"

#include "game/core/Tess.h"
#include "game/core/packs.h"
#include "game/player/PlayerScript.h"
#include "game/player/Wounds.h"
#include "game/player/ZoneCarrier.h"
#include "game/rules/BattleListener.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"

#include <algorithm>

namespace tess {

namespace {

using Effects = CardsParamObj::Effects;
using Kind = CardsParamObj::TypeBuffs;

float& at(CharacterConfic::Values& values, Kind kind) { return values[static_cast<size_t>(kind)]; }

bool worksFor(const Effects& effect, int team) {
    return effect.restrictionType == CardsParamObj::RestrictionType::All || static_cast<int>(effect.restrictionType) == team;
}

// Default values for scenes without catalogues (samples, tests).
void takeCharacter(const PlayerScript& avatar, CharacterConfic::Values& values) {
    at(values, Kind::AddSpeed) = 5.5f;
    at(values, Kind::AddJump) = 6.4f;
    at(values, Kind::SlowMoSpeed) = 2.5f;
    const CharacterParamsObj* character = avatar.characterParams();
    if (!character) return;
    // Index 0: as a zombie, 1: as a human. Game types without zombies use 1.
    size_t form = avatar.isZombie() ? 0 : 1;
    if (form < character->speed.size()) at(values, Kind::AddSpeed) = character->speed[form];
    if (form < character->jump.size()) at(values, Kind::AddJump) = character->jump[form];
    if (character->slowMoSpeed > 0) at(values, Kind::SlowMoSpeed) = character->slowMoSpeed;
    at(values, Kind::ChanceInfection) += character->chanceInfection;
}

Slot slotOf(const CardsParamObj& card, int level, int steps, int team) {
    Slot slot;
    slot.blockAtAir = card.blockAtAir;
    slot.steps = steps;
    for (const Effects& effect : card.effects) {
        if (!worksFor(effect, team) || effect.ActiveType == CardsParamObj::typeActive::Passive) continue;
        (effect.ActiveType == CardsParamObj::typeActive::Active ? slot.activeEffects : slot.autoEffects).push_back(&effect);
        const Effects& first = card.effects[0];
        slot.cooldown = CardsReader::GetImpactFromLevel(first.startCooldown, first.finishCooldown, level, steps);
        slot.timer = CardsReader::GetImpactFromLevel(first.startTimer, first.finishTimer, level, steps);
    }
    return slot;
}

// Finds the effect's zone in SkillInstantiate of the gameplay pack by its template's name.
int16_t zoneOf(const Effects& effect) {
    if (!Tess::ASS3) return 0;
    const auto& zones = Tess::ASS3->SkillInstantiate;
    auto named =
        std::ranges::find_if(zones, [&](const auto& zone) { return zone && zone->root().name() == effect.go.name(); });
    return static_cast<int16_t>(named != zones.end() ? named - zones.begin() : 0);
}

void surround(PlayerScript& avatar, const Effects& effect, float delay) {
    const Ref<ZoneCarrier> carrier = avatar.runsHere() ? avatar.get<ZoneCarrier>() : nullptr;
    const bool isPassive = effect.ActiveType == CardsParamObj::typeActive::Passive;
    if (carrier) carrier->InstantiateAttachedDangerZone(zoneOf(effect), delay, isPassive, isPassive);
}

// The menu calls this without an avatar, for the numbers alone.
void addPassive(const CardsParamObj& card, int level, int steps, int team, PlayerScript* avatar, CharacterConfic& conf) {
    for (const Effects& effect : card.effects) {
        if (!worksFor(effect, team) || effect.ActiveType != CardsParamObj::typeActive::Passive) continue;
        float value = CardsReader::GetImpactFromLevel(effect.startVallue, effect.finishVallue, level, steps);
        if (effect.Buff == Kind::Instantiate && static_cast<int>(effect.restrictionType) == team) {
            if (avatar) surround(*avatar, effect, value);
            continue;
        }
        if (effect.Buff == Kind::JumpTime || effect.Buff == Kind::AoeAttack)
            at(*conf.value, effect.Buff) = value;
        else
            at(*conf.value, effect.Buff) += value;
        conf.Aoe |= effect.Buff == Kind::AoeAttack;
    }
}

// Adds the parameters that the player has bought for all of his characters.
void addTraining(CharacterConfic::Values& values) {
    constexpr struct {
        Kind kind;
        float each;
    } worth[] = {
        {Kind::AddHealth, 1}, {Kind::BodyProtection, 0.001f}, {Kind::AddSpeed, 0.05f}, {Kind::GrenadeProtection, 0.02f}};
    for (size_t i = 0; i < std::size(worth); ++i) at(values, worth[i].kind) += worth[i].each * Tess::GPS->ParameterGain(i);
}

void copyValues(CharacterConfic& conf) {
    conf.ammo = conf[Kind::AddAmmo];
    conf.weaponAccuracy = conf[Kind::Accuracy];
    conf.deltaShot = conf[Kind::Rateoffire];
    conf.deltaShotMelee = conf[Kind::RateoffireMelee];
    conf.damage = conf[Kind::AddDamage];
    conf.damageMelee = conf[Kind::AddDamageMelee];
    conf.speed = conf[Kind::AddSpeed];
    conf.health = conf[Kind::AddHealth];
    conf.jump = conf[Kind::AddJump];
    conf.jumpTime = conf[Kind::JumpTime];
    conf.AoeRadius = conf[Kind::AoeAttack];
}

// The card of a character rises with the character's level.
int stepsOf(const CardsParamObj& card) {
    const bool isOwn = card.rarityType == cardsTypeRarity::Unique;
    return isOwn ? std::max(0, static_cast<int>(Tess::GPS->xpFromLvl.size()) - 1) : CardProgress::topLevel;
}

// A card whose item couldn't be used is ready at once.
void recover(PlayerScript& avatar, const Slot& slot) {
    if (avatar.bot)
        avatar.object().send("RestartSkill");
    else if (avatar.isOwn())
        tellBattle(&BattleListener::cardReady, slot.number);
}

}

CharacterConfic CardsReader::GetCardsInSlots(PlayerScript& avatar) {
    CharacterConfic conf;
    conf.value = std::make_shared<CharacterConfic::Values>();
    at(*conf.value, Kind::JumpTime) = 1;
    at(*conf.value, Kind::AoeAttack) = 0.2f;
    takeCharacter(avatar, *conf.value);
    if (Tess::GPS && avatar.isOwn()) addTraining(*conf.value);

    int team = avatar.isZombie() ? 0 : 1;
    int character = avatar.bot || !Tess::GPS ? avatar.selectCharacter : Tess::GPS->shownCharacter();
    std::vector<WornCard> worn = wornCards(character, avatar.bot);
    avatar.slots.assign(PlayerGoods::cardSlots, {});
    for (size_t i = 0; i < worn.size(); ++i) {
        if (worn[i].index < 0 || worn[i].index >= cardCount()) continue;
        const CardsParamObj& card = *Tess::IS->cardParams[worn[i].index];
        const int steps = stepsOf(card);
        addPassive(card, worn[i].level, steps, team, &avatar, conf);
        avatar.slots[i] = slotOf(card, worn[i].level, steps, team);
        avatar.slots[i].number = static_cast<int>(i);
        avatar.slots[i].levelCard = i == 0 ? Tess::GPS->characterLvl[Tess::GPS->shownCharacter()] : worn[i].level;
    }
    avatar.takeCardRounds(static_cast<int>(conf[Kind::AddAmmo]));
    copyValues(conf);
    return conf;
}

CharacterConfic CardsReader::GetCardsInSlotsInCharMenu(int character, int team) {
    CharacterConfic conf;
    conf.value = std::make_shared<CharacterConfic::Values>();
    addTraining(*conf.value);
    for (const WornCard& worn : wornCards(character, false)) {
        if (worn.index < 0 || worn.index >= cardCount()) continue;
        const CardsParamObj& card = *Tess::IS->cardParams[worn.index];
        addPassive(card, worn.level, stepsOf(card), team, nullptr, conf);
    }
    return conf;
}

Routine CardsReader::ActiveSkill(const Effects* effect, Slot slot, Ref<PlayerScript> avatar) {
    if (!avatar || avatar->effects.contains(effect)) co_return;
    const float value = GetImpactFromLevel(effect->startVallue, effect->finishVallue, slot.levelCard, slot.steps);
    if (effect->Buff == Kind::UseItem) {
        if (effect->item && !avatar->DoUseMagic(effect->item->id, value)) recover(*avatar, slot);
        co_return;
    }
    avatar->effects.push_back(effect);
    if (effect->Buff == Kind::AutoHealing && worksFor(*effect, avatar->isZombie() ? 0 : 1)) {
        avatar->AddHealth(static_cast<int>(value * static_cast<float>(avatar->maxHealth)), 0);
        avatar->wounds->AddInvulnerabilityTime();
        co_await seconds(slot.cooldown);
    } else {
        const bool runs = effect->Buff == Kind::AddSpeed && effect->ActiveType == CardsParamObj::typeActive::Active;
        const auto values = avatar->characterConf.value;    // a respawn replaces the table
        if (runs) avatar->canUseWeapon = false;
        at(*values, effect->Buff) += value;
        co_await seconds(slot.timer);
        at(*values, effect->Buff) -= value;
        if (runs && avatar) avatar->canUseWeapon = true;
        if (effect->ActiveType == CardsParamObj::typeActive::AutoActivation) co_await seconds(slot.cooldown);
    }
    if (avatar) avatar->effects.remove(effect);
}

void CardsReader::AddPoisonZone(PlayerScript& avatar) {
    for (const Slot& slot : avatar.slots) {
        for (const Effects* effect : slot.autoEffects) {
            if (effect->Buff == Kind::Instantiate)
                surround(avatar, *effect,
                         GetImpactFromLevel(effect->startVallue, effect->finishVallue, slot.levelCard, slot.steps));
        }
    }
}

void CardsReader::applyWorn(PlayerScript& avatar, const std::vector<WornCard>& cards) {
    CharacterConfic::Values& values = *avatar.characterConf.value;
    const CharacterParamsObj* character = avatar.characterParams();
    at(values, Kind::ChanceInfection) = character ? character->chanceInfection : 0;
    const Kind told[] = {Kind::AddDamage, Kind::AddDamageMelee, Kind::BodyProtection, Kind::HeadProtection,
                         Kind::ChanceInfection};
    for (size_t i = 0; i < 4; ++i) at(values, told[i]) = 0;

    std::vector<int> categories;    // only one card of each category counts
    for (const WornCard& worn : cards) {
        const CardsParamObj& card = *Tess::IS->cardParams[worn.index];
        if (std::find(categories.begin(), categories.end(), card.category) != categories.end()) continue;
        categories.push_back(card.category);
        for (const Effects& effect : card.effects) {
            if (!worksFor(effect, avatar.isZombie() ? 0 : 1) ||
                std::find(std::begin(told), std::end(told), effect.Buff) == std::end(told))
                continue;
            at(values, effect.Buff) +=
                GetImpactFromLevel(effect.startVallue, effect.finishVallue, worn.level, CardProgress::topLevel);
        }
    }
}

std::vector<WornCard> CardsReader::wornCards(int character, bool firstOnly) {
    std::vector<WornCard> worn;
    if (!Tess::GPS || character < 0 || character >= PlayerGoods::characterLimit) return worn;
    for (const CardProgress& card : Tess::GPS->usedCard[character]) {
        worn.push_back({card.index, card.levelCard});
        if (firstOnly) break;
    }
    return worn;
}

int CardsReader::cardCount() { return Tess::IS ? static_cast<int>(Tess::IS->cardParams.size()) : 0; }

}
