/*
 * Finds objects by a written path, and writes a path that finds a given object again. follow takes
 * one step of the path for each level, and findPath starts it at the top or at every level. pathTo
 * builds steps upwards and asks findPath whether they are unique yet, so stepTo and follow must
 * count siblings of the same name alike.
 */
#include "engine/scene/paths.h"

#include <charconv>

namespace tess {

namespace {

struct Step {
    std::string_view name;
    size_t index = 0;    // from 1; 0 for any
};

// "slot[2]" gives the name "slot" and index 2, while "slot[x]" stays a name as a whole with index
// 0.
Step readStep(std::string_view text) {
    Step step{text};
    size_t bracket = text.rfind('[');
    if (bracket == std::string_view::npos || !text.ends_with(']')) return step;
    const char* end = text.data() + text.size() - 1;
    if (std::from_chars(text.data() + bracket + 1, end, step.index).ptr == end) step.name = text.substr(0, bracket);
    return step;
}

void follow(std::span<Object* const> siblings, std::string_view path, std::vector<Object*>& found) {
    size_t slash = path.find('/');
    Step step = readStep(path.substr(0, slash));
    size_t alike = 0;
    for (Object* object : siblings) {
        // Only siblings with the right name are counted. With index 2 the first is passed over and
        // the second taken; with index 0 all of them go through.
        if (object->name() != step.name || (++alike != step.index && step.index)) continue;
        if (slash == std::string_view::npos)
            found.push_back(object);
        else
            follow(object->children(), path.substr(slash + 1), found);
    }
}

// A path has a fixed number of steps, so an object can match from one starting level only and
// isn't found twice.
void followFromAnyLevel(std::span<Object* const> siblings, std::string_view path, std::vector<Object*>& found) {
    follow(siblings, path, found);
    for (Object* object : siblings) followFromAnyLevel(object->children(), path, found);
}

}

std::vector<Object*> followPath(std::span<Object* const> siblings, std::string_view path) {
    std::vector<Object*> found;
    follow(siblings, path, found);
    return found;
}

std::vector<Object*> findPath(std::span<Object* const> tops, std::string_view path) {
    if (path.starts_with('/')) return followPath(tops, path.substr(1));
    std::vector<Object*> found;
    followFromAnyLevel(tops, path, found);
    return found;
}

// The second of three objects called "slot" gives "slot[2]", and one without a namesake just its
// name.
std::string stepTo(const Object& object, std::span<Object* const> siblings) {
    size_t alike = 0, index = 0;
    for (const Object* sibling : siblings) {
        if (sibling->name() != object.name()) continue;
        ++alike;
        if (sibling == &object) index = alike;
    }
    return alike > 1 ? object.name() + "[" + std::to_string(index) + "]" : object.name();
}

std::string pathTo(const Object& object, std::span<Object* const> tops) {
    std::string path;
    for (const Object* part = &object; part; part = part->parent()) {
        std::span<Object* const> siblings = part->parent() ? std::span<Object* const>(part->parent()->children()) : tops;
        std::string step = stepTo(*part, siblings);
        path = path.empty() ? step : step + "/" + path;
        // For "ok" below "menu" this tries "ok" and then "menu/ok".
        if (findPath(tops, path).size() == 1) return path;
    }
    // Even the full path can also match deeper down; the leading slash ties it to the top level.
    return "/" + path;
}

// The path serves only for the error message. Testing found inside the loop keeps the first match
// when a part has several.
Ref<Referable> partOf(Object& object, std::string_view path, const Type* component) {
    if (!component) return object;
    Ref<Referable> found;
    object.visit([&](Object& part) {
        for (Component* candidate : part.components()) {
            if (!found && candidate->type().isA(*component)) found = *candidate;
        }
        return !found;
    });
    if (found) return found;
    throw std::invalid_argument("\"" + std::string(path) + "\" has no " + component->name.text());
}

}
