/*
 * Builds maps in a test scene and looks at what stands there afterwards: columns of cubes, items,
 * triggers, areas, wires, light and physics. WorldHolderScript takes the map bytes and a kit from
 * makeKit; the cubes and the lookups of triggers go through the shared CubeGen::WCS. Further tests
 * cover failed loading, questions about cells, and the shared pointers Tess::WHS and CubeGen::ASS
 * as scenes come and go.
 */
#include "engine/base/compress.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/physics/MeshCollider.h"
#include "game/core/Tess.h"
#include "game/world/ActionAreaScript.h"
#include "game/world/BlockScript.h"
#include "game/world/CubeGen.h"
#include "game/world/WireScript.h"
#include "game/world/WorldCubes.h"
#include "game/world/WorldHolderScript.h"
#include "tests/scene/SceneTest.h"
#include "tests/world/WorldTest.h"

namespace tess {

namespace {

template<class... Components>
Asset<Template> templateOf(const char* name) {
    // The components are added in the order of the template arguments, and the template takes
    // ownership of the root.
    auto root = std::make_unique<Object>(name);
    (root->add<Components>(), ...);
    return make<Template>(std::move(root));
}

// Looks for its neighbours while it is loaded.
class Neighbour : public GameMapItem {
    COMPONENT(Neighbour, GameMapItem)

public:
    // Takes one byte as the id of another item. This works just when CubeGen::WCS is already set
    // and the other item stands while records are being loaded.
    void LoadMap(TessStream& stream) override { found = CubeGen::WCS->FindObject(stream.ReadByte()); }
    Ref<Object> found;
};
void Neighbour::describe(Describe<Neighbour>&) {}

// Numbers of items in the kit of makeKit, but for missing, which is left out there on purpose.
constexpr int torch = 3, trigger = 4, missing = 5, ladder = 6, neighbour = 7, area = 110, wire = 116;

Asset<CubeGenAssets> makeKit() {
    auto kit = make<CubeGenAssets>();
    auto material = make<Material>();
    kit->cubesMat = {material, material, material};
    kit->waterAnimMat = material;
    // Lava gets a material of its own, so a test can tell whether building a map changed the
    // shared asset.
    kit->lavaMat = make<Material>();
    kit->setCubes({{1, "stone", 3, 0}, {64, "glass", 0, 1}, {128, "water", 0, 0}, {129, "lava", 0, -2}});
    auto torches = templateOf<ItemPropsScript>("Torch"), ladders = templateOf<ItemPropsScript>("Ladder");
    torches->root().get<ItemPropsScript>()->lightColor = {1, 0, 0, 1};
    ladders->root().get<ItemPropsScript>()->phys = CubePhys::ledder;
    kit->setItems({{torch, torches},
                   {trigger, templateOf<ItemPropsScript, MapTrigger>("Trigger")},
                   {ladder, ladders},
                   {neighbour, templateOf<ItemPropsScript, Neighbour>("Neighbour")},
                   {area, templateOf<ItemPropsScript, ActionAreaScript>("Area")},
                   {wire, templateOf<WireScript>("Wire")}});
    auto column = templateOf<BlockScript>("Column");
    auto block = column->root().get<BlockScript>();
    block->solidMeshObjTemplate = block->transSolidMeshObjTemplate = templateOf<MeshRenderer, MeshCollider>("Cubes");
    block->waterMeshObjTemplate = templateOf<MeshRenderer>("Water");
    kit->blockTemplate = column;
    return kit;
}

}

class WorldHolderTest : public SceneTest {
protected:
    // The kit is assigned before a frame runs or a map is built, as both use it.
    WorldHolderScript& holder(std::string name = "Map") {
        WorldHolderScript& holder = object(std::move(name)).add<WorldHolderScript>();
        holder.ASS = makeKit();
        return holder;
    }
};

// The map is two columns of 16 by 16 cells side by side. The floor runs through both, while glass,
// lava and water stand in the second, so the numbers of their meshes differ.
TEST_F(WorldHolderTest, buildsTheWorldOfAMap) {
    MapFile map = emptyMap(32, 16, 16);
    for (int x = 0; x < 32; ++x) {
        for (int z = 0; z < 16; ++z) map.world.grid.set(x, 2, z, 1);
    }
    map.world.grid.set(20, 3, 5, 64);
    map.world.grid.set(20, 4, 5, 129);
    map.world.grid.set(22, 3, 5, 128, 7);
    map.world.grid.set(5, 5, 5, 155 + torch);
    map.records.push_back({0, true, {missing, 0, {5, 5, 5}}, Bytes(9, 1)});    // must not reach the torch
    map.records.push_back({0, true, {trigger, 2, {7, 3, 5}}, {7, 3, 5, 1, 2, 3, 4, 5, 42}});
    map.records.push_back({0, true, {trigger, 0, {8, 3, 5}}, {8}});    // cut off, and no harm to the others
    // The cell (9, 0, 0) has the id 9, which is the byte that the neighbour below looks for.
    map.records.push_back({0, true, {torch, 0, {9, 0, 0}}, {}});
    map.records.push_back({0, true, {neighbour, 0, {9, 3, 5}}, {9}});

    WorldHolderScript& scene = holder();
    scene.BuildWorld(writeMap(map));
    EXPECT_EQ(Cell(scene.sizeX, scene.sizeY, scene.sizeZ), Cell(32, 16, 16));
    // One torch from its cube and four items from records: two triggers, a torch and the
    // neighbour. The record of the missing type makes none, and the cut trigger still stands.
    ASSERT_EQ(scene.gameItems.size(), 5u);
    EXPECT_EQ(scene.gameItems[4]->get<Neighbour>()->found, scene.FindItem(9));
    // 42 is the last byte of the payload, so it is found just if the record was read to its end.
    auto switched = CubeGen::WCS->FindTrigger(42);
    ASSERT_TRUE(switched);
    EXPECT_EQ(switched, scene.FindItem(itemIdAt({7, 3, 5})));
    // Rotation 2 makes the trigger look along -x; the turn is computed in floats, hence the
    // tolerance.
    EXPECT_LT(glm::distance(switched->transform().forward(), -right), 1e-5f);
    EXPECT_EQ(switched->get<MapTrigger>()->delayTime, 3);

    auto columns = CubeGen::WCS->object().getAllBelow<BlockScript>();
    ASSERT_EQ(columns.size(), 2u);
    EXPECT_EQ(columns[0]->object().children().size(), 1u);
    // One object each for the solid cubes, the glass, the water and the lava. The first column has
    // just its floor.
    EXPECT_EQ(columns[1]->object().children().size(), 4u);
    EXPECT_EQ(columns[1]->transform().position(), Vector3(16, 0, 0));
    auto lava = columns[1]->object().find("lava");
    ASSERT_TRUE(lava);
    EXPECT_TRUE(lava->get<MeshCollider>()->isTrigger());
    // Lava has no light in its vertices, in contrast to the floor below.
    EXPECT_TRUE(lava->get<MeshRenderer>()->mesh->colors().empty());
    EXPECT_EQ(scene.ASS->lavaMat->color, Color(1)) << "other maps show the same material";
    const Mesh& floor = *columns[0]->object().child(0).get<MeshRenderer>()->mesh;
    EXPECT_EQ(floor.colors().size(), floor.positions().size());
    // The collider shares the mesh that is drawn and has no copy of its own.
    EXPECT_EQ(columns[0]->object().child(0).get<MeshCollider>()->mesh().get(), &floor);
    // The red torch lights its own cell with the full 240.
    EXPECT_EQ(CubeGen::WCS->lightR.get(5, 5, 5), 240);

    // The cubes again: their columns replace the old ones, the items stay.
    map.world.grid = CubeGrid(32, 16, 16);
    map.world.grid.set(3, 3, 3, 1);
    CubeGen::WCS->LoadWorldCubes(writeMap(map));
    // Destroyed columns are gone after a frame; before it they could still be counted.
    frame();
    // The second half of the new grid is empty and gets no column.
    EXPECT_EQ(CubeGen::WCS->object().getAllBelow<BlockScript>(true).size(), 1u);
    EXPECT_EQ(CubeGen::WCS->gameItems.size(), 5u);
    // The new grid has no torch cube, so this light comes from the torch item that stayed.
    EXPECT_EQ(CubeGen::WCS->lightR.get(5, 5, 5), 240);
}

// A failed build must leave the scene as it was, whether reading fails or building breaks off
// halfway. The size and the door stand for the state before.
TEST_F(WorldHolderTest, badBytesChangeNothing) {
    WorldHolderScript& scene = holder();
    scene.sizeX = 64;
    scene.gameItems = {object("Door").add<ItemPropsScript>()};
    Bytes cut = writeMap(emptyMap(32, 16, 32));
    cut.pop_back();
    MapFile late = emptyMap(16, 16, 16);    // its cubes can't be shown, which turns out when its items stand
    late.world.grid.set(5, 5, 5, 155 + torch);
    late.world.grid.set(6, 5, 5, 1);
    // Without this template the columns can't be made, so the last map fails though its bytes are
    // good.
    scene.ASS->blockTemplate = nullptr;
    for (const Bytes& bytes : {Bytes{}, Bytes{1, 2, 3}, cut, writeMap(late)}) EXPECT_ANY_THROW(scene.BuildWorld(bytes));
    // Lets pending destruction happen, so that leftovers of the failed builds, or a door removed
    // by mistake, would show.
    frame();
    EXPECT_EQ(scene.sizeX, 64);
    ASSERT_EQ(scene.gameItems.size(), 1u);
    EXPECT_TRUE(scene.gameItems[0]);
    EXPECT_FALSE(CubeGen::WCS);
    EXPECT_FALSE(world.find("WorldCubes"));
}

TEST_F(WorldHolderTest, placesAreaAndWiresOfOldMaps) {
    constexpr size_t pixels = 1024 * 1024, tables = pixels * 3 / 2;
    Bytes bytes(pixels * 4);
    // The cell (4, 5, 6) in the order x, z, y. Type 159 stands for the trigger item, and the
    // trigger slot below names the same cell in its first three bytes.
    bytes[4 + 128 * (6 + 128 * 5)] = 155 + trigger;
    auto put = [&](size_t at, Bytes slot) { std::copy(slot.begin(), slot.end(), &bytes[at]); };
    put(tables + 30 * 2, {1, 2, 3, 4, 5, 6, 0, 7, 1, 255, 9, 10, 11, 12});
    put(tables + 30 * 3, {1, 2, 3, 4, 5, 6, 99});    // no such type
    put(tables + 30'720 + 15 * 300, {4, 5, 6, 1, 0, 8, 2, 3});
    // The number of the trigger takes two bytes, low one first: 44 + 256 * 1 = 300. The next byte,
    // 5, is the number of the target.
    put(tables + 46'080, {300 & 255, 300 >> 8, 5, 2, 1, 2, 3});

    WorldHolderScript& scene = holder();
    scene.BuildWorld(deflate(bytes));
    // The trigger and area 2. The area of type 99 is skipped, and the wire has no ItemPropsScript
    // to be listed by.
    EXPECT_EQ(scene.gameItems.size(), 2u);
    auto door = scene.FindAA(2);
    ASSERT_TRUE(door);
    EXPECT_EQ(door->get<ActionAreaScript>()->coordState, 1);
    EXPECT_EQ(CubeGen::WCS->FindTrigger(300), scene.FindItem(itemIdAt({4, 5, 6})));
    auto wires = world.all<WireScript>();
    ASSERT_EQ(wires.size(), 1u);
    EXPECT_EQ(wires[0]->targetType, TriggerTargetType::AA);
    EXPECT_FALSE(wires[0]->targetObj) << "the map has no area of that number";
    // The wire hangs on its trigger even though it leads to nothing.
    EXPECT_EQ(CubeGen::WCS->FindTrigger(300)->get<MapTrigger>()->wires, wires);
}

TEST_F(WorldHolderTest, answersAboutTheMap) {
    WorldHolderScript& scene = holder();
    scene.physAreas = make<PhysData>();
    scene.physAreas->set({0, 2, 2}, CubePhys::water);
    scene.physAreas->set({0, 0, 0}, CubePhys::ice);
    // Positions are rounded to the nearest cell and halves to the even one: 0.5 gives 0, 1.5 gives
    // 2 and 2.5 gives 2. So -0.5 below gives 0, not -1.
    EXPECT_EQ(scene.GetCubePhysType({0.5f, 1.5f, 2.5f}), CubePhys::water);
    EXPECT_EQ(scene.GetCubePhysType({-0.5f, 0, 0}), CubePhys::ice);
    EXPECT_EQ(scene.GetCubePhysType({99, 0, 0}), CubePhys::air);

    Object &gone = object("Gone"), &door = object("Door");
    // Two items share the id 7. The first in the list is found, and once it is destroyed the
    // second takes its place.
    for (Object* item : {&gone, &door}) {
        item->add<ItemPropsScript>().id = 7;
        scene.gameItems.push_back(item->get<ItemPropsScript>());
    }
    scene.gameItems.push_back(object("Without a number").add<ItemPropsScript>());
    scene.gameItems.back()->id = -1;
    EXPECT_EQ(scene.FindItem(7), Ref<Object>(gone));
    destroy(gone);
    frame();
    EXPECT_EQ(scene.FindItem(7), Ref<Object>(door));
    EXPECT_FALSE(scene.FindItem(8));
    // An id of -1 means no number, so it finds nothing even though an item carries it.
    EXPECT_FALSE(scene.FindItem(-1));
}

TEST_F(WorldHolderTest, numbersItsPlacesInTheirOrderAndLeavesWithItsScene) {
    for (int i = 0; i < 3; ++i) {
        Object& place = object("Spawn");
        place.add<MonsterRespawnScript>();
        place.transform().setPosition({static_cast<float>(i) + 0.5f, 3.5f, -0.5f});
    }
    WorldHolderScript& first = holder("First");
    frame();
    ASSERT_EQ(first.monsterRespawnS.size(), 3u);
    // x = 1.5 and x = 2.5 both round to 2, y = 3.5 to 4 and z = -0.5 to 0. Two places share this
    // cell, and the lower index 1 is the answer.
    EXPECT_EQ(first.GetMonsterRespawnId(2, 4, 0), 1);
    EXPECT_EQ(first.monsterLastDieTime.size(), 3u);
    EXPECT_EQ(first.transportLastDieTime.size(), 1024u);
    EXPECT_EQ(CubeGen::ASS, first.ASS);

    WorldHolderScript& second = holder("Second");
    // The older scene leaves while the newer one is current. It may clear the shared pointers just
    // when they are still its own.
    destroy(first.object());
    frame();
    EXPECT_EQ(Tess::WHS, Ref<WorldHolderScript>(second));
    EXPECT_EQ(CubeGen::ASS, second.ASS);
    destroy(second.object());
    frame();
    EXPECT_FALSE(Tess::WHS);
    EXPECT_FALSE(CubeGen::ASS);
}

TEST_F(WorldHolderTest, keepsDevicesAwayFromProtectedPlaces) {
    WorldHolderScript& scene = holder();
    object("base").setTag("RespawnRed");
    // Fewer than 5 units from an object with the given tag is refused, while exactly 5 is allowed.
    // Other tags don't count, and without a tag there is no limit.
    EXPECT_FALSE(scene.canMount({4.99f, 0, 0}, "RespawnRed"));
    EXPECT_TRUE(scene.canMount({5, 0, 0}, "RespawnRed"));
    EXPECT_TRUE(scene.canMount({0, 0, 0}, "RespawnBlue"));
    EXPECT_TRUE(scene.canMount({0, 0, 0}, {}));
}

// A scene that is only edited is in no world.
TEST_F(WorldHolderTest, preparesThePhysicsOfAnEditedScene) {
    // The root is made directly and not through object(), so no frame runs for it.
    Object root("Scene");
    WorldHolderScript& scene = root.add<WorldHolderScript>();
    // The shared kit is set by hand here and taken back at the end, since the static pointer would
    // outlast the test.
    scene.ASS = CubeGen::ASS = makeKit();
    WorldCubes& cubes = root.addChild("Items").add<WorldCubes>();
    ItemPropsScript& item = cubes.object().addChild("Ladder").add<ItemPropsScript>();
    item.id = itemIdAt({3, 3, 3});
    item.phys = CubePhys::ledder;
    MapFile map = emptyMap(16, 16, 16);
    map.world.grid.set(5, 9, 5, 128, 7);
    // The position of the ladder was not set, so its cell (3, 3, 3) can come just from its id.
    cubes.LoadWorldPhys(writeMap(map));
    EXPECT_EQ(scene.gameItems.size(), 1u);
    EXPECT_EQ(scene.physAreas->get({3, 3, 3}), CubePhys::ledder);
    // The water at y = 9 has fallen to the bottom of the map.
    EXPECT_EQ(scene.physAreas->get({5, 0, 5}), CubePhys::water);

    // Now the position counts and not the id, which still names the old cell: 4.5 rounds to the
    // even 4.
    item.transform().setLocalPosition({4.5f, 3, 3});
    cubes.Rephys();
    EXPECT_EQ(scene.physAreas->get({4, 3, 3}), CubePhys::ledder);
    CubeGen::ASS = nullptr;
}

}
