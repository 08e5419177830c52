/*
 * Fills fields whose texts name objects of other files, as soon as those objects can be found.
 * Creation, start and each update call fillAll(), which passes every waiting field to fill(), and
 * this parses the text with SceneLinks to look up the names. An object that isn't there yet raises
 * NamesOtherFile, which fill() turns into false, so the field waits for the next try. When no
 * field is left, the component disables itself.
 */
#include "engine/assets/LateFields.h"

#include "engine/assets/Bundle.h"
#include "engine/base/Log.h"
#include "engine/scene/World.h"
#include "engine/scene/paths.h"

namespace tess {

namespace {

class SceneLinks final : public Links {
public:
    explicit SceneLinks(const LateFields::Find& find) : find_(find) {}

    Ref<Referable> object(std::string_view text, const Type* component) override {
        if (!text.starts_with("##"))
            throw std::invalid_argument("\"" + std::string(text) +
                                        "\" stands beside names from other files: write it with ##, too");
        Ref<Object> found = find_(text.substr(2));
        if (!found) throw NamesOtherFile(text);
        return partOf(*found, text, component);
    }
    Asset<Resource> asset(std::string_view path, const Type& kind) override { return findAsset(path, kind); }
    std::string pathOf(const Referable&) override { return {}; }
    std::string pathOf(const Resource& resource) override { return resource.path(); }

private:
    // Only a reference, so the function must outlive the links; fill() has both for the length of
    // one call.
    const LateFields::Find& find_;
};

}

void LateFields::describe(Describe<LateFields>& late) { late.field("fields", &LateFields::fields); }

void LateFields::Late::describe(Describe<Late>& late) {
    late.field("component", &Late::component).field("field", &Late::field).field("text", &Late::text);
}

// A copy of a template is also found by the template's name.
Ref<Object> LateFields::findRunning(std::string_view path) {
    if (Ref<Object> found = world().find(path)) return found;
    // "Gate/Door" is tried again as "Gate(copy)/Door". Without a slash the suffix goes to the end
    // of the path.
    const size_t name = std::min(path.find('/'), path.size());
    return world().find(std::string(path.substr(0, name)) + "(copy)" + std::string(path.substr(name)));
}

bool LateFields::fill(const Late& late, const Find& find) {
    // The component must exist and its type must have this field, as neither is checked here.
    // fillAll() drops entries whose component is gone.
    const Field& field = *late.component->type().field(late.field);
    OpenField open(field, static_cast<Referable*>(late.component.get()), true);
    SceneLinks links(find);
    try {
        field.type.parse(open.value, late.text, links);
        return true;
    } catch (const NamesOtherFile&) {
        // NamesOtherFile is also a std::invalid_argument, so it has to be caught here: fillAll()
        // would log it as a mistake and give the field up.
        open.fail();
        return false;
    } catch (...) {
        open.fail();
        throw;
    }
}

void LateFields::fillAll() {
    std::erase_if(fields, [](const Late& late) {
        if (!late.component) return true;
        try {
            return fill(late, findRunning);
        } catch (const std::invalid_argument& error) {
            logError(late.component->path() + ": " + late.field + ": " + error.what());
            // True removes the entry, so a mistake is logged once and not at every update.
            return true;
        }
    });
    if (fields.empty()) setEnabled(false);
}

}
