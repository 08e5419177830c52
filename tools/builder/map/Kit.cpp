#include "tools/builder/map/Kit.h"

#include "game/world/ActionAreaScript.h"
#include "game/world/Side.h"
#include "tools/builder/Recipe.h"

#include <pugixml.hpp>

#include <algorithm>
#include <sstream>

namespace tess::builder {

namespace {

pugi::xml_document read(Source& source, const std::string& path) {
    pugi::xml_document document;
    std::string text = source.read(path + ".xml");
    if (!document.load_buffer(text.data(), text.size())) throw Mistake(0, path + ".xml is no XML");
    return document;
}

Color colorIn(const pugi::xml_attribute& attribute) {
    Color color{0, 0, 0, 1};
    if (attribute) fields::Text<Color>::parse(color, attribute.value());
    return color;
}

}

Kit::Kit(Source& source, const std::string& path) {
    pugi::xml_document document = read(source, path);
    pugi::xml_node root = document.document_element();
    std::istringstream materials(root.attribute("cubesMat").value());
    for (std::string material; materials >> material;) materials_.push_back(material);
    water_ = root.attribute("waterAnimMat").value();
    lava_ = root.attribute("lavaMat").value();
    for (pugi::xml_node cube : root.children("cube")) {
        int number = cube.attribute("number").as_int();
        types_[size_t(number)] = {0, cube.attribute("tile").as_int(), cube.attribute("atlas").as_int()};
        cubes_[cube.attribute("name").value()] = number;
    }
    for (pugi::xml_node item : root.children("item"))
        readItem(source, item.attribute("number").as_int(), item.attribute("template").value());
    kinds_ = std::make_shared<const CubeKinds>(types_);
    for (size_t i = 0; i < std::size(tileColors_) && i < materials_.size(); ++i) readTiles(source, i);
}

void Kit::readItem(Source& source, int number, const std::string& path) {
    pugi::xml_document document = read(source, path);
    pugi::xml_node properties = document.document_element().child("ItemPropsScript");
    int phys = fields::parseEnum(properties.attribute("phys").as_string("air"), enumNames(CubePhys()));
    Item& item = items_[path] = {number, CubePhys(phys), colorIn(properties.attribute("lightColor"))};
    for (const pugi::xpath_node& tag : document.select_nodes("//@tag")) item.tags.push_back(tag.attribute().value());
    for (pugi::xml_node part : document.document_element().children()) {
        const Type* type = Type::find(part.name());
        if (type && type->isA(ActionAreaScript::staticType())) item.area = part.name();
    }
}

void Kit::readTiles(Source& source, size_t atlas) {
    pugi::xml_document tiles = read(source, read(source, materials_[atlas]).document_element().attribute("texture").value());
    for (pugi::xml_node paint : tiles.document_element().children("paint")) {
        tileColors_[atlas].push_back(toBytes(colorIn(paint.attribute("color"))));
        tileNames_[atlas].push_back(paint.attribute("name").value());
    }
}

std::map<int, int> Kit::opaqueTiles() const {
    std::map<int, int> tiles;
    const std::vector<std::string>&solid = tileNames_[0], &clear = tileNames_[1];
    for (size_t i = 0; i < clear.size(); ++i) {
        auto same = std::ranges::find(solid, clear[i]);
        if (same != solid.end()) tiles[int(i)] = int(same - solid.begin());
    }
    return tiles;
}

int Kit::cube(const std::string& name) const {
    auto found = cubes_.find(name);
    return found == cubes_.end() ? -1 : found->second;
}

std::string Kit::cubeName(int type) const {
    for (const auto& [name, number] : cubes_) {
        if (number == type) return name;
    }
    return std::to_string(type);
}

Color32 Kit::colorOf(int type) const {
    const CubeKinds::Kind& kind = (*kinds_)[type];
    if (kind.mesh == CubeMesh::water) return {63, 143, 208, 255};
    if (kind.mesh == CubeMesh::lava) return {216, 60, 20, 255};
    if (kind.mesh == CubeMesh::none) return {0, 0, 0, 255};
    const auto& colors = tileColors_[kind.mesh == CubeMesh::solid ? 0 : kind.mesh == CubeMesh::transparent ? 1 : 2];
    size_t tile = kind.tiles[Side::top];
    return tile < colors.size() ? colors[tile] : Color32{};
}

std::string Kit::material(CubeMesh mesh) const {
    switch (mesh) {
    case CubeMesh::water: return water_;
    case CubeMesh::lava: return lava_;
    case CubeMesh::transparent: return materials_.at(1);
    case CubeMesh::moreSolid: return materials_.at(2);
    default: return materials_.at(0);
    }
}

std::optional<Kit::Item> Kit::item(const std::string& path) const {
    auto found = items_.find(path);
    return found == items_.end() ? std::nullopt : std::optional(found->second);
}

}
