#include "tools/builder/map/links.h"

#include "engine/base/FieldTypes.h"
#include "engine/navigation/NavigationLink.h"

#include <cctype>

namespace tess::builder {

namespace {

template<class T>
T read(const pugi::xml_node& node, const char* attribute, T otherwise) {
    if (pugi::xml_attribute found = node.attribute(attribute)) fields::Text<T>::parse(otherwise, found.value());
    return otherwise;
}

glm::mat4 poseOf(const pugi::xml_node& node) {
    Vector3 scale = read(node, "scale", Vector3(1));
    return glm::translate(glm::mat4(1), read(node, "position", Vector3(0))) *
           glm::mat4_cast(rotationFromAngles(read(node, "rotation", Vector3(0)))) * glm::scale(glm::mat4(1), scale);
}

bool isComponent(const pugi::xml_node& node) { return std::isupper(static_cast<unsigned char>(node.name()[0])); }

void collect(Source& source, const pugi::xml_node& object, const glm::mat4& pose, std::vector<GroundPlan::Link>& links) {
    pugi::xml_document original;
    pugi::xml_node root = object;
    if (std::string_view(object.name()) == "copy") {
        std::string text = source.read(std::string(object.attribute("of").value()) + ".xml");
        original.load_buffer(text.data(), text.size());
        root = original.document_element();
        for (pugi::xml_node part : object.children()) {
            pugi::xml_node same = isComponent(part) ? root.child(part.name()) : pugi::xml_node();
            if (!same) root.append_copy(part);
            for (pugi::xml_attribute field : part.attributes()) {
                if (!same) break;
                same.remove_attribute(field.name());
                same.append_copy(field);
            }
        }
    }
    for (pugi::xml_node part : root.children()) {
        if (std::string_view name = part.name(); name == "object" || name == "copy")
            collect(source, part, pose * poseOf(part), links);
        const Type* type = isComponent(part) ? Type::find(part.name()) : nullptr;
        if (!type || !type->isA(NavigationLink::staticType())) continue;
        auto end = [&](const char* name, Vector3 otherwise) {
            return Vector3(pose * glm::vec4(read(part, name, otherwise), 1));
        };
        links.push_back({end("from", NavigationLink::usualFrom), end("to", NavigationLink::usualTo)});
    }
}

}

std::vector<GroundPlan::Link> linksOf(Source& source, const MapPlan::Thing& thing) {
    std::vector<GroundPlan::Link> links;
    glm::mat4 pose = poseOf(thing.element.node());
    if (thing.isPlaced)
        pose = glm::translate(glm::mat4(1), thing.position) * glm::mat4_cast(rotationFromAngles({0, thing.yaw, 0}));
    collect(source, thing.element.node(), pose, links);
    return links;
}

}
