#include "engine/app/FieldPath.h"

#include "engine/assets/Bundle.h"
#include "engine/scene/World.h"
#include "engine/scene/layers.h"
#include "engine/scene/paths.h"

#include <charconv>
#include <functional>
#include <map>

namespace tess {

namespace {

std::vector<Object*> topObjects() {
    std::vector<Object*> tops;
    for (const Ref<Object>& kept : world().keptObjects()) tops.push_back(kept.get());
    for (const auto& scene : world().scenes()) tops.insert(tops.end(), scene->objects().begin(), scene->objects().end());
    return tops;
}

// Resolves paths as a tester types them, from any level of the running world.
class WorldLinks final : public Links {
public:
    Ref<Referable> object(std::string_view path, const Type* component) override {
        Object& object = objectAt(path.substr(path.starts_with('#')));
        if (!component) return object;
        for (Component* candidate : object.components()) {
            if (candidate->type().isA(*component)) return *candidate;
        }
        throw std::invalid_argument(std::string(path) + " has no " + component->name.text());
    }
    std::string pathOf(const Referable& target) override {
        if (auto* component = dynamic_cast<const Component*>(&target))
            return component->owner() ? "#" + shortestPath(component->object()) : component->type().name.text();
        return "#" + shortestPath(dynamic_cast<const Object&>(target));
    }
    Asset<Resource> asset(std::string_view path, const Type& kind) override {
        if (Asset<Resource> found = findAsset(path, kind)) return found;
        throw std::invalid_argument("there is no " + kind.name.text() + " \"" + std::string(path) + "\"");
    }
    std::string pathOf(const Resource& resource) override { return resource.path(); }
};
WorldLinks links;

std::string print(const FieldType& type, void* value) {
    if (type.item()) {
        std::string all = "[";
        for (size_t i = 0; i < type.count(value); ++i) all += (i ? ", " : "") + print(*type.item(), type.at(value, i));
        return all + "]";
    }
    if (const Type* record = type.record()) {
        std::string all = "{";
        for (const Field* field : record->fields()) {
            OpenField open(*field, value, false);
            all += (all.size() > 1 ? ", " : "") + field->name.text() + ": " + print(field->type, open.value);
        }
        return all + "}";
    }
    return type.print(value, links);
}

using Use = std::function<void(const FieldType& type, void* value)>;

void follow(const FieldType& type, void* value, std::string_view rest, bool change, const Use& use);

void followField(const Type& type, void* owner, std::string_view path, bool change, const Use& use) {
    size_t end = std::min(path.find_first_of(".["), path.size());
    const Field* field = type.field(path.substr(0, end));
    if (!field) throw std::invalid_argument(type.name.text() + " has no field " + std::string(path.substr(0, end)));
    OpenField open(*field, owner, change);
    try {
        follow(field->type, open.value, path.substr(end), change, use);
    } catch (...) {
        open.fail();
        throw;
    }
}

// Follows the rest of a path: "[2]" is an item of a list, from 0; ".part" a field of a record or of a handle's target.
void follow(const FieldType& type, void* value, std::string_view rest, bool change, const Use& use) {
    if (rest.empty()) {
        use(type, value);
        return;
    }
    if (rest.front() == '[') {
        size_t end = rest.find(']'), index = 0;
        if (!type.item() || end == std::string_view::npos || std::from_chars(&rest[1], &rest[end], index).ptr != &rest[end])
            throw std::invalid_argument(std::string(rest) + " picks nothing from a " + type.name());
        if (index >= type.count(value)) throwBadIndex(index, type.count(value));
        follow(*type.item(), type.at(value, index), rest.substr(end + 1), change, use);
        return;
    }
    if (const Type* record = type.record()) {
        followField(*record, value, rest.substr(1), change, use);
        return;
    }
    Value target = type.get(value);
    auto* resource = target.find<Asset<Resource>>();
    auto* handle = target.find<Ref<Referable>>();
    if (resource && *resource)
        followField((*resource)->type(), resource->get(), rest.substr(1), change, use);
    else if (Ref<Component> component = handle ? handle->as<Component>() : nullptr)
        followField(component->type(), handle->get(), rest.substr(1), change, use);
    else
        throw std::invalid_argument("there is nothing at " + std::string(rest));
}

template<class T>
std::string shown(T value) {
    return fieldType<T>().print(&value, links);
}

template<class T>
T parsed(std::string_view text) {
    T value{};
    fieldType<T>().parse(&value, text, links);
    return value;
}

// The properties of an object that "PATH:object.…" reads and writes.
struct ObjectField {
    std::string (*read)(Object& object);
    void (*write)(Object& object, std::string_view text);
};
const std::map<std::string_view, ObjectField> objectFields{
    {"name", {[](Object& o) { return o.name(); }, [](Object& o, std::string_view t) { o.setName(std::string(t)); }}},
    {"tag", {[](Object& o) { return o.tag().text(); }, [](Object& o, std::string_view t) { o.setTag(t); }}},
    {"layer",
     {[](Object& o) { return layerName(o.layer()); }, [](Object& o, std::string_view t) { o.setLayer(layerByName(t)); }}},
    {"active",
     {[](Object& o) { return shown(o.isActive()); }, [](Object& o, std::string_view t) { o.setActive(parsed<bool>(t)); }}},
    {"position",
     {[](Object& o) { return shown(o.transform().position()); },
      [](Object& o, std::string_view t) { o.transform().setPosition(parsed<Vector3>(t)); }}},
    {"rotation",
     {[](Object& o) { return shown(o.transform().rotation()); },
      [](Object& o, std::string_view t) { o.transform().setRotation(parsed<Quaternion>(t)); }}},
    {"scale",
     {[](Object& o) { return shown(o.transform().localScale()); },
      [](Object& o, std::string_view t) { o.transform().setLocalScale(parsed<Vector3>(t)); }}},
};

struct Place {
    Object& object;
    std::string_view component;
    std::string_view field;
};

Place split(std::string_view path) {
    size_t colon = path.rfind(':'), dot = path.find('.', std::min(colon, path.size()));
    if (colon == std::string_view::npos || dot == std::string_view::npos)
        throw std::invalid_argument("write PATH:Component.field instead of \"" + std::string(path) + "\"");
    return {objectAt(path.substr(0, colon)), path.substr(colon + 1, dot - colon - 1), path.substr(dot + 1)};
}

const ObjectField& objectField(std::string_view name) {
    auto found = objectFields.find(name);
    if (found == objectFields.end()) throw std::invalid_argument("an object has no " + std::string(name));
    return found->second;
}

void useField(const Place& place, bool change, const Use& use) {
    const Type* type = Type::find(place.component);
    for (Component* component : place.object.components()) {
        if (!type || !component->type().isA(*type)) continue;
        followField(component->type(), static_cast<Referable*>(component), place.field, change, use);
        return;
    }
    throw std::invalid_argument(place.object.path() + " has no component " + std::string(place.component));
}

}

std::vector<Object*> objectsAt(std::string_view path) { return findPath(topObjects(), path); }
std::string shortestPath(const Object& object) { return pathTo(object, topObjects()); }

Object& objectAt(std::string_view path) {
    std::vector<Object*> found = objectsAt(path);
    if (found.size() == 1) return *found.front();
    throw std::invalid_argument(found.empty() ? "there is no object " + std::string(path)
                                              : std::to_string(found.size()) + " objects are called " + std::string(path));
}

std::string readField(std::string_view path) {
    Place place = split(path);
    if (place.component == "object") return objectField(place.field).read(place.object);
    std::string text;
    useField(place, false, [&](const FieldType& type, void* value) { text = print(type, value); });
    return text;
}

void writeField(std::string_view path, std::string_view text) {
    Place place = split(path);
    if (place.component == "object")
        objectField(place.field).write(place.object, text);
    else
        useField(place, true, [&](const FieldType& type, void* value) { type.parse(value, text, links); });
}

}
