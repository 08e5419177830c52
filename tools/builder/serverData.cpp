#include "engine/base/Json.h"
#include "engine/base/files.h"
#include "engine/graphics/BodyRenderer.h"
#include "game/catalogue/CaseDescObj.h"
#include "game/catalogue/ChestParamsObj.h"
#include "game/core/experience.h"
#include "game/progress/TaskDesc.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/gloryTrack.h"
#include "game/weapons/WeaponScript.h"
#include "services/gameserver/protocol.h"
#include "tools/builder/Export.h"
#include "tools/builder/Recipe.h"
#include "tools/builder/lists.h"

namespace tess::builder {

namespace {

// Data that only the server needs; a mistake is told with the file's name.
const Recipe shops("json", [](Source& source) {
    try {
        Json::parse(source.text());
    } catch (const JsonError& error) {
        throw Mistake(0, error.what());
    }
});

template<class Component>
Ref<Component> onTemplate(FileSurroundings& content, const char* path) {
    Asset<Template> found = content.asset(path, Template::staticType()).as<Template>();
    Ref<Component> component = found->root().get<Component>();
    if (!component) throw std::invalid_argument(std::string(path) + " has no " + Component::staticType().name.text());
    return component;
}

template<class Record>
int numberOf(const List<Asset<Record>>& catalogue, const Asset<CatalogueRecord>& record) {
    for (size_t i = 0; i < catalogue.size(); ++i) {
        if (catalogue[i] == record) return static_cast<int>(i);
    }
    return -1;
}

// A record as prizes name it. Cases call a character's skin a character, and clothes his looks.
std::string codeOf(const InventoryScript& inventory, const Asset<CatalogueRecord>& record) {
    const std::pair<InventarType, int> numbers[] = {{InventarType::items, numberOf(inventory.itemDesc, record)},
                                                    {InventarType::weapons, numberOf(inventory.weaponParams, record)},
                                                    {InventarType::weaponSkin, numberOf(inventory.weaponSkins, record)},
                                                    {InventarType::character, numberOf(inventory.skins, record)},
                                                    {InventarType::characterSkin, numberOf(inventory.dressItems, record)}};
    for (auto [type, number] : numbers) {
        if (number >= 0) return FastInventar(type, number).ToString();
    }
    if (const int number = numberOf(inventory.specItemDesc, record); number >= 0) return "s" + std::to_string(number);
    throw std::invalid_argument(record->path() + " is in no catalogue");
}

template<class Record, class Describe>
Json each(const List<Asset<Record>>& catalogue, Describe describe) {
    std::vector<Json> list;
    for (const Asset<Record>& record : catalogue) list.push_back(describe(*record));
    return list;
}

Json describeItem(const InventoryScript& inventory, const ItemDescObj& item) {
    Json json = Json::object({{"price", item.price},
                              {"level", item.needLevel},
                              {"kind", static_cast<int>(item.itemType)},
                              {"case", static_cast<int>(item.caseType)}});
    if (auto* chest = dynamic_cast<const ChestParamsObj*>(&item)) {
        std::vector<Json> characters;
        for (const auto& one : chest->charactersStruct)
            characters.push_back(Json::array(numberOf(inventory.characters, one.character), one.chans));
        json.set("chest", Json::object({{"rarity", static_cast<int>(chest->rarity)},
                                        {"cards", chest->numClose},
                                        {"money", chest->money},
                                        {"odds", Json::array(chest->commonChance, chest->rareChance)},
                                        {"characters", characters}}));
    }
    if (auto* box = dynamic_cast<const CaseDescObj*>(&item)) {
        std::vector<Json> prizes;
        for (const auto& drop : box->items) prizes.push_back(codeOf(inventory, drop.item) + ";" + std::to_string(drop.cnt));
        json.set("needsKey", box->needKey);
        json.set("prizes", prizes);
    }
    return json;
}

// Each gun without a scope needs a sight, so that its player sees where it shoots.
void checkSight(FileSurroundings& content, const WeaponParamsObj& weapon) {
    if (weapon.UsingBullets == 0 || weapon.sniper) return;
    const Ref<WeaponScript> gun = onTemplate<WeaponScript>(content, weapon.go.path.c_str());
    const Ref<BodyRenderer> body =
        gun->firstPersonGOPrefab ? gun->firstPersonGOPrefab->root().getBelow<BodyRenderer>(true) : nullptr;
    if (body && body->model() && body->model()->sight == zero)
        throw std::invalid_argument(body->model()->path() + ": the model of a gun names the point of its sight");
}

Json describeWeapon(const WeaponParamsObj& weapon) {
    // Damage has none: it grows with the character.
    auto steps = [](size_t tableSize) { return std::max<int>(static_cast<int>(tableSize) - 1, 0); };
    return Json::object({{"price", weapon.hidden ? 0 : weapon.price},
                         {"level", weapon.needLevel},
                         {"steps", Json::array(0, steps(weapon.AccuracyArray.size()), steps(weapon.DeltaShotArray.size()),
                                               steps(weapon.clipSize.size()), steps(weapon.initialAmountArray.size()))}});
}

// [[5, "i17"], [15, "$100"], …]
Json describeGlory(const InventoryScript& inventory, const GameParamsScript& profile) {
    List<int> characters;
    for (const auto& one : profile.gloryCharacters->charactersStruct)
        characters.push_back(numberOf(inventory.characters, one.character));
    std::vector<Json> rewards;
    for (const GloryReward& reward : gloryTrack(profile.gloryGradation, characters))
        rewards.push_back(
            Json::array(reward.threshold, reward.money > 0 ? "$" + std::to_string(reward.money) : reward.thing.ToString()));
    return rewards;
}

Json describeTask(const TasksDesc& record) {
    return Json::object({{"id", record.id},
                         {"type", static_cast<int>(record.Type)},
                         {"grp_id", record.episode},
                         {"daily", record.daily ? 1 : 0},
                         {"ico", record.ico ? record.ico->name() : ""},
                         {"params", record.config},
                         {"goals", TaskDesc::of(record)->goals()},
                         {"money", record.monay},
                         {"gold", record.gold},
                         {"bonus", record.bonus}});
}

std::string writeServerData(FileSurroundings& content, const std::filesystem::path& project) {
    const std::filesystem::path shop = project / "content/data/shop.json";
    if (!std::filesystem::exists(shop)) return {};
    const InventoryScript& inventory = *onTemplate<InventoryScript>(content, "data/Inventory");
    const GameParamsScript& profile = *onTemplate<GameParamsScript>(content, "data/Profile");
    checkCatalogues(content, project, inventory);
    checkMapTable(content, project);

    Json data = Json::parse(ByteView(readFile(shop)).text());
    data.set("items", each(inventory.itemDesc, [&](const ItemDescObj& item) { return describeItem(inventory, item); }));
    for (const Asset<WeaponParamsObj>& weapon : inventory.weaponParams) checkSight(content, *weapon);
    data.set("weapons", each(inventory.weaponParams, describeWeapon));
    data.set("special", each(inventory.specItemDesc, [](const ItemDescObj& item) { return Json(item.rentprice); }));
    data.set("specialLevels", each(inventory.specItemDesc, [](const ItemDescObj& item) { return Json(item.needLevel); }));
    data.set("clothes", each(inventory.dressItems, [](const DressDescObj& dress) { return Json(dress.price); }));
    data.set("skins", each(inventory.skins, [](const SkinDescObj& skin) { return Json(skin.price); }));
    data.set("skinCharacters", each(inventory.skins, [](const SkinDescObj& skin) { return Json(skin.forCharacter); }));
    data.set("weaponSkins", each(inventory.weaponSkins, [&](const WSkinDescObj& skin) {
                 return Json::object({{"price", skin.hidden ? 0 : skin.price},
                                      {"weapon", numberOf(inventory.weaponParams, skin.weaponParams)}});
             }));
    data.set("characters", each(inventory.characters, [&](const CharacterParamsObj& character) {
                 return each(character.appearanceObj, [&](const AppearanceDescObj& look) {
                     return Json(numberOf(inventory.appearance, const_cast<AppearanceDescObj*>(&look)));
                 });
             }));
    data.set("looks", inventory.appearance.size());
    data.set("lookParts", each(inventory.appearance, [&](const AppearanceDescObj& look) {
                 return Json::array(numberOf(inventory.skins, look.skin), numberOf(inventory.dressItems, look.dress));
             }));
    data.set("cards",
             each(inventory.cardParams, [](const CardsParamObj& card) { return Json(static_cast<int>(card.rarityType)); }));
    data.set("cardCategories", each(inventory.cardParams, [](const CardsParamObj& card) { return Json(card.category); }));
    data.set("cardPrices", profile.PriceUpgradeCard);
    data.set("cardPlaces", profile.needLvlForSkill);
    data.set("glory", describeGlory(inventory, profile));
    data.set("tasks", each(profile.tasks, describeTask));
    data.set("characterLevels", profile.xpFromLvl);
    data.set("characterPrices", profile.PriceUpgradeCharacter);

    // The texts of the ranks go up to this level.
    constexpr int topLevel = 29;
    ExperienceCurve curve{experienceTable(topLevel + 1)};
    List<int> levels;
    for (int level = 0; level <= topLevel; ++level) levels.push_back(curve.GetExp(level));
    data.set("levels", levels);
    return data.write();
}
const Export serverData(protocol::catalogueFile, writeServerData);

}

}
