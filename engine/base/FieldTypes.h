/*
 * Chooses at compile time how a C++ type is read, written and copied, and keeps one shared
 * description for it. fieldType<T>() holds the object that make<T>() picked from the classes here,
 * and these cast the void pointers they get back to their own type. A list finds its item's
 * description through fieldType, a record its fields through typeOf. Copying is plain assignment,
 * so a copied handle leads to the original until relink is called with the map of copies.
 */
#pragma once

// The templates behind fieldType<T>(). Include FieldType.h.

#include "engine/base/FieldType.h"

namespace tess {

namespace fields {

template<class T>
concept OneText = requires(T value, const T constant, std::string_view text, Links& links) {
    value.parse(text, links);
    { constant.print(links) } -> std::convertible_to<std::string>;
};
// An enumeration without enumNames beside it still gets an EnumField, with an empty list of names.
template<class T>
concept NamedEnum = std::is_enum_v<T> && requires(T value) { enumNames(value); };

// Plain values that have a text form.
template<class T>
struct Text {
    static void parse(T& value, std::string_view text);
    static std::string print(const T& value);
    static constexpr int words = 1;
};
#define TESS_TEXT(T, wordCount)                                                                                             \
    template<>                                                                                                              \
    struct Text<T> {                                                                                                        \
        static void parse(T& value, std::string_view text);                                                                 \
        static std::string print(const T& value);                                                                           \
        static constexpr int words = wordCount;                                                                             \
    }
TESS_TEXT(Vector2, 2);
TESS_TEXT(Vector3, 3);
TESS_TEXT(Vector4, 4);
TESS_TEXT(Quaternion, 3);
TESS_TEXT(Rect, 4);
TESS_TEXT(Color, 1);
TESS_TEXT(Name, 1);
TESS_TEXT(Bytes, 0);
TESS_TEXT(std::string, 0);
#undef TESS_TEXT

int64_t parseWhole(std::string_view text, int64_t low, int64_t high);
double parseNumber(std::string_view text);
int parseEnum(std::string_view text, const EnumNames& names);
std::string printEnum(int value, const EnumNames& names);
// Here type describes the list, not its items: ListField passes itself, and the item type is
// reached through type.item().
void parseList(void* list, std::string_view text, const FieldType& type, Links& links);
std::string printList(const void* list, const FieldType& type, Links& links);
void relinkRecord(void* record, const Type& type, const Copies& copies);
bool recordHasLinks(const Type& type);

// The pointers must lead to a live T, since of() casts without a check. Derived classes add the
// text form.
template<class T>
class Plain : public FieldType {
public:
    std::string name() const override { return demangle(typeid(T).name()); }
    void copy(void* to, const void* from) const override { of(to) = of(from); }
    Value get(const void* value) const override {
        if constexpr (fitsValue<T>)
            return Value(of(value));
        else
            return Value();
    }
    void set(void* value, const Value& from) const override {
        // The branch that isn't taken is dropped, so a T that no Value can hold still compiles:
        // get gives an empty Value and this set throws.
        if constexpr (fitsValue<T>)
            of(value) = from.as<T>();
        else
            throw WrongKind(name() + " can't be set from a value");
    }

protected:
    static T& of(void* value) { return *static_cast<T*>(value); }
    static const T& of(const void* value) { return *static_cast<const T*>(value); }
};

template<class T>
class TextField final : public Plain<T> {
    using Plain<T>::of;

public:
    std::string name() const override {
        if constexpr (std::is_same_v<T, std::string>) return "text";
        return Plain<T>::name();
    }
    void parse(void* value, std::string_view text, Links&) const override { Text<T>::parse(of(value), text); }
    std::string print(const void* value, Links&) const override { return Text<T>::print(of(value)); }
    int words() const override { return Text<T>::words; }
    // Text for an int field, such as "12", goes through the parser, while a Value holding the
    // number 12 goes to Plain<T>::set. For std::string the text already is the value and needs no
    // parsing.
    void set(void* value, const Value& from) const override {
        // The test driver and text files give every value as text.
        if (auto* text = from.find<std::string>(); text && !std::is_same_v<T, std::string>)
            Text<T>::parse(of(value), *text);
        else
            Plain<T>::set(value, from);
    }
};

template<class T>
class OwnText final : public Plain<T> {
    using Plain<T>::of;

public:
    void parse(void* value, std::string_view text, Links& links) const override { of(value).parse(text, links); }
    std::string print(const void* value, Links& links) const override { return of(value).print(links); }
    bool hasLinks() const override {
        // Decided at compile time by the same test that makes relink below do something or
        // nothing.
        return requires(T v, const Copies& copies) { v.relink(copies); };
    }
    void relink(void* value, const Copies& copies) const override {
        if constexpr (requires(T v) { v.relink(copies); }) of(value).relink(copies);
    }
};

// Names are paired with ints, so a value passes through int both when parsed and when printed.
template<class T>
class EnumField final : public Plain<T> {
    using Plain<T>::of;

public:
    EnumField() {
        if constexpr (NamedEnum<T>) names_ = enumNames(T{});
    }
    void parse(void* value, std::string_view text, Links&) const override {
        of(value) = static_cast<T>(parseEnum(text, names_));
    }
    std::string print(const void* value, Links&) const override { return printEnum(static_cast<int>(of(value)), names_); }
    void set(void* value, const Value& from) const override {
        if (auto* text = from.find<std::string>())
            of(value) = static_cast<T>(parseEnum(*text, names_));
        else
            Plain<T>::set(value, from);
    }

private:
    EnumNames names_;
};

template<class T>
class RefField final : public Plain<Ref<T>> {
    using Plain<Ref<T>>::of;

public:
    void parse(void* value, std::string_view text, Links& links) const override {
        // Stays null for a T without staticType, which asks links for the object itself instead of
        // a component.
        const Type* component = nullptr;
        if constexpr (requires { T::staticType(); }) component = &T::staticType();
        // Empty text gives an empty handle without asking links, and print turns an empty handle
        // back into empty text.
        of(value) = text.empty() ? Ref<T>() : links.object(text, component).template as<T>();
    }
    std::string print(const void* value, Links& links) const override {
        return of(value) ? links.pathOf(*of(value)) : std::string();
    }
    // Runs after copy. With copies {A: A2, B: B2} a handle to B becomes one to B2, while a handle
    // to C, which isn't in the map, still leads to C. So links within the copied tree move along
    // and links out of it stay.
    void relink(void* value, const Copies& copies) const override {
        if (auto copy = copies.find(of(value)); copy != copies.end()) of(value) = copy->second.template as<T>();
    }
    bool hasLinks() const override { return true; }
};

// Has no relink, since Copies maps objects and not assets: a copy keeps the handle it was
// assigned.
template<class T>
class AssetField final : public Plain<Asset<T>> {
    using Plain<Asset<T>>::of;

public:
    void parse(void* value, std::string_view text, Links& links) const override {
        of(value) = text.empty() ? Asset<T>() : links.asset(text, T::staticType()).template as<T>();
    }
    std::string print(const void* value, Links& links) const override {
        return of(value) ? links.pathOf(*of(value)) : std::string();
    }
};

template<class T>
class ListField final : public Plain<T> {
    using Plain<T>::of;
    using Item = typename T::value_type;
    static_assert(!std::is_same_v<Item, bool>, "a list of bools has no addressable items: take a list of uint8_t");

public:
    std::string name() const override { return "list of " + item()->name(); }
    // A list of numbers is text. A list of lists isn't, although its inner lists are, and neither
    // is a list of records.
    bool isText() const override { return item()->isText() && !item()->item(); }
    void parse(void* value, std::string_view text, Links& links) const override { parseList(value, text, *this, links); }
    std::string print(const void* value, Links& links) const override { return printList(value, *this, links); }
    void relink(void* value, const Copies& copies) const override {
        if (!hasLinks()) return;
        for (Item& entry : of(value)) item()->relink(&entry, copies);
    }
    bool hasLinks() const override { return item()->hasLinks(); }
    // Looked up on each call instead of in a constructor, so the static in fieldType for a list is
    // finished without entering the one for its items.
    const FieldType* item() const override { return &fieldType<Item>(); }
    size_t count(const void* value) const override { return of(value).size(); }
    void* at(void* value, size_t index) const override { return &of(value).at(index); }
    // Returns the address of a new default item for the caller to fill. Growing may move the
    // items, so fetch addresses from earlier calls again.
    void* add(void* value) const override { return &of(value).emplace_back(); }
    void clear(void* value) const override { of(value).clear(); }
};

template<class T>
class RecordField final : public Plain<T> {
    using Plain<T>::of;

public:
    bool isText() const override { return false; }
    void parse(void*, std::string_view, Links&) const override {
        throw std::invalid_argument("a " + this->name() + " is an element of its own, not one text");
    }
    // A placeholder that can't be read back: parse throws for a record whatever the text.
    std::string print(const void*, Links&) const override { return "{" + this->name() + "}"; }
    const Type* record() const override { return &typeOf<T>(); }
    void relink(void* value, const Copies& copies) const override { relinkRecord(value, typeOf<T>(), copies); }
    bool hasLinks() const override { return recordHasLinks(typeOf<T>()); }
};

// The order of the tests settles types that match several: a class with its own parse and print
// wins over being a list or a record. Bytes is kept out of the lists so that its Text
// specialization is used through the last branch, where int ends too. Branches not taken are
// dropped, which lets auto return a different class for each T.
template<class T>
auto make() {
    if constexpr (OneText<T>)
        return OwnText<T>();
    else if constexpr (std::is_enum_v<T>)
        return EnumField<T>();
    else if constexpr (isRef<T>)
        return RefField<typename T::Target>();
    else if constexpr (isAsset<T>)
        return AssetField<typename T::Target>();
    else if constexpr (isList<T> && !std::is_same_v<T, Bytes>)
        return ListField<T>();
    else if constexpr (requires(Describe<T>& description) { T::describe(description); })
        return RecordField<T>();
    else
        return TextField<T>();
}

}

template<class T>
const FieldType& fieldType() {
    // Made on the first call for this T and kept until the program ends, so callers may hold the
    // reference. The type is auto because FieldType is abstract and can't be stored by value.
    static const auto type = fields::make<T>();
    return type;
}

}
