#pragma once

#include "engine/base/Value.h"
#include "engine/base/demangle.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>

namespace tess {

class Type;

template<class T>
class Describe;
template<class T>
const Type& typeOf();

// Resolves the objects and assets that a text names.
class Links {
public:
    virtual ~Links() = default;
    // Finds "#door/leaf": the component of this class on that object, or the object when no class is given.
    virtual Ref<Referable> object(std::string_view path, const Type* component) = 0;
    virtual std::string pathOf(const Referable& target) = 0;
    virtual Asset<Resource> asset(std::string_view path, const Type& kind) = 0;
    virtual std::string pathOf(const Resource& resource) = 0;
    // Called for an asset that is loaded later. The builder checks that the asset exists.
    virtual void expect(std::string_view, const Type&) {}
};

// Maps originals to their copies while a tree of objects is copied.
using Copies = std::map<Ref<Referable>, Ref<Referable>>;

// Reads values of one C++ type from text, writes and copies them, and turns them into Values. Mistakes throw
// std::invalid_argument; the reader adds file and line.
class FieldType {
public:
    virtual ~FieldType() = default;
    virtual std::string name() const = 0;    // the type's name for messages: "float", "list of Slot"

    // True when a value can be written as one attribute. False for types that need elements of their own.
    virtual bool isText() const { return true; }
    virtual void parse(void* value, std::string_view text, Links& links) const = 0;
    virtual std::string print(const void* value, Links& links) const = 0;
    // The number of blank-separated words in one value, so that lists of numbers and vectors need no other separator;
    // 0 for texts that hold blanks.
    virtual int words() const { return 1; }

    virtual Value get(const void* value) const = 0;
    virtual void set(void* value, const Value& from) const = 0;
    virtual void copy(void* to, const void* from) const = 0;
    virtual void relink(void*, const Copies&) const {}    // turns handles to originals into handles to their copies
    virtual bool hasLinks() const { return false; }

    // The type of the items, for lists.
    virtual const FieldType* item() const { return nullptr; }
    virtual size_t count(const void*) const { return 0; }
    virtual void* at(void*, size_t) const { return nullptr; }
    virtual void* add(void*) const { return nullptr; }
    virtual void clear(void*) const {}
    // The type of the record, for records.
    virtual const Type* record() const { return nullptr; }
};

// Returns the description of a C++ type. For enumerations the compiler finds a function with the names beside the type:
//     inline EnumNames enumNames(DressGroup) { return {{"head", 0}, {"hand", 1}}; }
// A class with a text form of its own has  void parse(std::string_view, Links&)  and  std::string print(Links&) const.
// A class with handles also has  void relink(const Copies&).
using EnumNames = std::vector<std::pair<std::string, int>>;

template<class T>
const FieldType& fieldType();

}

#include "engine/base/FieldTypes.h"
