/*
 * Turns objects and records into XML text that holds only what differs from an original. The write
 * functions create a document and a Writer, which walks down the objects: a copy is compared with
 * its template part by part, another object with an empty one and its components with new ones.
 * equal() compares simple values by printing them, and field types call back into pathOf() for
 * links. tops_ and compared_ tell pathOf() where such paths start, so compared_ must be set while
 * a copy is compared.
 */
#include "engine/assets/TextFile.h"

#include "engine/base/Type.h"
#include "engine/scene/layers.h"
#include "engine/scene/paths.h"

#include <pugixml.hpp>

#include <algorithm>
#include <array>
#include <sstream>

// Writes objects and records as text.
namespace tess {

namespace {

// Writes the differences from an original: for copies this is their template, for all others a new object of the same class.
class Writer final : public Links {
public:
    // store_ is a reference, so the caller's function must live as long as the Writer.
    Writer(std::vector<Object*> tops, const StoreAsset& store) : tops_(std::move(tops)), store_(store) {}

    void writeObject(pugi::xml_node into, const Object& object, int parentLayer) {
        Asset<Template> original = object.madeFrom();
        // A template without a path could not be named in "of", and lost or added parts could not
        // be told as differences. In both cases the object is written in full.
        if (original && !original->path().empty() && sameShape(original->root(), object)) {
            pugi::xml_node node = into.append_child("copy");
            set(node, "of", original->path());
            writeAttributes(node, object, original->root());
            // While this pair is set, a link to the bulb prints as "#bulb" in the copy and in the
            // template, so it counts as no difference. It is cleared afterwards because links
            // elsewhere start at the top-level objects.
            compared_ = {&object, &original->root()};
            writeDifferences(node, object, original->root(), "");
            compared_ = {};
            return;
        }
        Object plain;
        // With the parent's layer as the original, a layer is written only where it changes, which
        // fits the reader's build(), where children start with the layer of their parent.
        plain.setLayer(parentLayer);
        pugi::xml_node node = into.append_child("object");
        writeAttributes(node, object, plain);
        for (Component* component : object.components())
            writeComponent(node.append_child(component->type().name.text().c_str()), *component, nullptr);
        for (const Object* child : object.children()) writeObject(node, *child, object.layer());
    }

    // Both void pointers must point to objects of this type. Equal fields leave no trace in the
    // node, so callers can tell from an empty node that nothing differs.
    void writeFields(pugi::xml_node node, const Type& type, void* owner, void* original) {
        for (const Field* field : type.fields()) {
            OpenField value(*field, owner, false), same(*field, original, false);
            if (!equal(field->type, value.value, same.value))
                writeValue(node, field->name.text().c_str(), field->type, value.value);
        }
    }

private:
    static void set(pugi::xml_node node, const char* name, const std::string& value) {
        node.append_attribute(name).set_value(value.c_str());
    }

    template<class T>
    std::string print(const T& value) {
        return fieldType<T>().print(&value, *this);
    }

    void writeAttributes(pugi::xml_node node, const Object& object, const Object& original) {
        if (object.name() != original.name()) set(node, "name", object.name());
        if (!(object.tag() == original.tag())) set(node, "tag", object.tag().text());
        if (object.layer() != original.layer()) set(node, "layer", layerName(object.layer()));
        if (object.isSwitchedOn() != original.isSwitchedOn()) set(node, "active", object.isSwitchedOn() ? "true" : "false");
        const Transform &pose = object.transform(), &same = original.transform();
        if (pose.localPosition() != same.localPosition()) set(node, "position", print(pose.localPosition()));
        if (pose.localRotation() != same.localRotation()) set(node, "rotation", print(pose.localRotation()));
        if (pose.localScale() != same.localScale()) set(node, "scale", print(pose.localScale()));
    }

    // A copy that lost or gained parts is written out in full.
    static bool sameShape(const Object& a, const Object& b) {
        // Components must agree in class and order, children in number and shape down to the last
        // level. writeDifferences needs this, as it pairs them by index. Names and values may
        // differ.
        return std::equal(a.components().begin(), a.components().end(), b.components().begin(), b.components().end(),
                          [](Component* a, Component* b) { return &a->type() == &b->type(); }) &&
               std::equal(a.children().begin(), a.children().end(), b.children().begin(), b.children().end(),
                          [](Object* a, Object* b) { return sameShape(*a, *b); });
    }

    void writeDifferences(pugi::xml_node node, const Object& object, const Object& original, const std::string& part) {
        // An empty part is the copy itself, whose attributes writeObject has already written.
        if (!part.empty()) {
            pugi::xml_node changed = node.append_child("part");
            writeAttributes(changed, object, original);
            // "at" is added only after this test, or the element would never count as empty.
            if (changed.attributes().begin() == changed.attributes().end())
                node.remove_child(changed);
            else
                changed.prepend_attribute("at").set_value(part.c_str());
        }
        for (size_t i = 0; i < object.components().size(); ++i) {
            Component& component = *object.components()[i];
            pugi::xml_node changed = node.append_child(component.type().name.text().c_str());
            writeComponent(changed, component, original.components()[i]);
            // Lists may be written as child elements, so a component without attributes can still
            // hold a difference.
            if (changed.attributes().begin() == changed.attributes().end() && !changed.first_child())
                node.remove_child(changed);
            else if (!part.empty())
                changed.prepend_attribute("at").set_value(part.c_str());
        }
        for (size_t i = 0; i < object.children().size(); ++i) {
            const Object& child = *object.children()[i];
            const std::string step = stepTo(child, object.children());
            // All differences go under the one copy node, however deep the part is; only the path
            // grows. Below "pole" the step "bulb" gives "pole/bulb".
            writeDifferences(node, child, *original.children()[i], part.empty() ? step : part + "/" + step);
        }
    }

    void writeComponent(pugi::xml_node node, Component& component, Component* original) {
        std::unique_ptr<Component> fresh;
        // Without an original a new component of the same class supplies the default values, and
        // fresh keeps it alive until writeFields is done.
        if (!original) {
            fresh.reset(static_cast<Component*>(static_cast<Referable*>(component.type().create())));
            original = fresh.get();
        }
        if (component.isEnabled() != original->isEnabled()) set(node, "enabled", component.isEnabled() ? "true" : "false");
        writeFields(node, component.type(), static_cast<Referable*>(&component), static_cast<Referable*>(original));
    }

    void writeValue(pugi::xml_node node, const char* name, const FieldType& type, void* value) {
        // A list whose items report 0 words gets one element per item instead of one attribute for
        // all.
        bool severalTexts = type.item() && type.item()->words() == 0;
        if (type.isText() && !severalTexts) {
            set(node, name, type.print(value, *this));
        } else if (type.item()) {
            for (size_t i = 0; i < type.count(value); ++i)
                writeElement(node.append_child(name), *type.item(), type.at(value, i));
            // An empty list has no elements to show, and without any trace the reader would keep
            // the default items. The empty attribute says that there are none.
            if (type.count(value) == 0) set(node, name, "");
        } else {
            writeElement(node.append_child(name), type, value);
        }
    }

    void writeElement(pugi::xml_node node, const FieldType& type, void* value) {
        if (const Type* record = type.record()) {
            // The comparison is with a new record, not with the original's value. A list that
            // differs is written whole, so its items need no partner.
            void* fresh = record->create();
            writeFields(node, *record, value, fresh);
            record->destroy(fresh);
        } else {
            node.text().set(type.print(value, *this).c_str());
        }
    }

    // Lists must agree in length and item by item, records in each field, all else in its printed
    // text. So links to different objects are equal if their paths print the same.
    bool equal(const FieldType& type, void* a, void* b) {
        if (type.item()) {
            if (type.count(a) != type.count(b)) return false;
            for (size_t i = 0; i < type.count(a); ++i) {
                if (!equal(*type.item(), type.at(a, i), type.at(b, i))) return false;
            }
            return true;
        }
        if (const Type* record = type.record()) {
            return std::all_of(record->fields().begin(), record->fields().end(), [&](const Field* field) {
                OpenField one(*field, a, false), other(*field, b, false);
                return equal(field->type, one.value, other.value);
            });
        }
        return type.print(a, *this) == type.print(b, *this);
    }

    // Links asks for these two, but nothing is parsed while writing, so they return empty values.
    Ref<Referable> object(std::string_view, const Type*) override { return {}; }
    Asset<Resource> asset(std::string_view, const Type&) override { return {}; }
    std::string pathOf(const Referable& target) override {
        // A link to a component is written as the path of its object; the reader picks the
        // component again by the type of the field.
        auto* component = dynamic_cast<const Component*>(&target);
        const Object* object = component ? component->owner().get() : dynamic_cast<const Object*>(&target);
        if (!object) return {};
        for (const Object* root : compared_) {
            if (root && object->isBelow(*root)) return "#" + pathBelow(*root, *object);
        }
        return "#" + pathTo(*object, tops_);
    }
    std::string pathOf(const Resource& resource) override {
        // equal() prints values before writeValue prints them again, so store_ may be asked
        // several times about one asset. It has to give the same path each time, or equal values
        // would look different.
        if (!resource.path().empty()) return resource.path();
        if (!store_) throw std::invalid_argument("a " + resource.type().name.text() + " has no path to write");
        return store_(resource);
    }

    static std::string pathBelow(const Object& root, const Object& object) {
        // The object must be the root or lie below it, since the recursion climbs the parents
        // until it meets the root, whose own path is empty.
        if (&object == &root) return {};
        const std::string above = pathBelow(root, *object.parent()), step = stepTo(object, object.parent()->children());
        return above.empty() ? step : above + "/" + step;
    }

    std::vector<Object*> tops_;
    std::array<const Object*, 2> compared_{};    // a copy and its template: links inside either of them are equal
    const StoreAsset& store_;
};

std::string textOf(const pugi::xml_document& document) {
    std::ostringstream text;
    document.save(text, "  ", pugi::format_indent | pugi::format_no_declaration);
    return text.str();
}

}

std::string writeScene(const std::vector<Object*>& objects, const StoreAsset& store) {
    pugi::xml_document document;
    pugi::xml_node scene = document.append_child("scene");
    Writer writer(objects, store);
    // The reader also starts top-level objects on layer 0, so a missing layer attribute means 0 on
    // both sides.
    for (const Object* object : objects) writer.writeObject(scene, *object, 0);
    return textOf(document);
}

std::string writeTemplate(const Object& root, const StoreAsset& store) {
    pugi::xml_document document;
    // The cast only fits the root into tops_, which holds non-const pointers; writeObject takes it
    // as const again.
    Writer({const_cast<Object*>(&root)}, store).writeObject(document, root, 0);
    return textOf(document);
}

std::string writeRecord(const Resource& record, const StoreAsset& store) {
    pugi::xml_document document;
    const Type& type = record.type();
    // A new record supplies the defaults. The element gets the class name, by which readRecord
    // finds the type again, and is written even if no field differs.
    Asset<Resource> fresh(static_cast<Resource*>(type.create()));
    Writer({}, store).writeFields(document.append_child(type.name.text().c_str()), type, const_cast<Resource*>(&record),
                                  fresh.get());
    return textOf(document);
}

}
