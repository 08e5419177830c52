/*
 * Defines a value that holds one of a fixed set of kinds, and a table that maps texts to such
 * values. A C++ type enters through a constructor, where store() chooses the kind that keeps it,
 * and leaves through as(), where read() converts it back or reports that it doesn't fit. Both
 * choose their branch at compile time with the type tests defined before the class. Value and
 * Table contain each other, which fixes the order of the declarations: Table, then Value, then
 * Table::Entry, then the templates that need them complete.
 */
#pragma once

#include "engine/base/Asset.h"
#include "engine/base/Bytes.h"
#include "engine/base/List.h"
#include "engine/base/Name.h"
#include "engine/base/maths.h"

#include <cstdint>
#include <map>
#include <string>
#include <variant>
#include <vector>

namespace tess {

// Table's functions name this type before it can be defined, since a Value may itself hold a
// Table.
class Value;

// Maps texts to values, sorted by key: the properties of rooms and players.
class Table {
public:
    // Only declared here, because an entry contains a Value, which isn't complete yet. Functions
    // that need the size of an entry therefore have their bodies in Value.cpp.
    struct Entry;

    Table();
    Table(std::initializer_list<Entry> entries);
    Table(const Table& other);
    Table(Table&& other) noexcept;
    Table& operator=(Table other) noexcept;
    ~Table();

    const Value* find(std::string_view key) const;
    bool contains(std::string_view key) const { return find(key) != nullptr; }
    const Value& operator[](std::string_view key) const;    // an absent key reads as an empty value
    void set(std::string_view key, Value value);
    bool remove(std::string_view key);
    void merge(const Table& changes);    // removes the keys whose new value is empty

    size_t size() const;
    bool empty() const { return size() == 0; }
    void clear();
    const Entry* begin() const;
    const Entry* end() const;
    friend bool operator==(const Table& a, const Table& b);

private:
    // Sorted by key, with each key present once. The binary search behind find(), set() and
    // remove() relies on this.
    std::vector<Entry> entries_;
};

struct WrongKind : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// The kinds of a Value, in the order of Value::Kind.
using ValueData = std::variant<std::monostate, bool, uint8_t, int16_t, int32_t, int64_t, float, double, std::string, Bytes,
                               Vector3, Quaternion, Ref<Referable>, Asset<Resource>, std::vector<int32_t>,
                               std::vector<std::string>, std::vector<Value>, Table, std::map<int32_t, int32_t>>;

template<class T, class Variant>
inline constexpr bool isAlternativeOf = false;
// True only for an exact match with one of the kinds: int32_t is found, while uint32_t and const
// int32_t are not.
template<class T, class... Kinds>
inline constexpr bool isAlternativeOf<T, std::variant<Kinds...>> = (std::is_same_v<T, Kinds> || ...);

// This test and the next two recognise handles, resources and lists of whatever target or item
// type, so that store() and read() can treat each group in one branch.
template<class T>
inline constexpr bool isRef = false;
template<class T>
inline constexpr bool isRef<Ref<T>> = true;
template<class T>
inline constexpr bool isAsset = false;
template<class T>
inline constexpr bool isAsset<Asset<T>> = true;
template<class T>
inline constexpr bool isList = false;
template<class T>
inline constexpr bool isList<std::vector<T>> = true;
template<class T>
inline constexpr bool isList<List<T>> = true;

// The types that a Value can be made from. Those that aren't kinds themselves are converted by
// store() or by a constructor of their own.
template<class T>
inline constexpr bool fitsValue = isAlternativeOf<T, ValueData> || std::is_enum_v<T> || isRef<T> || isAsset<T> ||
                                  std::is_same_v<T, Value> || std::is_same_v<T, Name>;
// A list fits when its items fit, so lists of lists are accepted as well.
template<class T>
inline constexpr bool fitsValue<std::vector<T>> = fitsValue<T>;
template<class T>
inline constexpr bool fitsValue<List<T>> = fitsValue<T>;

// The values that messages, delayed calls, remote calls and properties carry. The widths of numbers are kept: an int16 isn't
// an int. Resources (records, textures) go by reference: receivers may keep them, and see later changes of the sender.
class Value {
public:
    // kind() casts the variant's index to this enum. A new kind must therefore take the same place
    // here, in ValueData and in kindNames in Value.cpp.
    enum class Kind : uint8_t {
        none,
        boolean,
        byte,
        int16,
        int32,
        int64,
        float32,
        float64,
        text,
        bytes,
        vector,
        quaternion,
        handle,
        resource,
        ints,
        texts,
        list,
        table,
        intMap
    };

    Value() = default;
    // Makes an empty value. Without this overload, nullptr would go to the constructor below,
    // which builds a std::string from its pointer.
    Value(std::nullptr_t) {}
    // The text is copied and must not be null.
    Value(const char* text) : data_(std::string(text)) {}
    Value(std::string_view text) : data_(std::string(text)) {}
    // Stored as plain text, so kind() says text, and a Name compares equal to a string with the
    // same characters.
    Value(Name name) : data_(name.text()) {}
    template<class T>
        requires(fitsValue<T> && !std::is_same_v<T, Value> && !std::is_same_v<T, Name>)
    Value(T value) : data_(store(std::move(value))) {}

    Kind kind() const { return static_cast<Kind>(data_.index()); }
    const char* kindName() const;
    bool empty() const { return data_.index() == 0; }
    const ValueData& data() const { return data_; }

    // Looks for exactly this kind and converts nothing: find<int32_t>() on an int16 gives null. T
    // has to be one of the kinds in ValueData.
    template<class T>
    const T* find() const {
        return std::get_if<T>(&data_);
    }
    // Lets the caller change the held value in place. The pointer is lost when the Value takes on
    // another kind.
    template<class T>
    T* find() {
        return std::get_if<T>(&data_);
    }

    // The value as a T; throws WrongKind when it is of another kind. Whole numbers convert to other whole numbers that can
    // hold them, every number converts to a float, and an empty value to an empty handle.
    template<class T>
    T as() const;
    template<class T>
    T as(T otherwise) const;    // `otherwise` when the value is of another kind

    std::string toText() const;    // readable form for logs and the test driver
    friend bool operator==(const Value& a, const Value& b);

private:
    template<class T>
    static ValueData store(T value);
    template<class T>
    bool read(T& into) const;
    bool wholeNumber(int64_t& into) const;
    bool number(double& into) const;
    [[noreturn]] void throwWrongKind(const char* wanted) const;
    ValueData data_;
};

// Defined only now, since it needs the complete Value.
struct Table::Entry {
    std::string key;
    Value value;
    friend bool operator==(const Entry&, const Entry&) = default;
};

template<class T>
ValueData Value::store(T value) {
    if constexpr (isAlternativeOf<T, ValueData>) {
        // Naming the kind outright keeps the width: an int16_t lands in int16 and not in int32.
        return ValueData(std::in_place_type<T>, std::move(value));
    } else if constexpr (std::is_enum_v<T>) {
        // Enums travel as int32, and read() casts them back.
        return static_cast<int32_t>(value);
    } else if constexpr (isRef<T>) {
        // The class of the target isn't kept in the kind; read() asks for it again with as().
        return Ref<Referable>(value);
    } else if constexpr (isAsset<T>) {
        return Asset<Resource>(value);
    } else {
        using Item = typename T::value_type;
        // Lists of int32_t, std::string or Value keep their item type. Others, such as a vector of
        // int16_t, become a list of values in which each item is converted on its own.
        if constexpr (isAlternativeOf<std::vector<Item>, ValueData>)
            return std::vector<Item>(std::move(value));
        else
            return std::vector<Value>(value.begin(), value.end());
    }
}

// Returns false when the value doesn't fit. By then `into` may already have been changed, so both
// forms of as() read into a fresh object and drop it on failure.
template<class T>
bool Value::read(T& into) const {
    if constexpr (std::is_same_v<T, Value>) {
        into = *this;
        return true;
    } else if constexpr (std::is_same_v<T, bool>) {
        const bool* flag = find<bool>();
        if (flag) into = *flag;
        return flag;
    } else if constexpr (std::is_integral_v<T> || std::is_enum_v<T>) {
        int64_t whole;
        if (!wholeNumber(whole)) return false;
        into = static_cast<T>(whole);
        // Casting back shows whether the number survived. For 300 read as uint8_t, the cast gives
        // 44, which isn't 300, so the read fails.
        return static_cast<int64_t>(into) == whole;
    } else if constexpr (std::is_floating_point_v<T>) {
        double value;
        if (!number(value)) return false;
        into = static_cast<T>(value);
        return true;
    } else if constexpr (std::is_same_v<T, Name>) {
        const std::string* text = find<std::string>();
        if (text) into = *text;
        return text;
    } else if constexpr (isRef<T>) {
        into = {};
        const Ref<Referable>* handle = find<Ref<Referable>>();
        if (handle && *handle) into = handle->template as<typename T::Target>();
        // An unset handle reads as unset, and so does an empty value. A set handle must still be
        // set after as(), otherwise the read fails instead of passing for an unset one.
        return handle ? !*handle || into : empty();
    } else if constexpr (isAsset<T>) {
        into = {};
        const Asset<Resource>* resource = find<Asset<Resource>>();
        if (resource && *resource) into = resource->template as<typename T::Target>();
        // The same rule as for handles.
        return resource ? !*resource || into : empty();
    } else if constexpr (isList<T>) {
        using Item = typename T::value_type;
        if constexpr (isAlternativeOf<std::vector<Item>, ValueData>) {
            // The stored list already has the wanted item type, so it is copied whole.
            if (auto* same = find<std::vector<Item>>()) {
                into = *same;
                return true;
            }
        }
        auto readItems = [&](const auto& items) {
            into.clear();
            for (const auto& item : items) {
                // Items are converted one by one under the rules of this function, so the ints 1
                // and 2 can be read as floats. One item that doesn't fit fails the entire list,
                // while an empty list fits any item type.
                if (!Value(item).read(into.emplace_back())) return false;
            }
            return true;
        };
        if (auto* mixed = find<std::vector<Value>>()) return readItems(*mixed);
        if (auto* ints = find<std::vector<int32_t>>()) return readItems(*ints);
        if (auto* texts = find<std::vector<std::string>>()) return readItems(*texts);
        return false;
    } else {
        // The types left over, such as texts, vectors and tables, have to match their kind
        // exactly.
        static_assert(isAlternativeOf<T, ValueData>, "no value holds this type");
        const T* same = find<T>();
        if (same) into = *same;
        return same;
    }
}

template<class T>
T Value::as() const {
    T result{};
    if (!read(result)) throwWrongKind(typeid(T).name());
    return result;
}

template<class T>
T Value::as(T otherwise) const {
    T result{};
    return read(result) ? result : otherwise;
}

}
