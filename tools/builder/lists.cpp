#include "tools/builder/lists.h"

#include "engine/assets/TextFile.h"
#include "engine/base/files.h"
#include "game/core/gameTypes.h"
#include "game/server/InventoryScript.h"

#include <algorithm>
#include <pugixml.hpp>
#include <sstream>

namespace fs = std::filesystem;

namespace tess::builder {

namespace {

template<class Record>
void checkListed(FileSurroundings& content, const fs::path& project, const std::string& folder, const char* catalogue,
                 const List<Asset<Record>>& records) {
    for (const auto& file : fs::directory_iterator(project / "content" / folder)) {
        const std::string path = folder + "/" + file.path().stem().string();
        if (std::ranges::any_of(records, [&](const Asset<Record>& record) { return record->path() == path; })) continue;
        content.problem(
            {path + ".xml", 1,
             std::string("no catalogue has this record; add it to the end of ") + catalogue + " in data/Inventory.xml"});
    }
}

void checkPictures(FileSurroundings& content, const fs::path& project, const WeaponParamsObj& weapon) {
    const std::string name = weapon.name(), file = weapon.path() + ".xml";
    if (!fs::exists(project / "content/ui/icons" / (name + ".svg")))
        content.problem({file, 1, "the battle screen has no icon for this weapon; draw ui/icons/" + name + ".svg"});
    const Bytes views = readFile(project / "content/ui/things.views");
    std::istringstream lines{std::string(ByteView(views).text())};
    for (std::string line, word; std::getline(lines, line);) {
        if (std::istringstream(line) >> word && word == name) return;
    }
    content.problem({file, 1, "the shop has no picture of this weapon; add a line for it to ui/things.views"});
}

}

void checkCatalogues(FileSurroundings& content, const fs::path& project, const InventoryScript& inventory) {
    checkListed(content, project, "data/weapons", "weaponParams", inventory.weaponParams);
    checkListed(content, project, "data/weapon_skins", "weaponSkins", inventory.weaponSkins);
    checkListed(content, project, "data/items", "itemDesc", inventory.itemDesc);
    checkListed(content, project, "data/special", "specItemDesc", inventory.specItemDesc);
    checkListed(content, project, "data/cards", "cardParams", inventory.cardParams);
    checkListed(content, project, "data/characters", "characters", inventory.characters);
    checkListed(content, project, "data/looks", "appearance", inventory.appearance);
    checkListed(content, project, "data/skins", "skins", inventory.skins);
    checkListed(content, project, "data/clothes", "dressItems", inventory.dressItems);
    for (const Asset<WeaponParamsObj>& weapon : inventory.weaponParams) {
        if (!weapon->hidden) checkPictures(content, project, *weapon);
    }
}

// The lobby offers a map for the types in `gameTypesFlags`; the map was checked for those that it names itself.
void checkMapTable(FileSurroundings& content, const fs::path& project) {
    const std::string table = "scenes/Entry.xml";
    const Bytes text = readFile(project / "content" / table);
    pugi::xml_document entry;
    entry.load_buffer(text.data(), text.size());
    for (const pugi::xpath_node& row : entry.select_nodes("//builtInMaps")) {
        const std::string name = row.node().attribute("sceneName").value();
        pugi::xml_document map;
        map.load_file((project / "content/maps" / (name + ".map")).c_str());
        std::istringstream types(map.child("map").attribute("types").value());
        int flags = 0;
        for (std::string type; types >> type;) flags |= 1 << fields::parseEnum(type, enumNames(GameType()));
        if (flags == row.node().attribute("gameTypesFlags").as_int()) continue;
        const auto line = std::count(text.begin(), text.begin() + row.node().offset_debug(), '\n') + 1;
        content.problem({table, static_cast<int>(line),
                         "the map " + name +
                             " is built for other game types than the lobby offers; write gameTypesFlags=\"" +
                             std::to_string(flags) + "\""});
    }
}

}
