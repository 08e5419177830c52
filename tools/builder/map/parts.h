#pragma once

#include "tools/builder/Recipe.h"
#include "tools/builder/map/MapPlan.h"

#include <functional>

namespace tess::builder {

// Calls visit(object, pose) for the object of a thing and for each one below it, with what their templates say. Its components are
// the children whose names begin with a capital letter.
using VisitPart = std::function<void(const pugi::xml_node& object, const Matrix4& pose)>;
void visitParts(Source& source, const MapPlan::Thing& thing, const VisitPart& visit);

// A field of a component, as text files write it.
template<class T>
T read(const pugi::xml_node& component, const char* field, T otherwise) {
    if (pugi::xml_attribute found = component.attribute(field)) fields::Text<T>::parse(otherwise, found.value());
    return otherwise;
}

// The components of a class and of those derived from it.
std::vector<pugi::xml_node> componentsOf(const pugi::xml_node& object, const char* className);

}
