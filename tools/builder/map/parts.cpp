#include "tools/builder/map/parts.h"

#include "engine/base/FieldTypes.h"
#include "engine/base/Type.h"

#include <cctype>
#include <string_view>

namespace tess::builder {

namespace {

Matrix4 poseOf(const pugi::xml_node& node) {
    const Vector3 scale = read(node, "scale", Vector3(1));
    return glm::translate(Matrix4(1), read(node, "position", Vector3(0))) *
           glm::mat4_cast(rotationFromAngles(read(node, "rotation", Vector3(0)))) * glm::scale(Matrix4(1), scale);
}

bool isComponent(const pugi::xml_node& node) { return std::isupper(static_cast<unsigned char>(node.name()[0])); }

void visit(Source& source, const pugi::xml_node& object, const Matrix4& pose, const VisitPart& visitor) {
    pugi::xml_document original;
    pugi::xml_node root = object;
    if (std::string_view(object.name()) == "copy") {
        const std::string text = source.read(std::string(object.attribute("of").value()) + ".xml");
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
    visitor(root, pose);
    for (pugi::xml_node part : root.children()) {
        if (std::string_view name = part.name(); name == "object" || name == "copy")
            visit(source, part, pose * poseOf(part), visitor);
    }
}

}

void visitParts(Source& source, const MapPlan::Thing& thing, const VisitPart& visitor) {
    Matrix4 pose = poseOf(thing.element.node());
    if (thing.isPlaced)
        pose = glm::translate(Matrix4(1), thing.position) * glm::mat4_cast(rotationFromAngles({0, thing.yaw, 0}));
    visit(source, thing.element.node(), pose, visitor);
}

std::vector<pugi::xml_node> componentsOf(const pugi::xml_node& object, const char* className) {
    std::vector<pugi::xml_node> found;
    const Type* wanted = Type::find(className);
    for (const pugi::xml_node& part : object.children()) {
        const Type* type = isComponent(part) ? Type::find(part.name()) : nullptr;
        if (type && wanted && type->isA(*wanted)) found.push_back(part);
    }
    return found;
}

}
