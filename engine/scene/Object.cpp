/*
 * Keeps the tree of objects, their components and the messages between them. An object owns its
 * children and components, while the world does the registering and runs the switching handlers
 * for objects that are in a scene; outside of one, the same methods only change data. Changes to
 * activity or parent first bring the links and flags up to date and then run handlers. Since
 * handlers may remove or move what comes next, the loops that call them work on a list collected
 * beforehand and check each entry again at its turn.
 */
#include "engine/scene/Object.h"

#include "engine/base/Log.h"
#include "engine/scene/Template.h"
#include "engine/scene/World.h"
#include "engine/scene/removal.h"

#include <array>

namespace tess {

Object::Object(std::string name) : name_(std::move(name)), transform_(*this) {}

Object::~Object() {
    for (Component* component : components_) delete component;
    for (Object* child : children_) {
        // The child is cut loose before it is deleted. Its destructor doesn't take it out of any
        // list, so this loop can go on over children_.
        child->parent_ = nullptr;
        delete child;
    }
}

std::string Object::path() const { return parent_ ? parent_->path() + "/" + name_ : name_; }

void Object::setTag(Name tag) {
    if (tag == tag_) return;
    // The world gets only the object here, so this has to run while tag_ still holds the old tag.
    if (scene_) world().unregisterTag(*this);
    tag_ = tag;
    if (scene_) world().registerTag(*this);
}

void Object::setLayer(int layer) {
    // Checked before the number is narrowed to 8 bits, where 256 would turn into layer 0.
    if (layer < 0 || layer > 31) throw std::invalid_argument("there is no layer " + std::to_string(layer));
    if (layer == layer_) return;
    layer_ = static_cast<uint8_t>(layer);
    for (PoseWatcher* watcher : transform_.watchers_) watcher->poseChanged(*this);    // colliders are kept by layer
}

void Object::enterLayer(int layer) {
    // Layer 0 counts as having none. The children are visited either way: entering layer 5, a
    // chain with layers 0, 3, 0 becomes 5, 3, 5.
    if (layer_ == 0) setLayer(layer);
    for (Object* child : children_) child->enterLayer(layer);
}

void Object::setLayerOfAll(int layer) {
    setLayer(layer);
    for (Object* child : children_) child->setLayerOfAll(layer);
}

// Activity

void Object::setActive(bool on) {
    if (on == on_) return;
    on_ = on;
    refreshActive();
}

void Object::collectSwitched(bool parentActive, bool entering, std::vector<Component*>& switched) {
    bool active = parentActive && on_;
    // Below an object whose state stays the same nothing can change, so the walk ends there. A
    // child that was switched off itself is thus not reported when its parent goes off. A tree
    // that enters a scene is walked in full, because its components need a refresh even where the
    // flags are already right.
    if (active == active_ && !entering) return;
    active_ = active;
    switched.insert(switched.end(), components_.begin(), components_.end());
    for (Object* child : children_) child->collectSwitched(active, entering, switched);
}

// The flags of the whole subtree change first, then its handlers run, parents before children. Each component is asked
// for its state when its turn comes, since handlers switch and remove what follows.
void Object::refreshActive(bool entering) {
    std::vector<Component*> switched;
    collectSwitched(!parent_ || parent_->active_, entering, switched);
    // Outside of a scene the flags are kept up to date, but no handlers run.
    if (!scene_) return;
    for (Component* component : switched) world().refresh(*component);
}

// Hierarchy

Object& Object::root() {
    Object* top = this;
    while (top->parent_) top = top->parent_;
    return *top;
}

Object& Object::child(size_t index) const {
    if (index >= children_.size()) throwBadIndex(index, children_.size());
    return *children_[index];
}

size_t Object::livingChildCount() const {
    return std::count_if(children_.begin(), children_.end(), [](const Object* child) { return !child->doomed_; });
}

bool Object::isBelow(const Object& ancestor) const {
    for (const Object* object = this; object; object = object->parent_) {
        if (object == &ancestor) return true;
    }
    return false;
}

// The list that this object stands in follows from parent_ and scene_, so the result is only good
// until one of them changes. setParent therefore asks twice: for the old list before the change
// and for the new one after it.
std::vector<Object*>& Object::siblings() const {
    static std::vector<Object*> none;
    return parent_ ? parent_->children_ : scene_ ? scene_->objects_ : none;
}

size_t Object::siblingIndex() const {
    const auto& all = siblings();
    return std::find(all.begin(), all.end(), this) - all.begin();
}

void Object::setSiblingIndex(size_t index) {
    auto& all = siblings();
    std::erase(all, this);
    // The index counts without the object itself: in a, b, c, moving a to 1 gives b, a, c. An
    // index past the end puts it last.
    all.insert(all.begin() + std::min(index, all.size()), this);
}

void Object::setParent(Object* parent, Reparent pose) {
    if (isGoing(*this)) return;
    if (parent && isGoing(*parent)) return destroy(*this);    // what is below it goes as well
    if (parent != parent_) {
        // isBelow is also true for the object itself, so this rules out being its own parent as
        // well as any longer loop.
        if (parent && parent->isBelow(*this))
            throw std::invalid_argument(path() + " can't go below " + parent->path() + ", which is a part of it");
        if (!parent && !scene_) throw std::invalid_argument(path() + " is in no scene that it could be put into");
        // Compares only whether each has a scene. Two different scenes are allowed, and the world
        // then moves the tree across.
        if (parent && !parent->scene_ != !scene_)
            throw std::invalid_argument(path() + " can't go below " + parent->path() + ": only one of them is in a scene");
        // The world pose has to be read while the old parent is still linked.
        Matrix4 matrix = transform_.matrix();
        Quaternion rotation = transform_.rotation();
        Vector3 scale = transform_.scale();

        std::erase(siblings(), this);
        Scene* scene = parent ? parent->scene_ : scene_;
        parent_ = parent;
        if (scene && scene != scene_) world().move(*this, *scene);
        siblings().push_back(this);
        transform_.changed();
        if (pose == Reparent::keepWorldPose) {
            transform_.setPose(Vector3(matrix[3]), rotation);
            // The local scale is the world scale divided by the parent's, axis by axis: 6 below a
            // parent of 2 becomes 3. Where the parent's is 0, the world value is taken as it is,
            // to avoid dividing by zero.
            Vector3 above = parent ? parent->transform_.scale() : one;
            transform_.setLocalScale({above.x ? scale.x / above.x : scale.x, above.y ? scale.y / above.y : scale.y,
                                      above.z ? scale.z / above.z : scale.z});
        }
        // The new parent may be active where the old one was not, or the reverse. If the state
        // stays the same, no component is refreshed.
        refreshActive();
        if (scene_) {
            // Inactive objects are told as well. The references are tested one by one, since an
            // earlier handler may have removed a later component.
            for (const Ref<Component>& component : getAllBelow<Component>(true)) {
                if (component && hasHandler(component->type(), Handler::parentChanged))
                    guarded(*component, "parentChanged", [&] { component->parentChanged(); });
            }
        }
    }
    // Stands outside the block above, so a reset also works when the parent stays the same.
    if (pose == Reparent::resetPose) {
        transform_.setLocalPosition(zero);
        transform_.setLocalRotation(noRotation);
        transform_.setLocalScale(one);
    }
}

Object& Object::addChild(std::string name) {
    auto child = std::make_unique<Object>(std::move(name));
    // Set directly, as the new object has no watchers yet that would need to hear of it.
    child->layer_ = layer_;
    return adopt(std::move(child));
}

Object& Object::adopt(std::unique_ptr<Object> tree) {
    if (scene_) return world().place(std::move(tree), this);
    // From here on the list of children owns the tree, and the destructor of this object deletes
    // it.
    Object& child = *tree.release();
    child.parent_ = this;
    children_.push_back(&child);
    child.transform_.changed();
    child.refreshActive();
    return child;
}

// Components

Component& Object::add(const Type& type) {
    // This check is what makes the downcast below valid.
    if (!type.isA(Component::staticType())) throw std::invalid_argument(type.name.text() + " is no component");
    Component& component = static_cast<Component&>(*static_cast<Referable*>(type.create()));
    component.object_ = this;
    components_.push_back(&component);
    if (scene_) {
        // The owner is set and the component is listed before the refresh, because handlers that
        // run in it may already use both.
        world().registerComponent(component);
        world().refresh(component);
    }
    return component;
}

// Look-ups

Ref<Object> Object::find(std::string_view path) const {
    size_t slash = path.find('/');
    std::string_view name = path.substr(0, slash);
    for (Object* child : children_) {
        if (child->name_ != name) continue;
        if (slash == std::string_view::npos) return *child;
        // A miss doesn't end the search. With two children named "a" of which only the second has
        // a "b", "a/b" is still found.
        if (Ref<Object> found = child->find(path.substr(slash + 1))) return found;
    }
    return {};
}

void Object::visit(const std::function<bool(Object&)>& visitor) {
    if (!visitor(*this)) return;
    // Goes by index and reads the size anew each time, since a visitor that adds children may make
    // the vector reallocate.
    for (size_t i = 0; i < children_.size(); ++i) children_[i]->visit(visitor);
}

Ref<Object> Object::findBelow(std::string_view name) {
    if (name_ == name) return *this;
    for (Object* child : children_) {
        if (Ref<Object> found = child->findBelow(name)) return found;
    }
    return {};
}

Ref<Object> Object::findBelowOnLayer(int layer) {
    if (layer_ == layer) return *this;
    for (Object* child : children_) {
        if (Ref<Object> found = child->findBelowOnLayer(layer)) return found;
    }
    return {};
}

// Messages

bool Object::sendTo(Name name, std::span<const Value> arguments) {
    if (!isActive()) return false;
    // Receivers may add and remove components, so the list is copied; what is removed keeps its memory for this frame.
    std::array<Component*, 16> few;
    // Up to 16 receivers fit into the array on the stack; only longer lists cost an allocation.
    std::vector<Component*> many;
    size_t count = components_.size();
    Component** receivers = few.data();
    if (count > few.size()) {
        many = components_;
        receivers = many.data();
    } else {
        std::copy(components_.begin(), components_.end(), few.begin());
    }
    bool received = false;
    for (size_t i = 0; i < count; ++i) {
        Component& component = *receivers[i];
        const Method* method = component.type().method(name);
        // Tested at its turn, so a component that an earlier receiver has removed is left out. One
        // added meanwhile is not in the copy and gets nothing.
        if (!method || component.stage_ == Component::Stage::ended) continue;
        received = true;
        guarded(component, name, [&] { method->call(component, arguments); });
    }
    return received;
}

void Object::sendRequired(Name method, const Value& value) {
    // An inactive object takes no messages, so this logs the error for it, too.
    if (!send(method, value)) logError(path() + ": nobody takes the message " + method.text());
}

void Object::sendUp(Name method, const Value& value) {
    for (Ref<Object> object = *this; object;) {
        // Read before sending, since a receiver may move or remove the object. The message still
        // follows the old chain, and an inactive object on it is passed over without ending the
        // climb.
        Ref<Object> next = object->parent_;
        object->send(method, value);
        object = next;
    }
}

void Object::sendDown(Name method, const Value& value) {
    std::vector<Ref<Object>> receivers;
    visit([&](Object& object) {
        if (object.isActive()) receivers.push_back(object);
        // Nothing below an inactive object can be active, so its whole subtree is skipped.
        return object.isActive();
    });
    for (const Ref<Object>& receiver : receivers) {
        if (receiver) receiver->send(method, value);
    }
}

void Object::renew() {
    // Only components on active objects are renewed.
    for (const Ref<Component>& component : getAllBelow<Component>()) {
        if (!component || component->stage_ != Component::Stage::created) continue;
        guarded(*component, "created", [&] { component->created(); });
        // The component may have been removed by its own handler.
        if (!component) continue;
        component->started_ = false;
        // Queued for its first frame again only if live; a disabled one just has its started mark
        // cleared.
        if (component->live_) world().firstFrames_.push_back(component);
    }
}

// The header only declares Template, so the field holds a general resource and is converted here,
// where the full type is known.
Asset<Template> Object::madeFrom() const { return madeFrom_.as<Template>(); }
void Object::setMadeFrom(const Asset<Template>& source) { madeFrom_ = source; }

}
