#include "engine/base/Type.h"

#include <stdexcept>
#include <unordered_map>

namespace tess {

namespace {

// Static objects all over the program register types, so these tables are made on first use and never destroyed.
struct Types {
    std::vector<const Type*> all;
    std::unordered_map<Name, const Type*> byName;
    std::vector<const Type& (*)()> entries;
    size_t entriesRead = 0;
};

Types& types() {
    static Types& types = *new Types;
    return types;
}

// Describes the registered classes. This runs on the first search for a class.
void readEntries() {
    Types& known = types();
    while (known.entriesRead < known.entries.size()) known.entries[known.entriesRead++]();
}

}

TypeEntry::TypeEntry(const Type& (*type)()) { types().entries.push_back(type); }

Type::Type(std::string typeName, const Type* base, const std::type_info& info, uint32_t traits, Create create,
           Destroy destroy)
    : name(typeName),
      base(base),
      info(info),
      traits(traits),
      index(static_cast<uint32_t>(types().all.size())),
      create_(create),
      destroy_(destroy) {
    if (base) {
        fields_ = base->fields_;
        methods_ = base->methods_;
        remotes_ = base->remotes_;
    }
    types().all.push_back(this);
    if (!types().byName.emplace(name, this).second) throw std::logic_error("two classes are called " + name.text());
}

void* Type::create() const {
    if (!create_) throw std::logic_error(name.text() + " is abstract");
    return create_();
}

bool Type::isA(const Type& other) const {
    for (const Type* type = this; type; type = type->base) {
        if (type == &other) return true;
    }
    return false;
}

void Type::add(const Field* field) {
    for (const Field*& known : fields_) {
        if (known->name == field->name) {
            known = field;
            return;
        }
    }
    fields_.push_back(field);
}

const Field* Type::field(Name wanted) const {
    for (const Field* field : fields_) {
        if (field->name == wanted) return field;
    }
    return nullptr;
}

const std::vector<const Type*>& Type::family() const {
    const auto& all = Type::all();
    if (familyOf_ != all.size()) {
        family_ = {this};
        for (const Type* type : all) {
            if (type != this && type->isA(*this)) family_.push_back(type);
        }
        familyOf_ = all.size();
    }
    return family_;
}

const Type* Type::find(Name name) {
    readEntries();
    auto found = types().byName.find(name);
    return found == types().byName.end() ? nullptr : found->second;
}

const std::vector<const Type*>& Type::all() {
    readEntries();
    return types().all;
}

void Type::Methods::add(Method method) {
    for (Method& known : methods_) {
        if (known.name == method.name) {
            known = std::move(method);
            return;
        }
    }
    methods_.push_back(std::move(method));
    size_t size = 4;
    while (size < methods_.size() * 2) size *= 2;
    slots_.assign(size, 0);
    mask_ = static_cast<uint32_t>(size - 1);
    for (uint32_t i = 0; i < methods_.size(); ++i) {
        uint32_t slot = methods_[i].name.id() & mask_;
        while (slots_[slot]) slot = (slot + 1) & mask_;
        slots_[slot] = i + 1;
    }
}

std::vector<Name> Type::Methods::names() const {
    std::vector<Name> names;
    for (const Method& method : methods_) names.push_back(method.name);
    return names;
}

const Type& Resource::staticType() {
    static const Type& type = *new Type("Resource", nullptr, typeid(Resource), 0);
    return type;
}

const Type& Resource::type() const { return staticType(); }

std::string Resource::name() const { return path_.substr(path_.rfind('/') + 1); }

}
