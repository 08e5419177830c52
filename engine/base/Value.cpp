/*
 * Keeps tables as vectors sorted by key, and turns values into numbers, names of kinds and
 * readable text. Lookups and changes of a table first ask place() for the position of a key and
 * then compare the key found there, so each change has to leave the entries sorted. The number
 * readers and toText() visit the variant with a generic lambda whose branch is chosen at compile
 * time by the held type. Nested lists and tables are printed by calling toText() again on their
 * items.
 */
#include "engine/base/Value.h"

#include "engine/base/demangle.h"
#include "engine/base/format.h"

#include <algorithm>

namespace tess {

namespace {

// Binary search for the first entry whose key isn't less than `key`. In a table with a and c,
// looking for b gives the position of c, which is also where b has to be inserted. The result may
// be the end, or an entry with another key, so callers check both.
auto place(auto& entries, std::string_view key) {
    return std::lower_bound(entries.begin(), entries.end(), key,
                            [](const Table::Entry& entry, std::string_view key) { return entry.key < key; });
}

// Read with the variant's index, so the order must match ValueData and Value::Kind.
const char* const kindNames[] = {"none",     "bool",      "byte",  "int16",  "int",        "int64",  "float",
                                 "double",   "text",      "bytes", "vector", "quaternion", "handle", "resource",
                                 "int list", "text list", "list",  "table",  "int map"};

}

Table::Table() = default;
// The entries may come in any order, as set() sorts them in. Of two with the same key, the later
// one wins.
Table::Table(std::initializer_list<Entry> entries) {
    for (const Entry& entry : entries) set(entry.key, entry.value);
}
Table::Table(const Table& other) = default;
Table::Table(Table&& other) noexcept = default;
Table::~Table() = default;
// The parameter is already a copy or a moved table, so only a swap is left to do, and the old
// entries go away with it.
Table& Table::operator=(Table other) noexcept {
    entries_.swap(other.entries_);
    return *this;
}

size_t Table::size() const { return entries_.size(); }
void Table::clear() { entries_.clear(); }
const Table::Entry* Table::begin() const { return entries_.data(); }
const Table::Entry* Table::end() const { return entries_.data() + entries_.size(); }

// The pointer leads into the vector: a later set(), remove() or clear() can leave it dangling.
const Value* Table::find(std::string_view key) const {
    auto entry = place(entries_, key);
    return entry != entries_.end() && entry->key == key ? &entry->value : nullptr;
}

// Unlike std::map, this doesn't add the key. Absent keys share one static empty value.
const Value& Table::operator[](std::string_view key) const {
    static const Value none;
    const Value* found = find(key);
    return found ? *found : none;
}

// Inserting at the found position keeps the order. An empty value is stored like any other and its
// key stays; only merge() takes it as a removal.
void Table::set(std::string_view key, Value value) {
    auto entry = place(entries_, key);
    if (entry != entries_.end() && entry->key == key)
        entry->value = std::move(value);
    else
        entries_.insert(entry, {std::string(key), std::move(value)});
}

bool Table::remove(std::string_view key) {
    auto entry = place(entries_, key);
    if (entry == entries_.end() || entry->key != key) return false;
    entries_.erase(entry);
    return true;
}

void Table::merge(const Table& changes) {
    for (const auto& [key, value] : changes) {
        // When the key is absent anyway, remove() returns false and nothing changes.
        if (value.empty())
            remove(key);
        else
            set(key, value);
    }
}

// Both sides are sorted, so the order in which keys were set doesn't matter. A key with an empty
// value still differs from an absent key.
bool operator==(const Table& a, const Table& b) { return a.entries_ == b.entries_; }

// The kind counts too: an int16 of 1 doesn't equal an int of 1.
bool operator==(const Value& a, const Value& b) { return a.data_ == b.data_; }

const char* Value::kindName() const { return kindNames[data_.index()]; }

bool Value::wholeNumber(int64_t& into) const {
    return std::visit(
        [&](const auto& value) {
            using T = std::decay_t<decltype(value)>;
            // C++ counts bool as an integral type, so it is excluded here; otherwise true would
            // read as 1. The kinds that remain, byte to int64, all fit into an int64_t.
            if constexpr (std::is_integral_v<T> && !std::is_same_v<T, bool>) {
                into = value;
                return true;
            } else {
                return false;
            }
        },
        data_);
}

bool Value::number(double& into) const {
    return std::visit(
        [&](const auto& value) {
            using T = std::decay_t<decltype(value)>;
            if constexpr (std::is_arithmetic_v<T> && !std::is_same_v<T, bool>) {
                // An int64 beyond 2^53 may be rounded here, as a double has no more digits.
                into = static_cast<double>(value);
                return true;
            } else {
                return false;
            }
        },
        data_);
}

void Value::throwWrongKind(const char* wanted) const {
    throw WrongKind(std::string("a ") + kindName() + " where " + demangle(wanted) + " is expected");
}

std::string Value::toText() const {
    auto joined = [](const auto& items, auto&& text) {
        std::string all = "[";
        for (const auto& item : items) {
            // The opening bracket alone has size 1, so no comma comes before the first item.
            if (all.size() > 1) all += ", ";
            all += text(item);
        }
        return all + "]";
    };
    return std::visit(
        [&](const auto& value) -> std::string {
            using T = std::decay_t<decltype(value)>;
            // The test for bool has to come before the one for integers, or true would print as 1.
            // A byte prints as a number, not as a character, because std::to_string widens it.
            if constexpr (std::is_same_v<T, std::monostate>)
                return "none";
            else if constexpr (std::is_same_v<T, bool>)
                return value ? "true" : "false";
            else if constexpr (std::is_integral_v<T>)
                return std::to_string(value);
            else if constexpr (std::is_floating_point_v<T>)
                return shortest(value);
            else if constexpr (std::is_same_v<T, std::string>)
                return value;
            else if constexpr (std::is_same_v<T, Bytes>)
                return std::to_string(value.size()) + " bytes";
            else if constexpr (std::is_same_v<T, Vector3>)
                return shortest(value.x) + " " + shortest(value.y) + " " + shortest(value.z);
            else if constexpr (std::is_same_v<T, Quaternion>)
                return Value(anglesOf(value)).toText();
            else if constexpr (std::is_same_v<T, Ref<Referable>>)
                return value ? "#" + std::to_string(value.key()) : "none";
            else if constexpr (std::is_same_v<T, Asset<Resource>>)
                return value ? value->path() : "none";
            else if constexpr (std::is_same_v<T, std::vector<Value>>)
                return joined(value, [](const Value& item) { return item.toText(); });
            else if constexpr (std::is_same_v<T, Table>)
                return joined(value, [](const Table::Entry& entry) { return entry.key + ": " + entry.value.toText(); });
            else if constexpr (std::is_same_v<T, std::map<int32_t, int32_t>>)
                return joined(value, [](const auto& entry) {
                    return std::to_string(entry.first) + ": " + std::to_string(entry.second);
                });
            else
                return joined(value, [](const auto& item) { return Value(item).toText(); });
        },
        data_);
}

}
