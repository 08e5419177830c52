#include "tools/builder/map/Element.h"

#include "tools/builder/Recipe.h"

#include <algorithm>
#include <sstream>

namespace tess::builder {

std::string ElementContext::swapped(std::string text) const {
    for (size_t i = 0; i < text.size(); ++i) {
        for (const auto& [first, second] : swaps) {
            bool isFirst = text.compare(i, first.size(), first) == 0;
            if (!isFirst && text.compare(i, second.size(), second) != 0) continue;
            text.replace(i, (isFirst ? first : second).size(), isFirst ? second : first);
            i += (isFirst ? second : first).size() - 1;
            break;
        }
    }
    return text;
}

int Element::line() const {
    const std::string& source = context_->source;
    auto end = source.begin() + std::min<std::ptrdiff_t>(node_.offset_debug(), std::ssize(source));
    return 1 + int(std::count(source.begin(), end, '\n'));
}

void Element::fail(const std::string& text) const { throw Mistake(line(), text); }

std::string Element::text(const char* attribute) const {
    if (!has(attribute)) fail("<" + name() + "> needs \"" + attribute + "\"");
    return context_->swapped(node_.attribute(attribute).value());
}

std::string Element::text(const char* attribute, const std::string& otherwise) const {
    return has(attribute) ? text(attribute) : otherwise;
}

int Element::number(const char* attribute, int otherwise) const {
    if (!has(attribute)) return otherwise;
    std::istringstream words(text(attribute));
    int value;
    std::string more;
    if (!(words >> value) || words >> more) fail("\"" + text(attribute) + "\" is no whole number");
    return value;
}

Cell Element::cell(const char* attribute) const {
    std::istringstream words(text(attribute));
    Cell value;
    std::string more;
    if (!(words >> value.x >> value.y >> value.z) || words >> more)
        fail("\"" + text(attribute) + "\" is no cell: those are three whole numbers");
    return value;
}

void Element::visitChildren(const std::function<void(const Element&)>& visit) const {
    for (pugi::xml_node child : node_.children()) {
        if (child.type() == pugi::node_element) visit(Element(child, *context_));
    }
}

void Element::expectNoMore(std::initializer_list<std::string_view> known) const {
    for (pugi::xml_attribute attribute : node_.attributes()) {
        if (std::find(known.begin(), known.end(), attribute.name()) == known.end())
            fail("<" + name() + "> has no \"" + attribute.name() + "\"");
    }
}

}
