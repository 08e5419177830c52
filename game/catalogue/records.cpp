/*
 * Registers the fields of the catalogue's records, of tasks and of the bots' settings, each under
 * a name. Whatever works with a description knows a field by that string, so renaming a member is
 * harmless as long as its string stays, odd spelling included. A new member has to be added here
 * as well: without its line the code still compiles, but the description doesn't contain the
 * member. Nested types have descriptions of their own. The engine's headers supply full types that
 * record headers may only declare, as TasksDesc.h does with Texture.
 */
#include "engine/audio/AudioClip.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Texture.h"
#include "game/catalogue/BotConfig.h"
#include "game/catalogue/CaseDescObj.h"
#include "game/catalogue/ChestParamsObj.h"
#include "game/catalogue/TasksDesc.h"
#include "game/catalogue/WSkinDescObj.h"

namespace tess {

// The weapon, item and skin descriptions below leave out id because it belongs to this base. For
// the lists that GameCatalogue::numberRecords covers, the index replaces whatever id held before.
void CatalogueRecord::describe(Describe<CatalogueRecord>& record) { record.field("id", &CatalogueRecord::id); }

// Both the tables and the values picked from them are registered. WeaponParamsObj::setLevels
// overwrites the picks for damage, accuracy, shot interval, clip and initial amount, so what is
// stored for these holds only until it runs. It doesn't touch currentReloadTimeIndex, which keeps
// its stored value.
void WeaponParamsObj::describe(Describe<WeaponParamsObj>& weapon) {
    // WeaponParamsObj::loaded refuses a weapon in which clipSize, initialAmountArray, reloadTime,
    // DeltaShotArray or AccuracyArray is empty. These five have no default entries, so the data
    // must supply them.
    weapon.field("show", &WeaponParamsObj::show)
        .field("desc", &WeaponParamsObj::desc)
        .field("icon", &WeaponParamsObj::icon)
        .field("hudicon", &WeaponParamsObj::hudicon)
        .field("go", &WeaponParamsObj::go)
        .field("bulletGo", &WeaponParamsObj::bulletGo)
        .field("weaponType", &WeaponParamsObj::weaponType)
        .field("UsingBullets", &WeaponParamsObj::UsingBullets)
        .field("bulletGroup", &WeaponParamsObj::bulletGroup)
        .field("clipSize", &WeaponParamsObj::clipSize)
        .field("currentClipSizeIndex", &WeaponParamsObj::currentClipSizeIndex)
        .field("puckupAmount", &WeaponParamsObj::puckupAmount)
        .field("maxAmount", &WeaponParamsObj::maxAmount)
        .field("initialAmountArray", &WeaponParamsObj::initialAmountArray)
        .field("initialAmountIndex", &WeaponParamsObj::initialAmountIndex)
        .field("initialAmount", &WeaponParamsObj::initialAmount)
        .field("gibs", &WeaponParamsObj::gibs)
        .field("reloadTime", &WeaponParamsObj::reloadTime)
        .field("currentReloadTimeIndex", &WeaponParamsObj::currentReloadTimeIndex)
        .field("BulletsType", &WeaponParamsObj::BulletsType)
        .field("DeltaShotArray", &WeaponParamsObj::DeltaShotArray)
        .field("speedAnimation", &WeaponParamsObj::speedAnimation)
        .field("currentDeltaShotIndex", &WeaponParamsObj::currentDeltaShotIndex)
        .field("DeltaShot", &WeaponParamsObj::DeltaShot)
        .field("Damage", &WeaponParamsObj::Damage)
        .field("currentDamageIndex", &WeaponParamsObj::currentDamageIndex)
        .field("AccuracyArray", &WeaponParamsObj::AccuracyArray)
        .field("currentAccuracyIndex", &WeaponParamsObj::currentAccuracyIndex)
        .field("Distance", &WeaponParamsObj::Distance)
        .field("Type", &WeaponParamsObj::Type)
        .field("fatalDistance", &WeaponParamsObj::fatalDistance)
        .field("Accuracy", &WeaponParamsObj::Accuracy)
        .field("showAccuracy", &WeaponParamsObj::showAccuracy)
        .field("AccuracyOffset", &WeaponParamsObj::AccuracyOffset)
        .field("AccuracyRestore", &WeaponParamsObj::AccuracyRestore)
        .field("weaponGroup", &WeaponParamsObj::weaponGroup)
        .field("page", &WeaponParamsObj::page)
        .field("hidden", &WeaponParamsObj::hidden)
        .field("saveWeapon", &WeaponParamsObj::saveWeapon)
        .field("needLevel", &WeaponParamsObj::needLevel)
        .field("order", &WeaponParamsObj::order)
        .field("sniper", &WeaponParamsObj::sniper)
        .field("heavy", &WeaponParamsObj::heavy)
        .field("autoFire", &WeaponParamsObj::autoFire)
        .field("price", &WeaponParamsObj::price)
        .field("weaponFlags", &WeaponParamsObj::weaponFlags)
        .field("caseType", &WeaponParamsObj::caseType);
}

// The weapon is registered as a reference to its record, not as a number. Reordering the weapons
// therefore doesn't detach a skin: the number is read from the weapon's id when it is needed.
void WSkinDescObj::describe(Describe<WSkinDescObj>& skin) {
    skin.field("title", &WSkinDescObj::title)
        .field("weaponParams", &WSkinDescObj::weaponParams)
        .field("icon", &WSkinDescObj::icon)
        .field("material", &WSkinDescObj::material)
        .field("price", &WSkinDescObj::price)
        .field("hidden", &WSkinDescObj::hidden)
        .field("caseType", &WSkinDescObj::caseType);
}

// One description serves both itemDesc and specItemDesc, so an item has price as well as
// rentprice, whichever list it is in. Hidden has a capital letter here, unlike the hidden of
// weapons and skins.
void ItemDescObj::describe(Describe<ItemDescObj>& item) {
    item.field("desc", &ItemDescObj::desc)
        .field("page", &ItemDescObj::page)
        .field("r", &ItemDescObj::r)
        .field("go", &ItemDescObj::go)
        .field("order", &ItemDescObj::order)
        .field("needLevel", &ItemDescObj::needLevel)
        .field("values", &ItemDescObj::values)
        .field("itemType", &ItemDescObj::itemType)
        .field("damn", &ItemDescObj::damn)
        .field("availInDM", &ItemDescObj::availInDM)
        .field("Hidden", &ItemDescObj::Hidden)
        .field("maxUseCnt", &ItemDescObj::maxUseCnt)
        .field("price", &ItemDescObj::price)
        .field("rentprice", &ItemDescObj::rentprice)
        .field("artifactType", &ItemDescObj::artifactType)
        .field("caseType", &ItemDescObj::caseType);
}

// The member Type is registered as "type" in lower case, as in TasksDesc, whereas a weapon's Type
// keeps its capital. Copying a line from one description to another can thus change the name.
void ChestParamsObj::describe(Describe<ChestParamsObj>& chest) {
    chest.field("type", &ChestParamsObj::Type)
        .field("numClose", &ChestParamsObj::numClose)
        .field("money", &ChestParamsObj::money)
        .field("charactersStruct", &ChestParamsObj::charactersStruct)
        .field("rarity", &ChestParamsObj::rarity)
        .field("commonChance", &ChestParamsObj::commonChance)
        .field("rareChance", &ChestParamsObj::rareChance)
        .field("legendaryChance", &ChestParamsObj::legendaryChance);
}

// Registers one character entry of a chest. Its "chans" is separate from the chances that the
// chest itself registers for common, rare and legendary.
void ChestParamsObj::CharacterStruct::describe(Describe<CharacterStruct>& character) {
    character.field("character", &CharacterStruct::character).field("chans", &CharacterStruct::chans);
}

// The case registers the key it needs and its items; the item and count of a single drop are
// described by the nested type below.
void CaseDescObj::describe(Describe<CaseDescObj>& box) {
    box.field("needKey", &CaseDescObj::needKey).field("items", &CaseDescObj::items);
}

// An entry pairs a thing with its count, so the amount belongs to the drop and not to the thing's
// own record.
void CaseDescObj::CaseDropDesc::describe(Describe<CaseDropDesc>& drop) {
    drop.field("item", &CaseDropDesc::item).field("cnt", &CaseDropDesc::cnt);
}

// The progress field is registered as "pragres", and the string has to keep that spelling even if
// the member gets another name.
void CardsParamObj::describe(Describe<CardsParamObj>& card) {
    card.field("desc", &CardsParamObj::desc)
        .field("category", &CardsParamObj::category)
        .field("icon", &CardsParamObj::icon)
        .field("rarityType", &CardsParamObj::rarityType)
        .field("pragres", &CardsParamObj::pragres)
        .field("effects", &CardsParamObj::effects)
        .field("audio", &CardsParamObj::audio)
        .field("blockAtAir", &CardsParamObj::blockAtAir);
}

// An effect's values, timers and cooldowns come in pairs of start and finish. A further pair needs
// both of its lines, or one end stays at its default. The "audio" here belongs to the effect and
// is separate from the card's field of the same name.
void CardsParamObj::Effects::describe(Describe<Effects>& effect) {
    effect.field("restrictionType", &Effects::restrictionType)
        .field("ActiveType", &Effects::ActiveType)
        .field("Buff", &Effects::Buff)
        .field("ico", &Effects::ico)
        .field("go", &Effects::go)
        .field("item", &Effects::item)
        .field("mul", &Effects::mul)
        .field("startVallue", &Effects::startVallue)
        .field("finishVallue", &Effects::finishVallue)
        .field("startTimer", &Effects::startTimer)
        .field("finishTimer", &Effects::finishTimer)
        .field("startCooldown", &Effects::startCooldown)
        .field("finishCooldown", &Effects::finishCooldown)
        .field("audio", &Effects::audio)
        .field("showBuff", &Effects::showBuff)
        .field("showBuffTime", &Effects::showBuffTime);
}

// Both materials are registered, since the same skin looks different on a zombie (go) and on a
// human (goBlue). forCharacter is a plain number that defaults to -1, unlike the weapon reference
// in WSkinDescObj.
void SkinDescObj::describe(Describe<SkinDescObj>& skin) {
    skin.field("forCharacter", &SkinDescObj::forCharacter)
        .field("title", &SkinDescObj::title)
        .field("r", &SkinDescObj::r)
        .field("go", &SkinDescObj::go)
        .field("goBlue", &SkinDescObj::goBlue)
        .field("needLevel", &SkinDescObj::needLevel)
        .field("headScale", &SkinDescObj::headScale)
        .field("plain", &SkinDescObj::plain)
        .field("price", &SkinDescObj::price)
        .field("hidden", &SkinDescObj::hidden)
        .field("caseType", &SkinDescObj::caseType);
}

// Apart from group, each of these names also occurs in SkinDescObj, but the two descriptions are
// independent: a change to one doesn't reach the other.
void DressDescObj::describe(Describe<DressDescObj>& dress) {
    dress.field("title", &DressDescObj::title)
        .field("r", &DressDescObj::r)
        .field("go", &DressDescObj::go)
        .field("needLevel", &DressDescObj::needLevel)
        .field("group", &DressDescObj::group)
        .field("hidden", &DressDescObj::hidden)
        .field("price", &DressDescObj::price)
        .field("caseType", &DressDescObj::caseType);
}

// An appearance combines a skin, clothes and weapons. It registers no price, hidden or caseType of
// its own, unlike the skins and clothes above.
void AppearanceDescObj::describe(Describe<AppearanceDescObj>& look) {
    look.field("desc", &AppearanceDescObj::desc)
        .field("skin", &AppearanceDescObj::skin)
        .field("dress", &AppearanceDescObj::dress)
        .field("weapons", &AppearanceDescObj::weapons);
}

// Health is registered separately for the zombie and the human form, so balancing one leaves the
// other alone. The rarity is called "rarety" here, "rarity" for chests and "rarityType" for cards,
// so the three names can't be exchanged.
void CharacterParamsObj::describe(Describe<CharacterParamsObj>& character) {
    character.field("desc", &CharacterParamsObj::desc)
        .field("order", &CharacterParamsObj::order)
        .field("icon", &CharacterParamsObj::icon)
        .field("bias", &CharacterParamsObj::bias)
        .field("color", &CharacterParamsObj::color)
        .field("iconSkill", &CharacterParamsObj::iconSkill)
        .field("appearanceObj", &CharacterParamsObj::appearanceObj)
        .field("startedCard", &CharacterParamsObj::startedCard)
        .field("chanceInfection", &CharacterParamsObj::chanceInfection)
        .field("revivalTime", &CharacterParamsObj::revivalTime)
        .field("MaxHPZombie", &CharacterParamsObj::MaxHPZombie)
        .field("MaxHPPeople", &CharacterParamsObj::MaxHPPeople)
        .field("speed", &CharacterParamsObj::speed)
        .field("jump", &CharacterParamsObj::jump)
        .field("slowMoSpeed", &CharacterParamsObj::slowMoSpeed)
        .field("rarety", &CharacterParamsObj::rarety)
        .field("killtype", &CharacterParamsObj::killtype)
        .field("price", &CharacterParamsObj::price)
        .field("hidden", &CharacterParamsObj::hidden)
        .field("caseType", &CharacterParamsObj::caseType);
}

// A task derives from Resource and not from CatalogueRecord, so it has to register an id of its
// own. GameCatalogue::numberRecords doesn't touch that id, which therefore needn't match a
// position in a list.
void TasksDesc::describe(Describe<TasksDesc>& task) {
    task.field("id", &TasksDesc::id)
        .field("title", &TasksDesc::title)
        .field("ico", &TasksDesc::ico)
        .field("score", &TasksDesc::score)
        .field("dt", &TasksDesc::dt)
        .field("episode", &TasksDesc::episode)
        .field("daily", &TasksDesc::daily)
        .field("type", &TasksDesc::Type)
        .field("config", &TasksDesc::config)
        .field("progress", &TasksDesc::progress)
        .field("monay", &TasksDesc::monay)
        .field("gold", &TasksDesc::gold)
        .field("bonus", &TasksDesc::bonus);
}

// These settings aren't a list of things to own; they are described here beside the records
// because the mechanism is the same.
void BotConfig::describe(Describe<BotConfig>& bots) {
    bots.field("slice", &BotConfig::slice)
        .field("botNames", &BotConfig::botNames)
        .field("allowedListCharacters", &BotConfig::allowedListCharacters)
        .field("lostFocusAngle", &BotConfig::lostFocusAngle)
        .field("rotationXTime", &BotConfig::rotationXTime);
}

}
