#include "engine/base/xml.h"

#include <pugixml.hpp>

#include <stdexcept>

namespace tess {

std::vector<std::string> xmlTexts(std::string_view document, std::string_view element) {
    struct Walker : pugi::xml_tree_walker {
        std::string_view wanted;
        std::vector<std::string> texts;
        bool for_each(pugi::xml_node& node) override {
            if (node.name() == wanted) texts.push_back(node.text().get());
            return true;
        }
    } walker;
    walker.wanted = element;
    pugi::xml_document tree;
    if (auto result = tree.load_buffer(document.data(), document.size()); !result)
        throw std::runtime_error(std::string("no XML: ") + result.description() + " at byte " +
                                 std::to_string(result.offset));
    tree.traverse(walker);
    return std::move(walker.texts);
}

}
