/*
 * Answers which objects and components the world holds, and sends a message to the objects that
 * may take it. Component look-ups read instances_, a list for each type index, tag look-ups read
 * tags_, and a look-up by path walks the top-level objects of the kept scene before those of the
 * loaded ones. A broadcast first works out its receivers from the same lists and then sends.
 */
#include "engine/scene/World.h"

#include <algorithm>

// Look-ups of objects, and messages to all of them.
namespace tess {

namespace {

// An array of one element counts as that element.
const Value& unwrapped(const Value& value, Value& element) {
    // The result may refer to element, so the caller has to keep both arguments alive while using
    // it. A list whose one element is an empty Value is passed on whole.
    if (auto* list = value.find<std::vector<Value>>(); list && list->size() == 1) element = list->front();
    if (auto* texts = value.find<std::vector<std::string>>(); texts && texts->size() == 1) element = texts->front();
    if (auto* ints = value.find<std::vector<int32_t>>(); ints && ints->size() == 1) element = ints->front();
    return element.empty() ? value : element;
}

}

std::vector<Component*> World::instancesOf(const Type& type) const {
    std::vector<Component*> found;
    int lists = 0;
    for (const Type* member : type.family()) {
        // instances_ may be shorter than the number of types, so the index is checked first.
        if (member->index >= instances_.size()) continue;
        const auto& items = instances_[member->index].items;
        size_t before = found.size();
        std::copy_if(items.begin(), items.end(), std::back_inserter(found), [](Component* item) { return item; });
        lists += found.size() > before;
    }
    // The order within one list is kept as it is. If one type gives serials 3 and 7 and another
    // gives 5, the sort makes that 3, 5, 7.
    if (lists > 1) {
        std::sort(found.begin(), found.end(),
                  [](const Component* a, const Component* b) { return a->serial_ < b->serial_; });
    }
    return found;
}

std::vector<Ref<Object>> World::tagged(Name tag) const {
    std::vector<Ref<Object>> found;
    if (auto same = tags_.find(tag); same != tags_.end()) {
        for (Object* object : same->second) {
            if (object->isActive()) found.push_back(object);
        }
    }
    return found;
}

Ref<Object> World::firstTagged(Name tag) const {
    if (auto same = tags_.find(tag); same != tags_.end()) {
        for (Object* object : same->second) {
            if (object->isActive()) return object;
        }
    }
    return {};
}

std::vector<Ref<Object>> World::topLevel() const {
    std::vector<Ref<Object>> found;
    auto collect = [&](const Scene& scene) {
        for (Object* object : scene.objects_) {
            if (object->isActive()) found.push_back(object);
        }
    };
    collect(kept_);
    for (const auto& scene : scenes_) collect(*scene);
    return found;
}

std::vector<Ref<Object>> World::keptObjects() const { return {kept_.objects_.begin(), kept_.objects_.end()}; }

// For "menu/ok" the top-level objects called "menu" are tried in turn until one of them finds
// "ok", so a first "menu" without it doesn't end the search. Inactive top-level objects count
// here, unlike in tagged.
Ref<Object> World::find(std::string_view path) const {
    size_t slash = path.find('/');
    std::string_view name = path.substr(0, slash);
    auto findIn = [&](const Scene& scene) -> Ref<Object> {
        for (Object* object : scene.objects_) {
            if (object->name_ != name) continue;
            if (slash == std::string_view::npos) return object;
            if (Ref<Object> found = object->find(path.substr(slash + 1))) return found;
        }
        return {};
    };
    if (Ref<Object> found = findIn(kept_)) return found;
    for (const auto& scene : scenes_) {
        if (Ref<Object> found = findIn(*scene)) return found;
    }
    return {};
}

void World::broadcast(Name method, const Value& value) {
    // The number of types serves as the version of the cache: when it has changed, the remembered
    // lists may lack a type.
    if (receiversOf_ != Type::all().size()) {
        receivers_.clear();
        receiversOf_ = Type::all().size();
    }
    // A method that no component type has is remembered as well, with an empty list.
    auto [known, isNew] = receivers_.try_emplace(method);
    if (isNew) {
        for (const Type* type : Type::all()) {
            if (type->isA(Component::staticType()) && type->method(method)) known->second.push_back(type);
        }
    }
    std::vector<Object*> objects;
    for (const Type* type : known->second) {
        if (type->index >= instances_.size()) continue;
        for (Component* component : instances_[type->index].items) {
            if (component && component->object().isActive()) objects.push_back(&component->object());
        }
    }
    // An object with two matching components is in the list twice. Sorting by serial puts the two
    // side by side, which unique needs, and also fixes the order of sending.
    std::sort(objects.begin(), objects.end(), [](const Object* a, const Object* b) { return a->serial_ < b->serial_; });
    objects.erase(std::unique(objects.begin(), objects.end()), objects.end());
    // A handler may destroy an object further down the list, so Refs are held and tested before
    // sending.
    std::vector<Ref<Object>> receivers(objects.begin(), objects.end());

    Value element;
    const Value& sent = unwrapped(value, element);
    for (const Ref<Object>& receiver : receivers) {
        if (receiver) receiver->send(method, sent);
    }
}

}
