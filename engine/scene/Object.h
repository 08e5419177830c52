#pragma once

#include "engine/scene/Component.h"
#include "engine/scene/Transform.h"

#include <functional>
#include <span>
#include <string>
#include <vector>

namespace tess {

class Scene;
class Template;

enum class Reparent { keepWorldPose, resetPose };    // resetPose: local zero, no rotation, scale 1

// A thing of a scene, with a place, a parent, children and components. Objects outside of a scene (templates, scenes that
// are only edited) are data: none of their handlers run.
class Object final : public Referable {
public:
    explicit Object(std::string name = "");
    ~Object() override;

    const std::string& name() const { return name_; }
    void setName(std::string name) { name_ = std::move(name); }
    Name tag() const { return tag_; }
    void setTag(Name tag);
    int layer() const { return layer_; }
    void setLayer(int layer);
    void setLayerOfAll(int layer);    // with everything below
    void enterLayer(int layer);       // only what has none of its own
    std::string path() const;         // "Room/Door"

    Transform& transform() { return transform_; }
    const Transform& transform() const { return transform_; }

    // The own flag, and whether it and those of all ancestors are on. Switching is synchronous: the handlers of the
    // whole subtree have run on return.
    bool isSwitchedOn() const { return on_; }
    bool isActive() const { return active_ && scene_; }
    void setActive(bool on);

    // Hierarchy
    Object* parent() const { return parent_; }
    Object& root();
    const std::vector<Object*>& children() const { return children_; }
    Object& child(size_t index) const;
    size_t livingChildCount() const;                                            // without those marked for removal
    void setParent(Object* parent, Reparent pose = Reparent::keepWorldPose);    // none: top level of the scene
    size_t siblingIndex() const;
    void setSiblingIndex(size_t index);
    bool isBelow(const Object& ancestor) const;    // or that one itself
    Scene* scene() const { return scene_; }

    // A new object below this one; below a living one it is alive on return.
    Object& addChild(std::string name);
    // Takes over a tree that is in no scene.
    Object& adopt(std::unique_ptr<Object> tree);

    // Components
    const std::vector<Component*>& components() const { return components_; }
    template<class T>
    T& add() {
        return static_cast<T&>(add(T::staticType()));
    }
    Component& add(const Type& type);
    template<class T>
    Ref<T> get() const;
    template<class T>
    std::vector<Ref<T>> getAll() const;
    template<class T>
    Ref<T> getInParents() const;    // the own object first
    template<class T>
    Ref<T> getBelow(bool inactive = false) const;    // the own object first, depth first
    template<class T>
    std::vector<Ref<T>> getAllBelow(bool inactive = false) const;

    // Look-ups; inactive objects included
    Ref<Object> find(std::string_view path) const;    // child "a", or "a/b"
    Ref<Object> findBelow(std::string_view name);     // depth first, the own object included
    Ref<Object> findBelowOnLayer(int layer);
    void visit(const std::function<bool(Object&)>& visitor);    // depth first; false skips what is below

    // Messages: to every component here that has the method, disabled ones too. All have run on return.
    bool send(Name method) { return sendTo(method, {}); }
    bool send(Name method, const Value& value) { return sendTo(method, {&value, 1}); }
    bool sendTo(Name method, std::span<const Value> arguments);
    void sendRequired(Name method, const Value& value = {});    // logs an error when nobody takes it
    void sendUp(Name method, const Value& value = {});
    void sendDown(Name method, const Value& value = {});    // to the active ones below, too

    // Runs created and first-frame handlers again, for copies that come out of a pool.
    void renew();

    bool markedForRemoval() const { return doomed_; }

    Asset<Template> madeFrom() const;    // what it is a copy of, for files that are written back
    void setMadeFrom(const Asset<Template>& source);

private:
    friend class World;
    friend class Scene;
    friend class Transform;

    std::vector<Object*>& siblings() const;
    void refreshActive(bool entering = false);
    void collectSwitched(bool parentActive, bool entering, std::vector<Component*>& switched);
    template<class T>
    static Ref<T> match(Component& component);

    std::string name_;
    Name tag_;
    Transform transform_;
    Object* parent_ = nullptr;
    Scene* scene_ = nullptr;
    std::vector<Object*> children_;
    std::vector<Component*> components_;
    Asset<Resource> madeFrom_;
    uint64_t serial_ = 0;
    uint8_t layer_ = 0;
    bool on_ = true;
    bool active_ = true;
    bool doomed_ = false;
};

template<class T>
Ref<T> Object::match(Component& component) {
    return component.type().isA(T::staticType()) ? Ref<T>(static_cast<T*>(&component)) : Ref<T>();
}

template<class T>
Ref<T> Object::get() const {
    for (Component* component : components_) {
        if (Ref<T> found = match<T>(*component)) return found;
    }
    return {};
}

template<class T>
std::vector<Ref<T>> Object::getAll() const {
    std::vector<Ref<T>> all;
    for (Component* component : components_) {
        if (Ref<T> found = match<T>(*component)) all.push_back(found);
    }
    return all;
}

template<class T>
Ref<T> Object::getInParents() const {
    for (const Object* object = this; object; object = object->parent_) {
        if (Ref<T> found = object->get<T>()) return found;
    }
    return {};
}

template<class T>
Ref<T> Object::getBelow(bool inactive) const {
    if (!inactive && !active_) return {};
    if (Ref<T> found = get<T>()) return found;
    for (const Object* child : children_) {
        if (Ref<T> found = child->getBelow<T>(inactive)) return found;
    }
    return {};
}

template<class T>
std::vector<Ref<T>> Object::getAllBelow(bool inactive) const {
    std::vector<Ref<T>> all;
    const_cast<Object*>(this)->visit([&](Object& object) {
        if (!inactive && !object.active_) return false;
        for (Component* component : object.components_) {
            if (Ref<T> found = match<T>(*component)) all.push_back(found);
        }
        return true;
    });
    return all;
}

template<class T>
Ref<T> Component::get() const {
    return object().get<T>();
}

}
