#include "engine/scene/Template.h"

#include "engine/scene/World.h"

namespace tess {

void Template::describe(Describe<Template>&) {}

Object& Template::root() const {
    if (!root_) throw std::logic_error("the template " + path() + " is empty");
    return *root_;
}

namespace {

struct Copied {
    Component* from;
    Component* to;
};

std::unique_ptr<Object> copyTree(const Object& original, std::vector<std::pair<const Referable*, Referable*>>& pairs,
                                 std::vector<Copied>& components) {
    auto copy = std::make_unique<Object>(original.name());
    copy->setTag(original.tag());
    copy->setLayer(original.layer());
    copy->setActive(original.isSwitchedOn());
    copy->setMadeFrom(original.madeFrom());
    const Transform& pose = original.transform();
    copy->transform().setLocalPosition(pose.localPosition());
    copy->transform().setLocalRotation(pose.localRotation());
    copy->transform().setLocalScale(pose.localScale());
    pairs.emplace_back(&original, copy.get());
    for (Component* component : original.components()) {
        Component& twin = copy->add(component->type());
        twin.setEnabled(component->isEnabled());
        components.push_back({component, &twin});
        pairs.emplace_back(component, &twin);
    }
    for (const Object* child : original.children()) {
        if (!child->markedForRemoval()) copy->adopt(copyTree(*child, pairs, components));
    }
    return copy;
}

}

std::unique_ptr<Object> duplicate(const Object& original) {
    std::vector<std::pair<const Referable*, Referable*>> pairs;
    std::vector<Copied> components;
    auto copy = copyTree(original, pairs, components);
    Copies copies;
    for (const auto& [from, to] : components) {
        for (const Field* field : from->type().fields()) {
            OpenField source(*field, static_cast<Referable*>(from), false);
            OpenField target(*field, static_cast<Referable*>(to), true);
            field->type.copy(target.value, source.value);
            if (!field->type.hasLinks()) continue;
            if (copies.empty()) {
                for (const auto& [old, twin] : pairs) copies.emplace(const_cast<Referable*>(old), twin);
            }
            field->type.relink(target.value, copies);
        }
    }
    return copy;
}

namespace {

std::unique_ptr<Object> namedDuplicate(const Object& original) {
    auto tree = duplicate(original);
    tree->setName(original.name() + "(copy)");
    return tree;
}

}

Object& copy(const Object& original, Vector3 position, Quaternion rotation) {
    auto tree = namedDuplicate(original);
    tree->transform().setLocalPosition(position);
    tree->transform().setLocalRotation(rotation);
    return world().place(std::move(tree));
}

Object& copy(const Object& original, Object& parent) {
    auto tree = namedDuplicate(original);
    tree->transform().setLocalPosition(zero);
    tree->transform().setLocalRotation(noRotation);
    tree->transform().setLocalScale(one);
    tree->setLayer(parent.layer());
    tree->enterLayer(parent.layer());
    return parent.adopt(std::move(tree));
}

Object& copy(const Asset<Template>& original, Vector3 position, Quaternion rotation) {
    return copy(original->root(), position, rotation);
}

Object& copy(const Asset<Template>& original, Object& parent) { return copy(original->root(), parent); }

}
