/*
 * Creates the items of a map from templates and finds them again by number. Plain items come
 * first, then the records that fill items with data, then the free objects, and at last the
 * numbered slots of action areas, triggers and wires. Later steps look up what earlier ones
 * entered into gameItems, so this order must be kept. A missing template or a failing record costs
 * only the object concerned, and loading continues.
 */
#include "engine/base/Log.h"
#include "engine/scene/World.h"
#include "game/world/ActionAreaScript.h"
#include "game/world/CubeGen.h"
#include "game/world/GameMapItem.h"
#include "game/world/ItemPropsScript.h"
#include "game/world/MapFile.h"
#include "game/world/MapTrigger.h"
#include "game/world/WireScript.h"
#include "game/world/WorldCubes.h"

#include <algorithm>

namespace tess {

namespace {

// Indexed by the rotation number of a map item: 0 looks forward, 1 right, 4 up.
constexpr Vector3 directions[] = {forward, right, -right, -forward, up, -up};

// Finds the first item that passes the test.
template<class Test>
Ref<Object> findItem(const List<Ref<ItemPropsScript>>& items, Test test) {
    // Empty references are skipped before the test. If several items match, the first in the list
    // wins.
    auto found =
        std::find_if(items.begin(), items.end(), [&](const Ref<ItemPropsScript>& item) { return item && test(*item); });
    return found == items.end() ? Ref<Object>() : (*found)->owner();
}

// A damaged record affects only its own object.
void loadRecord(GameMapItem& item, const Bytes& payload) {
    TessStream stream(payload);
    // The stream has the size of the payload, so a LoadMap that reads too far throws
    // std::out_of_range, which is caught here.
    guarded(item, "LoadMap", [&] { item.LoadMap(stream); });
}

template<class T>
Ref<Object> findNumbered(const List<Ref<ItemPropsScript>>& items, int id) {
    // Tests the id of the T component, which is separate from the cell-based id of the item
    // itself.
    return findItem(items, [&](const ItemPropsScript& item) {
        auto numbered = item.get<T>();
        return numbered && numbered->id == id;
    });
}

}

// The copy becomes a child of this object, which owns it from then on, so the position and
// rotation are local to it.
Object& WorldCubes::place(const Asset<Template>& original, Vector3 position, Quaternion rotation) {
    auto tree = duplicate(original->root());
    tree->setName(tree->name() + "(copy)");
    tree->transform().setLocalPosition(position);
    tree->transform().setLocalRotation(rotation);
    return object().adopt(std::move(tree));
}

Asset<Template> WorldCubes::itemTemplate(int numItem) const {
    const auto& templates = CubeGen::ASS->gameItemsGO;
    if (numItem >= 0 && numItem < int(templates.size()) && templates[numItem]) return templates[numItem];
    logError("the block kit has no map item " + std::to_string(numItem));
    return {};
}

Ref<ItemPropsScript> WorldCubes::CreateGameItem(int numItem, int rotation, Cell cell) {
    Asset<Template> original = itemTemplate(numItem);
    if (!original) return {};
    // A rotation outside 0 to 5 leaves the item unturned.
    bool isTurned = rotation >= 0 && rotation < int(std::size(directions));
    Object& made = place(original, cell, isTurned ? lookRotation(directions[rotation]) : noRotation);
    auto item = made.get<ItemPropsScript>();
    if (!item) {
        logError(original->path() + " is placed as a map item and has no ItemPropsScript");
        return {};
    }
    // The id is derived from the cell. FindObject() depends on this when createSlots() looks for a
    // trigger by its coordinates.
    item->id = itemIdAt(cell);
    item->itemType = numItem;
    gameItems.push_back(item);
    return item;
}

Ref<GameMapItem> WorldCubes::_CreateNewMagic(int numItem) {
    Asset<Template> original = itemTemplate(numItem);
    return original ? copy(original, zero).get<GameMapItem>() : Ref<GameMapItem>();
}

void WorldCubes::createItems(const MapFile& map) {
    gameItems.clear();
    for (const MapFile::Item& item : map.items) CreateGameItem(item.type, item.rotation, item.cell);
    for (const MapFile::Record& record : map.records) {
        // A record either brings its own item or refers to one made before. If its item can't be
        // created, the payload is skipped too.
        if (record.places && !CreateGameItem(record.item.type, record.item.rotation, record.item.cell)) continue;
        Ref<Object> taker = FindObject(record.id);
        if (!taker) continue;
        if (auto item = taker->get<GameMapItem>())
            loadRecord(*item, record.payload);
        else
            logError("no gmi " + std::to_string(taker->get<ItemPropsScript>()->itemType));
    }
    for (const MapFile::FreeObject& object : map.freeObjects) {
        // Free objects aren't entered into gameItems, so their payload is loaded at once through
        // the returned reference.
        if (auto item = _CreateNewMagic(object.type)) loadRecord(*item, object.payload);
    }
    createSlots(map);
}

void WorldCubes::createSlots(const MapFile& map) {
    for (const auto& [number, slot] : map.actionAreas) {
        CreateNewAA(slot[0], slot[1], slot[2], slot[3], slot[4], slot[5], slot[6], slot[7], slot[8], slot[9], slot[10],
                    slot[11], slot[12], slot[13], number);
    }
    for (const auto& [number, slot] : map.triggers) {
        // The slot doesn't create a trigger: it configures the one that was placed as an item in
        // that cell, and is passed over if there is none.
        Ref<Object> found = FindObject(itemIdAt({slot[0], slot[1], slot[2]}));
        if (auto trigger = found ? found->get<MapTrigger>() : nullptr)
            trigger->SetParameters(slot[0], slot[1], slot[2], slot[3], slot[4], slot[5], slot[6], slot[7], number);
    }
    // Wires come last because SetParameters() looks up their source and target by id. The stored
    // target type is one higher than the enum: 3 becomes 2, a trigger, and 0 becomes -1, which
    // matches no target.
    for (const auto& [number, slot] : map.wires)
        CreateNewWire(slot[0], slot[1], slot[2], slot[3] - 1, slot[4], slot[5], slot[6], number);
}

void WorldCubes::CreateNewAA(int x1, int y1, int z1, int x2, int y2, int z2, int type, int materialType, int status,
                             int coordState, int soundType, int prop1, int prop2, int prop3, int id) {
    // The type is an index into AAnumInShop, so it is checked before use: type 2 creates item 112.
    if (type < 0 || type >= int(std::size(AAnumInShop)))
        return logError("there is no action area of type " + std::to_string(type));
    // The area's item sits at its first corner; both corners go to SetParameters().
    auto item = CreateGameItem(AAnumInShop[type], 0, {x1, y1, z1});
    if (auto area = item ? item->get<ActionAreaScript>() : nullptr)
        guarded(*area, "SetParameters", [&] {
            area->SetParameters(x1, y1, z1, x2, y2, z2, type, materialType, status, coordState, soundType, prop1, prop2,
                                prop3, id);
        });
}

void WorldCubes::CreateNewWire(int triggerId_1, int triggerId_2, int delay, int targetType, int xt, int yt, int zt, int id) {
    Asset<Template> original = itemTemplate(wireItemNum);
    if (!original) return;
    if (auto wire = place(original, zero).get<WireScript>())
        wire->SetParameters(triggerId_1, triggerId_2, delay, targetType, xt, yt, zt, id);
}

Ref<Object> WorldCubes::FindObject(int id) const {
    return findItem(gameItems, [&](const ItemPropsScript& item) { return item.id == id; });
}
Ref<Object> WorldCubes::FindTrigger(int triggerId) const { return findNumbered<MapTrigger>(gameItems, triggerId); }
Ref<Object> WorldCubes::FindAAGO(int id) const { return findNumbered<ActionAreaScript>(gameItems, id); }

}
