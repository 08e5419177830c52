/*
 * Turns XML text into objects, templates and records. readScene and readResource each run one
 * Reader over the parsed document: a first pass builds objects and adds their components while it
 * queues field values in pending_ and pendingSingle_, then fillFields works through both queues,
 * when "#path" links can find their targets. Records have no objects to wait for and are filled at
 * once. Field types do the parsing and call back into the Reader through Links to resolve objects
 * and assets. Mistakes in single values go to FileSurroundings with a line number.
 */
#include "engine/assets/TextFile.h"

#include "engine/assets/LateFields.h"
#include "engine/base/Type.h"
#include "engine/scene/layers.h"
#include "engine/scene/paths.h"

#include <pugixml.hpp>

#include <algorithm>
#include <sstream>

namespace tess {

namespace {

// The first letter decides. An empty name starts with the terminating zero, which is not
// lower-case. The cast keeps bytes above 127 from reaching islower as negative numbers, for which
// its behaviour is undefined.
bool isStructure(const pugi::xml_node& node) { return std::islower(static_cast<unsigned char>(node.name()[0])); }

// Reads one file. It makes all objects and components before it fills their fields, so references may point forwards.
class Reader final : public Links {
public:
    Reader(std::string_view xml, const std::string& file, FileSurroundings& around)
        : xml_(xml), file_(file), around_(around) {
        // parse_trim_pcdata strips blanks around text, so line breaks and indentation around the
        // words in a copy do not become part of its text in buildCopy.
        pugi::xml_parse_result result =
            document_.load_buffer(xml.data(), xml.size(), pugi::parse_default | pugi::parse_trim_pcdata);
        // After a syntax error the document keeps the elements parsed before it, and reading goes
        // on with these.
        if (!result) problem(result.offset, result.description());
    }

    pugi::xml_node root() const { return document_.document_element(); }

    // tops_ keeps plain pointers: moving the unique_ptr into the list does not move the object.
    // fillFields has to wait until the loop ends, because a link in the first object may name the
    // last one.
    std::vector<std::unique_ptr<Object>> readObjects() {
        std::vector<std::unique_ptr<Object>> objects;
        for (pugi::xml_node node : root().children()) {
            if (auto object = build(node, 0)) {
                tops_.push_back(object.get());
                objects.push_back(std::move(object));
            }
        }
        fillFields();
        return objects;
    }

    Asset<Template> readTemplate() {
        auto object = build(root(), 0);
        if (!object) return {};
        // Links are looked up from tops_, so it must be set before fillFields runs.
        tops_ = {object.get()};
        fillFields();
        auto made = make<Template>(std::move(object));
        made->exposed = std::move(exposed_);
        return made;
    }

    Asset<Resource> readRecord() {
        const Type* type = Type::find(root().name());
        if (!type || !type->isA(Resource::staticType()) || type->isAbstract()) {
            unknownClass(root(), "record");
            return {};
        }
        Asset<Resource> record(static_cast<Resource*>(type->create()));
        // The empty FieldsOf means no component and no scope, so "enabled" and "at" are ordinary
        // field names here, and a "##" link is reported instead of being filled later.
        readFields(root(), *type, static_cast<Resource*>(record.get()), {});
        // loaded() needs the fields, so it runs after them. If it throws, the mistake is reported
        // and the record is still returned.
        try {
            record->loaded();
        } catch (const std::exception& error) {
            problem(root(), error.what());
        }
        return record;
    }

private:
    // A component element whose attributes and children wait for fillFields. The node is only a
    // handle into document_ and is valid no longer than that.
    struct PendingFields {
        pugi::xml_node node;
        Component* component;
        Object* scope;    // the copy whose parts a "#path" names first
    };
    // One attribute of a copy that goes to a component in it. Its field was already chosen while
    // the objects were built; only the value waits.
    struct PendingField {
        pugi::xml_node node;
        pugi::xml_attribute attribute;
        Component* component;
        const Field* field;
        Object* scope;
    };

    // Links

    Ref<Referable> object(std::string_view text, const Type* component) override {
        if (!text.starts_with('#'))
            throw std::invalid_argument("\"" + std::string(text) + "\" is no object: those begin with #");
        // This test must come before the first # is cut off, or "##Gate/door" would be looked up
        // in this file as "#Gate/door". parse() catches the exception and, for a component, defers
        // the field.
        if (text.starts_with("##")) throw NamesOtherFile(text);
        std::string_view path = text.substr(1);
        // Inside a copy its own parts win: "#bulb" first means the bulb below this copy, and the
        // file is searched only if there is none. A bare "#" is the copy itself.
        if (scope_) {
            if (path.empty()) return partOf(*scope_, text, component);
            if (auto found = followPath(scope_->children(), path); !found.empty())
                return partOf(only(found, text), text, component);
        }
        auto found = inFile(path);
        if (found.empty()) throw std::invalid_argument("there is no object \"" + std::string(text) + "\" in this file");
        return partOf(only(found, text), text, component);
    }
    Asset<Resource> asset(std::string_view path, const Type& kind) override {
        return around_.asset(std::string(path), kind);
    }
    void expect(std::string_view path, const Type& kind) override { around_.expect(std::string(path), kind); }
    std::string pathOf(const Referable&) override { return {}; }
    std::string pathOf(const Resource& resource) override { return resource.path(); }

    // Objects that this file names come before those that its copies contain.
    std::vector<Object*> inFile(std::string_view path) const {
        // Without a slash min() turns npos into the full length, so the whole path is one name.
        // "Door/leaf" gives 4: objects named "Door" match, and "leaf" is followed from their
        // children. An empty path or a leading slash gives 0 and matches no named object.
        const size_t slash = std::min(path.find('/'), path.size());
        std::vector<Object*> found;
        for (Object* object : named_) {
            if (slash == 0 || object->name() != path.substr(0, slash)) continue;
            if (slash == path.size())
                found.push_back(object);
            else
                std::ranges::copy(followPath(object->children(), path.substr(slash + 1)), std::back_inserter(found));
        }
        return found.empty() ? findPath(tops_, path) : found;
    }
    // Callers handle the empty list themselves. With two or more matches it throws and lists the
    // path of each, so that the link can be written more exactly.
    Object& only(const std::vector<Object*>& found, std::string_view text) const {
        if (found.size() == 1) return *found.front();
        std::string all;
        for (const Object* one : found) all += (all.empty() ? "#" : ", #") + pathTo(*one, tops_);
        throw std::invalid_argument("\"" + std::string(text) + "\" may be any of " + all);
    }

    // Mistakes

    int lineAt(ptrdiff_t offset) const {
        std::string_view before = xml_.substr(0, std::clamp<ptrdiff_t>(offset, 0, static_cast<ptrdiff_t>(xml_.size())));
        return static_cast<int>(std::count(before.begin(), before.end(), '\n')) + 1;
    }
    void problem(ptrdiff_t offset, const std::string& text) { around_.problem({file_, lineAt(offset), text}); }
    void problem(const pugi::xml_node& node, const std::string& text) { problem(node.offset_debug(), text); }
    void unknownClass(const pugi::xml_node& node, const char* what) {
        problem(node, std::string("there is no ") + what + " class " + node.name());
    }

    // Objects

    std::unique_ptr<Object> build(const pugi::xml_node& node, int layer) {
        // Builds one object with all that is below it, or returns null. Comments and other nodes
        // that are no elements are skipped without a message. A button element asks for the
        // template "ui/button"; "part" is excluded from this because it changes an existing object
        // instead of making one.
        std::string_view kind = node.name();
        std::unique_ptr<Object> object;
        if (kind == "object") {
            object = std::make_unique<Object>(node.attribute("name").value());
            // The parent's layer is only the start: readObject may replace it by the layer
            // attribute, and readChildren, which runs last, hands the final one down.
            object->setLayer(layer);
            readObject(node, *object, nullptr);
            readChildren(node, *object, nullptr);
        } else if (kind == "copy") {
            object = buildCopy(node, node.attribute("of").value(), layer);
        } else if (node.type() == pugi::node_element && isStructure(node) && kind != "part") {
            object = buildCopy(node, "ui/" + std::string(kind), layer);
        } else if (node.type() == pugi::node_element) {
            problem(node, "<" + std::string(kind) + "> where an <object> or a <copy> is expected");
        }
        // Copies without a name attribute stay out of named_, even if their template gave them a
        // name; inFile can reach them only by its search from tops_.
        if (object && node.attribute("name")) named_.push_back(object.get());
        return object;
    }

    std::unique_ptr<Object> buildCopy(pugi::xml_node node, const std::string& path, int layer) {
        Asset<Template> original;
        try {
            // A missing template costs this copy and everything inside its element, which is then
            // not read. The rest of the file goes on.
            original = around_.asset(path, Template::staticType()).as<Template>();
            if (!original) throw std::invalid_argument("there is no template \"" + path + "\"");
        } catch (const std::exception& error) {
            problem(node, error.what());
            return nullptr;
        }
        // The changes of the file go to a duplicate, not to the template that other copies share.
        // setMadeFrom records the origin, which the writer needs to save the object as a copy
        // again.
        auto object = duplicate(original->root());
        object->setMadeFrom(original);
        object->enterLayer(layer);
        // A button element with the content Play gets the attribute text="Play". This must happen
        // before readObject, which walks through the attributes. The new one comes last, so it
        // also wins over a text attribute that is already there.
        if (*node.text().get()) node.append_attribute("text").set_value(node.text().get());
        readObject(node, *object, original.get());
        // The copy is its own scope here. Components and parts apply to the copy itself, while
        // objects without "at" go into the part that inside() picks.
        readChildren(node, *object, object.get(), inside(*object, *original));
        // A template whose root is itself a copy also offers the short names of its original, so
        // its own copies can use them.
        if (node == root()) exposed_.insert(exposed_.begin(), original->exposed.begin(), original->exposed.end());
        return object;
    }

    // The attributes of <object>, <copy> and <part>.
    void readObject(const pugi::xml_node& node, Object& object, const Template* original) {
        Transform& pose = object.transform();
        // Each attribute has its own try, so a bad value is reported and the others still apply.
        // Names unknown here are tried as exposed names, then as component fields, but only for a
        // copy: object and part elements pass no original, so there they are mistakes. "of" and
        // "at" are passed over because buildCopy and partAt read them.
        for (pugi::xml_attribute attribute : node.attributes()) {
            std::string_view name = attribute.name(), text = attribute.value();
            try {
                if (name == "name")
                    object.setName(std::string(text));
                else if (name == "tag")
                    object.setTag(text);
                else if (name == "layer")
                    object.setLayer(layerByName(text));
                else if (name == "active")
                    object.setActive(read<bool>(text));
                else if (name == "position")
                    pose.setLocalPosition(readPosition(text));
                else if (name == "rotation")
                    pose.setLocalAngles(read<Vector3>(text));
                else if (name == "scale")
                    pose.setLocalScale(text.find(' ') == std::string_view::npos ? Vector3(read<float>(text))
                                                                                : read<Vector3>(text));
                else if (name != "of" && name != "at" &&
                         !(original &&
                           (readExposed(node, attribute, object, *original) || readField(node, attribute, object))))
                    throw std::invalid_argument(std::string(node.name()) + " has no attribute " + std::string(name));
            } catch (const std::exception& error) {
                problem(node, std::string(name) + ": " + error.what());
            }
        }
    }

    template<class T>
    T read(std::string_view text) {
        T value{};
        fieldType<T>().parse(&value, text, *this);
        return value;
    }

    Vector3 readPosition(std::string_view text) {
        std::vector<float> numbers = read<std::vector<float>>(text);
        // "4 2" becomes (4, 2, 0), while a single number or four are refused.
        if (numbers.size() == 2) numbers.push_back(0);
        if (numbers.size() != 3) throw std::invalid_argument("\"" + std::string(text) + "\" is not two or three numbers");
        return {numbers[0], numbers[1], numbers[2]};
    }

    // An attribute without an exposed part sets the field of that name in the first component of the copy that has one.
    bool readField(const pugi::xml_node& node, const pugi::xml_attribute& attribute, Object& copy) {
        for (Component* component : copy.components()) {
            const Field* field = component->type().field(attribute.name());
            if (!field) continue;
            // Only queued, since the text may link to an object that is not built yet.
            pendingSingle_.push_back({node, attribute, component, field, &copy});
            return true;
        }
        return false;
    }

    // The part of a copy that takes the elements inside it.
    static Object& inside(Object& copy, const Template& original) {
        // Entries whose part is not found in the copy are passed over. Without a usable entry the
        // elements go into the copy itself.
        for (const Template::Exposed& exposed : original.exposed) {
            if (exposed.name != "children") continue;
            if (Ref<Object> part = copy.find(exposed.part)) return *part;
        }
        return copy;
    }

    bool readExposed(const pugi::xml_node& node, const pugi::xml_attribute& attribute, Object& copy,
                     const Template& original) {
        // One short name may stand for several places, and each matching entry is handled. The
        // result says whether the name is exposed, not whether a field was queued: if its part is
        // gone, the attribute is ignored rather than reported or tried as a plain field.
        bool found = false;
        for (const Template::Exposed& exposed : original.exposed) {
            if (exposed.name != attribute.name()) continue;
            found = true;
            Ref<Object> part = exposed.part.empty() ? Ref<Object>(copy) : copy.find(exposed.part);
            if (!part) continue;    // the part was removed from the copy
            for (Component* component : part->components()) {
                if (component->type().name != exposed.component) continue;
                // readExpose checked this field against the class before it stored the entry. The
                // break limits each entry to the first component of that class.
                pendingSingle_.push_back({node, attribute, component, component->type().field(exposed.field), &copy});
                break;
            }
        }
        return found;
    }

    void readChildren(const pugi::xml_node& node, Object& object, Object* scope) {
        readChildren(node, object, scope, object);
    }
    void readChildren(const pugi::xml_node& node, Object& object, Object* scope, Object& inside) {
        // Elements are taken in file order, so an "at" finds only parts that exist by then, such
        // as those of the template or objects written further up. An object element reads its
        // components without a scope, even inside a copy, whereas a part element passes the scope
        // on.
        for (pugi::xml_node child : node.children()) {
            if (child.type() != pugi::node_element) continue;
            std::string_view kind = child.name();
            if (!isStructure(child))
                readComponent(child, object, scope);
            else if (kind == "part")
                readPart(child, object, scope);
            else if (kind == "expose")
                readExpose(child, object);
            else if (auto part = build(child, object.layer()))
                (child.attribute("at") ? partAt(child, object) : inside).adopt(std::move(part));
        }
    }

    // Without "at", and also after a mistake, the result is the object itself, so that the element
    // still has a place to go.
    Object& partAt(const pugi::xml_node& node, Object& object) {
        std::string_view path = node.attribute("at").value();
        if (path.empty()) return object;
        const auto parts = followPath(object.children(), path);
        if (parts.size() == 1) return *parts.front();
        problem(node,
                object.name() + (parts.empty() ? " has no part \"" : " has several parts \"") + std::string(path) + "\"");
        return object;
    }

    void readPart(const pugi::xml_node& node, Object& object, Object* scope) {
        Object& part = partAt(node, object);
        // Paths start at the children, so getting the object back means that no part was named or
        // found.
        if (&part == &object) return;
        readObject(node, part, nullptr);
        readChildren(node, part, scope);
    }

    void readComponent(const pugi::xml_node& node, Object& object, Object* scope) {
        const Type* type = Type::find(node.name());
        if (!type || !type->isA(Component::staticType()) || type->isAbstract()) {
            unknownClass(node, "component");
            return;
        }
        Object& owner = partAt(node, object);
        Component* component = nullptr;
        if (scope) {    // inside a copy this changes the component of that class, unless the file adds another one
            // Only the exact class matches, not one derived from it, and of several such
            // components the last is taken. The mere presence of "another" counts, whatever its
            // value.
            for (Component* known : owner.components()) {
                if (&known->type() == type && !node.attribute("another")) component = known;
            }
        }
        if (!component) component = &owner.add(*type);
        pending_.push_back({node, component, scope});
    }

    // <expose text="label:Label.text"/>: several places are separated by blanks.
    void readExpose(const pugi::xml_node& node, Object& object) {
        for (pugi::xml_attribute attribute : node.attributes()) {
            std::istringstream places(attribute.value());
            for (std::string place; places >> place;) {
                if (std::string_view(attribute.name()) == "children") {
                    exposed_.push_back({"children", place, {}, {}});
                    continue;
                }
                // In "label:Label.text" the colon is at 5, the class starts at 6 and the dot is at
                // 11, which gives part "label", class "Label" and field "text". The dot is
                // searched from the class on, so dots in the part do not matter. Without a colon
                // the part is empty and means the object itself.
                size_t colon = place.find(':'), start = colon == std::string::npos ? 0 : colon + 1,
                       dot = place.find('.', start);
                const Type* type = dot == std::string::npos ? nullptr : Type::find(place.substr(start, dot - start));
                if (!type || !type->field(place.substr(dot + 1))) {
                    problem(node, "\"" + place + "\" is no field: write part:Component.field");
                    continue;
                }
                std::string part = colon == std::string::npos ? "" : place.substr(0, colon);
                // The part may be written further down in the file, so its absence is no mistake
                // yet; fillFields checks again.
                if (!part.empty() && !object.find(part)) pendingExposed_.emplace_back(node, part);
                exposed_.push_back({attribute.name(), part, type->name, place.substr(dot + 1)});
            }
        }
    }

    // Fields

    void fillFields() {
        for (const auto& [node, part] : pendingExposed_) {
            if (!tops_.front()->find(part)) problem(node, "there is no part \"" + part + "\"");
        }
        // Component elements come before the attributes of copies, so where both set the same
        // field the attribute wins: text="A" on the copy and text="B" on its Label end as "A".
        for (const PendingFields& next : pending_) {
            readFields(next.node, next.component->type(), static_cast<Referable*>(next.component),
                       {.component = next.component, .scope = next.scope});
        }
        for (const PendingField& next : pendingSingle_) {
            // An attribute of a copy is written from outside it, so "#leaf" is not searched among
            // the copy's parts first. Without the reset the scope of the last component element
            // would still apply.
            scope_ = nullptr;
            parse(next.node, *next.field, static_cast<Referable*>(next.component), next.attribute.value(), next.component);
        }
    }

    // Whose fields are read: a component and the copy around it, if there is one. Records leave
    // the component null.
    struct FieldsOf {
        Component* component = nullptr;
        Object* scope = nullptr;
    };

    void readFields(const pugi::xml_node& node, const Type& type, void* owner, FieldsOf of) {
        scope_ = of.scope;
        for (pugi::xml_attribute attribute : node.attributes()) {
            std::string_view name = attribute.name();
            if (of.component && (name == "at" || name == "another")) continue;
            // "enabled" switches the component itself unless its class has a field of that name.
            // Any value but "false" switches it on.
            if (of.component && name == "enabled" && !type.field(name)) {
                of.component->setEnabled(std::string_view(attribute.value()) != "false");
                continue;
            }
            if (const Field* field = type.field(name))
                parse(node, *field, owner, attribute.value(), of.component);
            else
                problem(node, type.name.text() + " has no field " + std::string(name));
        }
        std::vector<const Field*> begun;    // lists whose default items were removed
        for (pugi::xml_node child : node.children()) {
            if (child.type() != pugi::node_element) continue;
            const Field* field = type.field(child.name());
            if (!field) {
                problem(child, type.name.text() + " has no field " + child.name());
                continue;
            }
            OpenField open(*field, owner, true);
            // The first child element of a list removes the items it has so far, and the later
            // ones append. So two elements give two items, even if the list began with three.
            if (field->type.item() && std::find(begun.begin(), begun.end(), field) == begun.end()) {
                field->type.clear(open.value);
                begun.push_back(field);
            }
            readElement(child, field->type, open.value);
        }
    }

    // A child element is one item of a list, or the whole value of another field.
    void readElement(const pugi::xml_node& node, const FieldType& type, void* value) {
        const FieldType& one = type.item() ? *type.item() : type;
        // add() makes the item before its text is parsed, so an item with a bad text is reported
        // but stays in the list.
        void* target = type.item() ? type.add(value) : value;
        if (one.record()) {
            // Passing no component applies the rules of records. The scope stays, so links inside
            // the record still look in the copy first.
            readFields(node, *one.record(), target, {nullptr, scope_});
            return;
        }
        try {
            one.parse(target, node.text().get(), *this);
        } catch (const std::exception& error) {
            problem(node, std::string(node.name()) + ": " + error.what());
        }
    }

    void parse(const pugi::xml_node& node, const Field& field, void* owner, std::string_view text, Component* component) {
        try {
            OpenField open(field, owner, true);
            try {
                field.type.parse(open.value, text, *this);
            } catch (...) {
                // fail() has to be called here, since unwinding destroys the open field before the
                // outer handlers run.
                open.fail();
                throw;
            }
        } catch (const NamesOtherFile& error) {
            // The component, the field name and the text are enough to set the field later. A
            // record has no component to keep them for, so there the link is a mistake.
            if (component)
                fillLater({*component, field.name.text(), std::string(text)}, node);
            else
                problem(node, field.name.text() + ": " + error.what());
        } catch (const std::exception& error) {
            problem(node, field.name.text() + ": " + error.what());
        }
    }

    void fillLater(LateFields::Late late, const pugi::xml_node& node) {
        // The entry is first copied into the object's LateFields component, which is added if
        // missing, and then moved on to around_. The other way round the list would get a
        // moved-from value. The Problem carries only the place; its text is empty.
        Object& object = late.component->object();
        Ref<LateFields> list = object.get<LateFields>();
        (list ? *list : object.add<LateFields>()).fields.push_back(late);
        around_.late(std::move(late), {file_, lineAt(node.offset_debug()), {}});
    }

    // The view and the reference below are not copies, so the caller's text and file name must
    // outlive the Reader. lineAt still needs the text after parsing.
    std::string_view xml_;
    const std::string& file_;
    FileSurroundings& around_;
    pugi::xml_document document_;
    std::vector<Object*> tops_;
    std::vector<Object*> named_;    // objects that this file names, without those inside its copies
    std::vector<PendingFields> pending_;
    std::vector<PendingField> pendingSingle_;
    std::vector<std::pair<pugi::xml_node, std::string>> pendingExposed_;
    std::vector<Template::Exposed> exposed_;
    // The copy whose parts object() searches first, or null. It is a member because the field
    // types call object() without knowing the copy.
    Object* scope_ = nullptr;
};

}

// Takes the children of the root as objects, whatever the root is called.
std::vector<std::unique_ptr<Object>> readScene(std::string_view xml, const std::string& file, FileSurroundings& around) {
    return Reader(xml, file, around).readObjects();
}

Asset<Resource> readResource(std::string_view xml, const std::string& file, FileSurroundings& around) {
    Reader reader(xml, file, around);
    if (!reader.root()) return {};
    // Any lower-case root makes a template, so it may also be a copy or a building block such as
    // button.
    return isStructure(reader.root()) ? Asset<Resource>(reader.readTemplate()) : reader.readRecord();
}

// Parses the whole text just to look at its root and ignores errors. A text without a root gives
// an empty name and is no scene.
bool isScene(std::string_view xml) {
    pugi::xml_document document;
    document.load_buffer(xml.data(), xml.size());
    return std::string_view(document.document_element().name()) == "scene";
}

}
