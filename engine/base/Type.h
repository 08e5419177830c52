#pragma once

#include "engine/base/FieldType.h"
#include "engine/base/Method.h"
#include "engine/base/Name.h"
#include "engine/base/demangle.h"

#include <cstdint>
#include <memory>
#include <string>
#include <typeinfo>
#include <vector>

namespace tess {

// A field of a class, read and written without knowing the class. `owner` is what Type::create() returned.
class Field {
public:
    Field(Name name, const FieldType& type) : name(name), type(type) {}
    virtual ~Field() = default;

    const Name name;
    const FieldType& type;

    // Gives access to the value until close(). A field with a setter hands out a copy, which close() writes back.
    virtual void* open(void* owner) const = 0;
    virtual void close(void* owner, void* value, bool changed) const = 0;
};

// Opens a field for the length of a block.
class OpenField {
public:
    OpenField(const Field& field, void* owner, bool change)
        : field_(field), owner_(owner), change_(change), value(field.open(owner)) {}
    ~OpenField() noexcept(false) { field_.close(owner_, value, change_ && !failed_); }
    OpenField(const OpenField&) = delete;
    void fail() { failed_ = true; }    // the changed value is dropped

private:
    const Field& field_;
    void* owner_;
    bool change_;
    bool failed_ = false;

public:
    void* const value;
};

// The engine's description of a class: its name and base, a function that makes one, its fields, the methods that can be
// called by name, and those that other players can call. Text files, messages, delayed calls, console commands, buttons and
// the test driver all use this table.
class Type {
public:
    using Create = void* (*)();
    using Destroy = void (*)(void*);

    Type(std::string name, const Type* base, const std::type_info& info, uint32_t traits, Create create = nullptr,
         Destroy destroy = nullptr);
    Type(const Type&) = delete;

    const Name name;
    const Type* const base;
    const std::type_info& info;
    const uint32_t traits;    // bits for the scene layer: the frame handlers of the class
    const uint32_t index;     // the type's number, for tables by class

    bool isAbstract() const { return !create_; }
    void* create() const;
    void destroy(void* made) const { destroy_(made); }
    bool isA(const Type& other) const;

    const std::vector<const Field*>& fields() const { return fields_; }    // inherited fields first
    const Field* field(Name name) const;
    const Method* method(Name name) const { return methods_.find(name); }
    const Method* remote(Name name) const { return remotes_.find(name); }

    // This class, followed by all described classes that derive from it.
    const std::vector<const Type*>& family() const;
    static const Type* find(Name name);
    static const std::vector<const Type*>& all();

private:
    template<class T>
    friend class Describe;

    // A small open hash table, faster than a map: methods are looked up at the rate of shots.
    class Methods {
    public:
        void add(Method method);
        const Method* find(Name name) const {
            if (slots_.empty()) return nullptr;
            for (uint32_t slot = name.id() & mask_;; slot = (slot + 1) & mask_) {
                uint32_t found = slots_[slot];
                if (found == 0) return nullptr;
                if (methods_[found - 1].name == name) return &methods_[found - 1];
            }
        }
        std::vector<Name> names() const;

    private:
        std::vector<Method> methods_;
        std::vector<uint32_t> slots_;
        uint32_t mask_ = 0;
    };

    void add(const Field* field);

    Create create_;
    Destroy destroy_;
    std::vector<const Field*> fields_;
    Methods methods_;
    Methods remotes_;
    mutable std::vector<const Type*> family_;
    mutable size_t familyOf_ = 0;    // the number of types when family_ was made
};

// The pointer type in which owners are passed on: the common base of their kind, or the record itself.
template<class T>
using OwnerOf = std::conditional_t<std::is_base_of_v<Referable, T>, Referable,
                                   std::conditional_t<std::is_base_of_v<Resource, T>, Resource, T>>;

template<class T>
T& ownerAs(void* owner) {
    return static_cast<T&>(*static_cast<OwnerOf<T>*>(owner));
}

template<class T, class Holder, class Member>
class MemberField final : public Field {
public:
    MemberField(Name name, Member Holder::* member) : Field(name, fieldType<Member>()), member_(member) {}
    void* open(void* owner) const override { return &(ownerAs<T>(owner).*member_); }
    void close(void*, void*, bool) const override {}

private:
    Member Holder::* member_;
};

template<class T, class V, class Get, class Set>
class PropertyField final : public Field {
public:
    PropertyField(Name name, Get get, Set set) : Field(name, fieldType<V>()), get_(get), set_(set) {}
    void* open(void* owner) const override { return new V((ownerAs<T>(owner).*get_)()); }
    void close(void* owner, void* value, bool changed) const override {
        std::unique_ptr<V> copy(static_cast<V*>(value));
        if (changed) (ownerAs<T>(owner).*set_)(std::move(*copy));
    }

private:
    Get get_;
    Set set_;
};

// A class's describe() fills one of these:
//
//     void DoorScript::describe(Describe<DoorScript>& door) {
//         door.field("openTime", &DoorScript::openTime)
//             .property("angle", &DoorScript::angle, &DoorScript::setAngle)
//             .method("Open", &DoorScript::Open)
//             .remote("_Open", &DoorScript::_Open, From::anyone);
//     }
template<class T>
class Describe {
public:
    explicit Describe(Type& type) : type_(type) {}

    template<class Holder, class Member>
        requires(!std::is_function_v<Member>)
    Describe& field(Name name, Member Holder::* member) {
        type_.add(new MemberField<T, Holder, Member>(name, member));
        return *this;
    }

    // A field with a getter and a setter, for values whose change has further effects.
    template<class Get, class Set>
    Describe& property(Name name, Get get, Set set) {
        using V = std::decay_t<std::invoke_result_t<Get, T&>>;
        type_.add(new PropertyField<T, V, Get, Set>(name, get, set));
        return *this;
    }

    // A method for messages, delayed calls, buttons, animation events, the console and the test driver.
    template<class Function>
    Describe& method(Name name, Function function) {
        type_.methods_.add(Method::of<T>(name, function));
        return *this;
    }

    // A method that other players call. Its last parameter is the CallInfo, after a fixed argument list. Calls from senders
    // other than `from` are dropped.
    template<class Function>
    Describe& remote(Name name, Function function, From from = From::owner) {
        return addRemote(name, function, from, false);
    }

    // A remote method that changes the battle for everybody. A changed program could tell each member something else, so calls
    // that didn't go to all members are dropped.
    template<class Function>
    Describe& remoteForAll(Name name, Function function, From from = From::owner) {
        return addRemote(name, function, from, true);
    }

private:
    template<class Function>
    Describe& addRemote(Name name, Function function, From from, bool isForAll) {
        Method method = Method::of<T>(name, function);
        method.from = from;
        method.isForAll = isForAll;
        type_.remotes_.add(std::move(method));
        return *this;
    }

    Type& type_;
};

// Registers a class at program start. Without this, a class that only text files name would be unknown.
struct TypeEntry {
    explicit TypeEntry(const Type& (*type)());
};

template<class T>
const Type& makeType(std::string name, const Type* base, uint32_t traits = 0) {
    Type::Create create = nullptr;
    if constexpr (!std::is_abstract_v<T> && std::is_default_constructible_v<T>)
        create = []() -> void* { return static_cast<OwnerOf<T>*>(new T); };
    Type::Destroy destroy = [](void* made) { delete static_cast<OwnerOf<T>*>(made); };
    Type& type = *new Type(std::move(name), base, typeid(T), traits, create, destroy);
    Describe<T> description(type);
    T::describe(description);
    return type;
}

// Returns the table of a class. Plain records only need a describe().
template<class T>
const Type& typeOf() {
    if constexpr (requires { T::staticType(); }) {
        return T::staticType();
    } else {
        static const Type& type = makeType<T>(demangle(typeid(T).name()), nullptr);
        return type;
    }
}

}

// The first line in a described class; declares its describe(). COMPONENT and RECORD are built on this macro.
#define TESS_DESCRIBED(Class, Parent, ...)                                                                                  \
public:                                                                                                                     \
    static const ::tess::Type& staticType() {                                                                               \
        static const ::tess::Type& type = ::tess::makeType<Class>(#Class, &Parent::staticType(), ##__VA_ARGS__);            \
        return type;                                                                                                        \
    }                                                                                                                       \
    const ::tess::Type& type() const override { return staticType(); }                                                      \
    static void describe(::tess::Describe<Class>&);                                                                         \
                                                                                                                            \
private:                                                                                                                    \
    inline static const ::tess::TypeEntry typeEntry_{&staticType};

// The first line in a data record with its own file, or one that messages carry: RECORD(WeaponParamsObj, Resource)
#define RECORD(Class, Parent) TESS_DESCRIBED(Class, Parent)
