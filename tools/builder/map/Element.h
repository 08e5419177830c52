#pragma once

#include "game/world/Cell.h"

#include <pugixml.hpp>

#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace tess::builder {

// Shared by the elements of a source: its text, for the numbers of lines, and words that take each other's place.
struct ElementContext {
    std::string source;
    std::vector<std::pair<std::string, std::string>> swaps;

    std::string swapped(std::string text) const;
};

// An element of a map's source. Instructions ask for its attributes by name and type. An unknown attribute is a mistake, and
// so is one that can't be read; both name the line.
class Element {
public:
    Element(pugi::xml_node node, const ElementContext& context) : node_(node), context_(&context) {}

    std::string name() const { return node_.name(); }
    int line() const;
    pugi::xml_node node() const { return node_; }
    const ElementContext& context() const { return *context_; }

    bool has(const char* attribute) const { return node_.attribute(attribute); }
    std::string text(const char* attribute) const;    // throws when it is missing
    std::string text(const char* attribute, const std::string& otherwise) const;
    int number(const char* attribute, int otherwise) const;
    bool flag(const char* attribute) const { return text(attribute, "false") == "true"; }
    Cell cell(const char* attribute) const;

    void visitChildren(const std::function<void(const Element&)>& visit) const;
    void expectNoMore(std::initializer_list<std::string_view> known) const;
    [[noreturn]] void fail(const std::string& text) const;

private:
    pugi::xml_node node_;
    const ElementContext* context_;
};

}
