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

// What a text names besides plain values: objects of the same file and assets.
class Links {
public:
    virtual ~Links() = default;
    // "#door/leaf": the component of this class on that object, or the object itself when none is named.
    virtual Ref<Referable> object(std::string_view path, const Type* component) = 0;
    virtual std::string pathOf(const Referable& target) = 0;
    virtual Asset<Resource> asset(std::string_view path, const Type& kind) = 0;
    virtual std::string pathOf(const Resource& resource) = 0;
    // An asset that is loaded later, by its path: the builder looks whether there is one.
    virtual void expect(std::string_view, const Type&) {}
};

// Which copy stands for which original, while a tree of objects is copied.
using Copies = std::map<Ref<Referable>, Ref<Referable>>;

// How values of one C++ type are read from text, written, copied and turned into Values. Mistakes throw
// std::invalid_argument; the reader adds file and line.
class FieldType {
public:
    virtual ~FieldType() = default;
    virtual std::string name() const = 0;    // for messages: "float", "list of Slot"

    // As one text: an attribute. Types that need elements of their own answer false.
    virtual bool isText() const { return true; }
    virtual void parse(void* value, std::string_view text, Links& links) const = 0;
    virtual std::string print(const void* value, Links& links) const = 0;
    // How many blank-separated words one value takes, so that lists of numbers and vectors need no other separator;
    // 0 for texts that hold blanks.
    virtual int words() const { return 1; }

    virtual Value get(const void* value) const = 0;
    virtual void set(void* value, const Value& from) const = 0;
    virtual void copy(void* to, const void* from) const = 0;
    virtual void relink(void*, const Copies&) const {}    // handles to copied objects follow the copy
    virtual bool hasLinks() const { return false; }

    // Lists.
    virtual const FieldType* item() const { return nullptr; }
    virtual size_t count(const void*) const { return 0; }
    virtual void* at(void*, size_t) const { return nullptr; }
    virtual void* add(void*) const { return nullptr; }
    virtual void clear(void*) const {}
    // Records.
    virtual const Type* record() const { return nullptr; }
};

// The one description of each C++ type. Enumerations show their names through a function that the compiler finds beside
// them:  inline EnumNames enumNames(DressGroup) { return {{"head", 0}, {"hand", 1}}; }
// A class that is one text has  void parse(std::string_view, Links&)  and  std::string print(Links&) const;  and, when it
// holds handles,  void relink(const Copies&).
using EnumNames = std::vector<std::pair<std::string, int>>;

template<class T>
const FieldType& fieldType();

}

#include "engine/base/FieldTypes.h"
