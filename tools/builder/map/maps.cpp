#include "engine/graphics/MeshOnCard.h"
#include "engine/graphics/Picture.h"
#include "engine/graphics/storedMesh.h"
#include "engine/navigation/bake.h"
#include "engine/physics/CollisionMesh.h"
#include "game/world/GeometryGenerator.h"
#include "game/world/cubePhysics.h"
#include "game/world/vertexLight.h"
#include "tools/builder/Recipe.h"
#include "tools/builder/map/Furniture.h"
#include "tools/builder/map/Preview.h"
#include "tools/builder/map/checks.h"
#include "tools/builder/map/flatParts.h"
#include "tools/builder/map/lampLight.h"
#include "tools/builder/map/links.h"
#include "tools/builder/map/reach.h"
#include "tools/builder/map/sunShadows.h"

#include <pugixml.hpp>

#include <algorithm>
#include <map>
#include <set>
#include <sstream>
#include <tuple>

namespace tess::builder {

namespace {

constexpr int tilesInRow = 8;
constexpr int minimapPixels = 4;                                                     // to a cube
constexpr const char* meshNames[] = {"solid", "plain", "clear", "lava", "water"};    // by CubeMesh

// Turns a map's plan into baked files and the scene that names them.
class Baker {
public:
    Baker(Source& source, MapPlan& plan) : source_(source), plan_(plan) {}

    void bake(const Element& map);

private:
    void bakeMeshes();
    void bakeMesh(const MeshArrays& mesh, CubeMesh kind, Cell corner);
    void bakePhysics(const Element& map);
    void drawPreviews();
    void bakeMinimap();
    Asset<NavigationMap> bakeWays();
    void writeRim(std::ostream& scene) const;
    void writeHeat(std::ostream& scene) const;
    void writeScene();
    void writeWorld();
    std::string thingText(const MapPlan::Thing& thing, const std::string& name) const;

    std::string pathOf(const std::string& name) const { return source_.stem() + "/" + name; }

    Source& source_;
    MapPlan& plan_;
    GroundPlan ground_;
    std::ostringstream columns_;    // their objects
    struct CornerMesh {
        MeshArrays mesh;
        CubeMesh kind;
        Cell corner;
    };
    std::vector<CornerMesh> meshes_;    // for previews
};

void Baker::bakeMesh(const MeshArrays& mesh, CubeMesh kind, Cell corner) {
    std::string name = meshNames[int(kind)] + ("_" + std::to_string(corner.x / 16) + "_" + std::to_string(corner.z / 16));
    std::string path = pathOf(name);
    source_.writeFile(path + ".mesh", store(mesh));
    columns_ << "<object name=\"" << name << "\" layer=\"World\" position=\"" << corner.x << " 0 " << corner.z
             << "\"><MeshRenderer mesh=\"" << path << "\" material=\"" << plan_.kit.material(kind) << "\"/>";
    if (kind != CubeMesh::water) {
        source_.writeFile(path + ".collision", CollisionMesh(mesh.positions, mesh.triangles).store());
        columns_ << "<MeshCollider mesh=\"" << path << "\""
                 << (kind == CubeMesh::lava ? " isTrigger=\"true\" contactsOnly=\"true\"" : "") << "/>";
    }
    columns_ << "</object>";
    if (!plan_.previews.empty()) meshes_.push_back({mesh, kind, corner});
    if (kind == CubeMesh::water || kind == CubeMesh::lava) return;
    for (uint32_t point : mesh.triangles) ground_.triangles.push_back(mesh.positions[point] + Vector3(corner));
}

// Leaves let light through, and yet hide what is behind them. In the mesh of solid cubes they cost no draw calls of their own.
void moveOpaque(MeshArrays& clear, MeshArrays& solid, const std::map<int, int>& opaqueTiles) {
    MeshArrays rest;
    for (size_t i = 0; i + 2 < clear.triangles.size(); i += 3) {
        const uint32_t* points = &clear.triangles[i];
        const Vector2 middle =
            (clear.uvs[points[0]] + clear.uvs[points[1]] + clear.uvs[points[2]]) / 3.f * float(tilesInRow);
        const int column = int(middle.x), row = tilesInRow - 1 - int(middle.y);
        const auto other = opaqueTiles.find(row * tilesInRow + column);
        const bool isOpaque = other != opaqueTiles.end();
        MeshArrays& mesh = isOpaque ? solid : rest;
        for (int k = 0; k < 3; ++k) {
            Vector2 uv = clear.uvs[points[k]];
            if (isOpaque)
                uv += Vector2(other->second % tilesInRow - column, row - other->second / tilesInRow) / float(tilesInRow);
            mesh.triangles.push_back(uint32_t(mesh.positions.size()));
            mesh.positions.push_back(clear.positions[points[k]]);
            mesh.normals.push_back(clear.normals[points[k]]);
            mesh.uvs.push_back(uv);
        }
    }
    clear = std::move(rest);
}

void Baker::bakeMeshes() {
    std::vector<CubeLight> lights;
    for (const MapPlan::Thing& thing : plan_.things) {
        if (thing.item) lights.push_back({thing.position, thing.item->light});
    }
    CubeWorld& world = plan_.world;
    CubeSets cubes(world);
    lightInColor(world, cubes, lights, plan_.sky);
    GeometryGenerator generator(world, cubes);
    const SunShadows shadows(plan_);
    for (int x = 0; x < world.sizeX / 16; ++x) {
        for (int z = 0; z < world.sizeZ / 16; ++z) {
            auto meshes = generator.build(x, z);
            moveOpaque(meshes[size_t(CubeMesh::transparent)], meshes[size_t(CubeMesh::solid)], plan_.kit.opaqueTiles());
            for (int i = 0; i < cubeMeshCount; ++i) {
                CubeMesh kind = CubeMesh(i);
                if (meshes[size_t(i)].positions.empty()) continue;
                Cell corner(x * 16, 0, z * 16);
                if (kind != CubeMesh::lava)
                    lightMesh(meshes[size_t(i)], world, corner,
                              kind == CubeMesh::solid || kind == CubeMesh::moreSolid ? 3 : 0);
                if (kind == CubeMesh::solid || kind == CubeMesh::moreSolid) shadows.fall(meshes[size_t(i)], corner);
                bool hasTiles = kind != CubeMesh::lava && kind != CubeMesh::water;
                const MeshArrays& mesh = meshes[size_t(i)];
                bakeMesh(hasTiles ? joinTriangles(cornersInTiles(mesh, tilesInRow)) : mesh, kind, corner);
            }
        }
    }
}

// Water and glass lie over what is behind them.
void Baker::drawPreviews() {
    std::ranges::sort(
        meshes_, {}, [](const CornerMesh& one) { return one.kind == CubeMesh::water || one.kind == CubeMesh::transparent; });
    for (const Element& element : plan_.previews) {
        Preview preview(source_, plan_, element);
        for (const CornerMesh& one : meshes_) preview.add(one.mesh, one.kind, one.corner);
        preview.write();
    }
}

void Baker::bakePhysics(const Element& map) {
    std::vector<ItemPhys> items;
    for (const MapPlan::Thing& thing : plan_.things) {
        if (thing.item) items.push_back({thing.cell, thing.item->phys});
    }
    const Asset<PhysData> matter = tess::bakePhysics(plan_.world, items);
    checkReach(source_, plan_, map, *matter);
    source_.writeFile(pathOf("physics") + ".phys", matter->store());
}

// The map from above, north at the top. Higher cubes are lighter, and edges throw a shade.
void Baker::bakeMinimap() {
    const CubeWorld& world = plan_.world;
    Picture picture(world.sizeX * minimapPixels, world.sizeZ * minimapPixels);
    auto heightAt = [&](int x, int z) {
        return plan_.groundAt(std::clamp(x, 0, world.sizeX - 1), std::clamp(z, 0, world.sizeZ - 1), plan_.roof);
    };
    for (int z = 0; z < world.sizeZ; ++z) {
        for (int x = 0; x < world.sizeX; ++x) {
            int height = heightAt(x, z);
            Color color = toFloats(plan_.kit.colorOf(plan_.typeAt({x, height - 1, z})));
            for (int v = 0; v < minimapPixels; ++v) {
                for (int u = 0; u < minimapPixels; ++u) {
                    bool isShaded =
                        (u == 0 && heightAt(x - 1, z) > height) || (v == minimapPixels - 1 && heightAt(x, z + 1) > height);
                    float light = (0.72f + 0.5f * float(height) / float(world.sizeY)) * (isShaded ? 0.6f : 1);
                    picture.set(x * minimapPixels + u, z * minimapPixels + v,
                                toBytes({color.r * light, color.g * light, color.b * light, 1}));
                }
            }
        }
    }
    source_.writeFile(pathOf("minimap") + ".png", encodePng(picture));
}

// With their front sides outwards.
std::vector<Vector3> trianglesOf(const Spaces::Box& box) {
    std::vector<Vector3> triangles;
    for (int axis = 0; axis < 3; ++axis) {
        for (const float side : {-0.5f, 0.5f}) {
            Vector3 middle(0), u(0), v(0);
            middle[axis] = side;
            u[(axis + 1) % 3] = 0.5f;
            v[(axis + 2) % 3] = side;
            for (const Vector3 corner : {-u - v, u - v, u + v, -u - v, u + v, v - u})
                triangles.push_back(Vector3(box.pose * Vector4(box.center + (middle + corner) * box.size, 1)));
        }
    }
    return triangles;
}

Asset<NavigationMap> Baker::bakeWays() {
    constexpr float highestJump = 1.5f;    // metres; bots jump over lower things
    for (const Spaces::Box& box : Furniture(source_, plan_).boxes) {
        if (box.size.y > highestJump) std::ranges::copy(trianglesOf(box), std::back_inserter(ground_.triangles));
    }
    std::vector<std::pair<const MapPlan::Thing*, GroundPlan::Link>> links;
    for (const MapPlan::Thing& thing : plan_.things) {
        for (const GroundPlan::Link& link : linksOf(source_, thing)) {
            links.emplace_back(&thing, link);
            ground_.links.push_back(link);
        }
    }
    Asset<NavigationMap> ways = tess::bake(ground_);
    for (const auto& [thing, link] : links) {
        if (!ways->nearest(link.from, 0.5f) || !ways->nearest(link.to, 0.5f))
            thing->element.fail("the navigation link doesn't reach the ground at both ends");
    }
    return ways;
}

// A line of XML for a thing, with the place that the map gave it.
std::string Baker::thingText(const MapPlan::Thing& thing, const std::string& name) const {
    std::ostringstream source;
    thing.element.node().print(source, "", pugi::format_raw);
    pugi::xml_document document;
    document.load_string(thing.element.context().swapped(source.str()).c_str());
    pugi::xml_node node = document.document_element();
    auto set = [](pugi::xml_node at, const char* attribute, const std::string& value) {
        at.remove_attribute(attribute);
        at.append_attribute(attribute) = value.c_str();
    };
    if (thing.isPlaced) {
        for (const char* attribute : {"at", "to", "turn", "cubes", "into"}) node.remove_attribute(attribute);
        std::ostringstream position;
        position << thing.position.x << ' ' << thing.position.y << ' ' << thing.position.z;
        set(node, "position", position.str());
        set(node, "rotation", "0 " + std::to_string(int(thing.yaw)) + " 0");
    }
    if (!node.attribute("name")) set(node, "name", name);
    if (thing.item) {
        pugi::xml_node properties = node.child("ItemPropsScript");
        if (!properties) properties = node.append_child("ItemPropsScript");
        set(properties, "id", std::to_string(itemIdAt(thing.cell)));
        set(properties, "type", std::to_string(thing.item->number));
    }
    if (!thing.areaFields.empty()) {
        pugi::xml_node area = node.child(thing.item->area.c_str());
        if (!area) area = node.append_child(thing.item->area.c_str());
        for (const auto& [field, value] : thing.areaFields) set(area, field, std::to_string(value));
    }
    std::ostringstream text;
    node.print(text, "", pugi::format_raw);
    return text.str();
}

// Walls that avatars, monsters and vehicles can't pass, wherever a card or a blast has carried them. Shots pass.
void Baker::writeRim(std::ostream& scene) const {
    constexpr float thick = 4, height = 200;
    const Vector3 size(plan_.world.sizeX, height, plan_.world.sizeZ), middle = (size - 1.f) * 0.5f;
    scene << "<object name=\"Rim\" layer=\"Zone\">";
    for (const Vector3 side : {Vector3(1, 0, 0), Vector3(-1, 0, 0), Vector3(0, 0, 1), Vector3(0, 0, -1)}) {
        const Vector3 center = middle * Vector3(1, 0, 1) + side * (size + thick) * 0.5f;
        const Vector3 wall = glm::mix(size + 2 * thick, Vector3(thick), glm::abs(side));
        scene << "<BoxCollider center=\"" << center.x << ' ' << center.y << ' ' << center.z << "\" size=\"" << wall.x << ' '
              << wall.y << ' ' << wall.z << "\"/>";
    }
    scene << "</object>";
}

// Lava burns everybody in it. Its cells are joined to boxes, as long and then as wide as possible.
void Baker::writeHeat(std::ostream& scene) const {
    constexpr float shore =
        0.1f;    // metres below the surface; the heat ends there, so that it spares those who walk beside lava
    const CubeWorld& world = plan_.world;
    std::set<std::tuple<int, int, int>> left;
    for (int y = 0; y < world.sizeY; ++y) {
        for (int z = 0; z < world.sizeZ; ++z) {
            for (int x = 0; x < world.sizeX; ++x) {
                if ((*world.kinds)[world.grid.get(x, y, z)].drawType == CubeDrawTypes::lava) left.emplace(y, z, x);
            }
        }
    }
    if (left.empty()) return;
    scene
        << R"(<object name="Heat" layer="Zone"><GasDamageScript delay="0.5" damage="8" weaponType="-7" team="-2" notDestroy="true"/>)";
    while (!left.empty()) {
        const auto [y, z, x] = *left.begin();
        int length = 0, width = 0;
        while (left.erase({y, z, x + length})) ++length;
        auto rowIsLeft = [&](int row) {
            int count = 0;
            while (count < length && left.contains({y, row, x + count})) ++count;
            return count == length;
        };
        for (width = 1; rowIsLeft(z + width); ++width) {
            for (int i = 0; i < length; ++i) left.erase({y, z + width, x + i});
        }
        scene << "<BoxCollider isTrigger=\"true\" center=\"" << float(x) + float(length - 1) / 2 << ' '
              << float(y) - shore / 2 << ' ' << float(z) + float(width - 1) / 2 << "\" size=\"" << length << ' ' << 1 - shore
              << ' ' << width << "\"/>";
    }
    scene << "</object>";
}

void Baker::writeScene() {
    // Everything stands in the line where its source has it, so messages about the scene lead there.
    std::multimap<int, std::string> lines;
    std::string items;
    bool hasCamera = false;
    for (const MapPlan::Thing& thing : plan_.things) {
        std::string name = thing.element.text("tag", thing.element.name() == "copy" ? thing.element.text("of") : "Thing");
        if (thing.item) {
            name = name.substr(name.rfind('/') + 1) + "_" + std::to_string(itemIdAt(thing.cell));
            items += " #" + thing.element.text("name", name);
        }
        hasCamera |= thing.element.text("name", "") == "BattleCamera";
        lines.emplace(thing.element.line(), thingText(thing, name));
    }

    const CubeWorld& world = plan_.world;
    Vector2 center = Vector2(world.sizeX, world.sizeZ) * float(minimapPixels) / 2.f;
    std::ostringstream scene;
    scene << "<scene><object name=\"World\"><WorldHolderScript sizeX=\"" << world.sizeX << "\" sizeY=\"" << world.sizeY
          << "\" sizeZ=\"" << world.sizeZ << "\" ASS=\"blocks/kit\" physAreas=\"" << pathOf("physics") << "\" gameItems=\""
          << items << "\"" << (hasCamera ? " battleCameraPos=\"#BattleCamera\"" : "") << "><minimap tx=\""
          << pathOf("minimap") << "\" center=\"" << center.x << " " << center.y << "\" mapscale=\"" << minimapPixels << " "
          << minimapPixels << "\"/></WorldHolderScript><NavigationMesh map=\"" << pathOf("ways") << "\"/>" << columns_.str()
          << "</object>";
    writeRim(scene);
    writeHeat(scene);
    int line = 1;
    for (const auto& [wanted, text] : lines) {
        for (; line < wanted; ++line) scene << '\n';
        scene << text;
    }
    scene << "\n</scene>\n";
    std::string text = scene.str();
    source_.write("scene", Bytes(text.begin(), text.end()));
}

void Baker::bake(const Element& map) {
    checkCubes(plan_, map);
    checkThings(plan_, map);
    bakeMeshes();
    drawPreviews();
    bakePhysics(map);
    bakeMinimap();
    Asset<NavigationMap> ways = bakeWays();
    checkWays(plan_, *ways);
    source_.writeFile(pathOf("ways") + ".navigation", ways->stored());
    writeScene();
}

void buildMap(Source& source) {
    ElementContext context{source.text(), {}};
    pugi::xml_document document;
    auto result =
        document.load_buffer(context.source.data(), context.source.size(), pugi::parse_default | pugi::parse_trim_pcdata);
    Element map(document.document_element(), context);
    if (!result) {
        auto end = context.source.begin() + result.offset;
        throw Mistake(1 + int(std::count(context.source.begin(), end, '\n')), result.description());
    }
    Kit kit(source, "blocks/kit");
    MapPlan plan(map, kit);
    Baker(source, plan).bake(map);
}
const Recipe maps("map", buildMap);

}

}
