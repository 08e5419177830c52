/*
 * Packs a Value as a tag and the data that belongs to it, and reads it back. Writer picks the
 * overload for the type that the Value holds, Reader picks the case for the tag, and both call
 * themselves for the items of lists and tables. Handles travel as numbers, which a References
 * object translates on either side. What can't be sent throws WrongKind, while bytes that break
 * the format throw std::invalid_argument.
 */
#include "engine/wire/values.h"

#include "engine/wire/packing.h"

#include <limits>

namespace tess {

namespace {

// The position of a name is its number in the packed bytes, so inserting or moving one changes the
// meaning of values packed before. A bool needs no data, as it has a tag for each state.
enum class Tag : uint8_t {
    none,
    no,
    yes,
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
    view,
    player,
    ints,
    texts,
    list,
    table,
    intMap
};

class Writer {
public:
    Writer(ByteWriter& to, References* references) : to_(to), references_(references) {}

    // Items of lists and tables come back through here. The private overloads all take a depth so
    // that this one call fits them, but only lists and tables use it.
    void write(const Value& value, int depth) {
        std::visit([&](const auto& data) { write(data, depth); }, value.data());
    }

private:
    template<class T>
    void number(Tag tag, T value) {
        to_.write(tag);
        to_.write(value);
    }
    template<class Items>
    void count(Tag tag, const Items& items) {
        // The count is sent in 16 bits, so 65535 items are the most; one more would wrap to 0.
        if (items.size() > std::numeric_limits<uint16_t>::max()) throw WrongKind("a value is too long to be sent");
        number(tag, static_cast<uint16_t>(items.size()));
    }
    template<class Vector>
    void coordinates(Tag tag, const Vector& vector) {
        // Reader refuses the same vectors, so this error reaches the sender and not the receiver.
        if (!isUsable(vector)) throw WrongKind("a vector without a usable length can't be sent");
        to_.write(tag);
        for (int i = 0; i < vector.length(); ++i) to_.write(vector[i]);
    }
    static int below(int depth) {
        // The outermost value has depth 0. The limit is tested for each item, so a list at the
        // deepest level may exist as long as it is empty.
        if (depth == deepestNesting) throw WrongKind("a value nests too deep to be sent");
        return depth + 1;
    }

    void write(std::monostate, int) { to_.write(Tag::none); }
    void write(bool value, int) { to_.write(value ? Tag::yes : Tag::no); }
    void write(uint8_t value, int) { number(Tag::byte, value); }
    void write(int16_t value, int) { number(Tag::int16, value); }
    void write(int32_t value, int) { number(Tag::int32, value); }
    void write(int64_t value, int) { number(Tag::int64, value); }
    void write(float value, int) { number(Tag::float32, value); }
    void write(double value, int) { number(Tag::float64, value); }
    void write(const std::string& text, int) {
        to_.write(Tag::text);
        to_.writeText(text);
    }
    void write(const Bytes& bytes, int) {
        count(Tag::bytes, bytes);
        to_.write(ByteView(bytes));
    }
    void write(const Vector3& value, int) { coordinates(Tag::vector, value); }
    void write(const Quaternion& value, int) { coordinates(Tag::quaternion, value); }
    void write(const Ref<Referable>& target, int) {
        if (target && !references_) throw WrongKind("a handle can't be sent from here");
        // An empty handle is sent as a default Reference and needs no References object, so it can
        // be written from anywhere.
        Reference reference = target ? references_->numberOf(target) : Reference();
        // Whatever isn't a view gets the tag for players.
        number(reference.to == Reference::To::view ? Tag::view : Tag::player, reference.number);
    }
    void write(const Asset<Resource>&, int) { throw WrongKind("a resource can't be sent to other players"); }
    void write(const std::vector<int32_t>& ints, int) {
        count(Tag::ints, ints);
        for (int32_t item : ints) to_.write(item);
    }
    void write(const std::vector<std::string>& texts, int) {
        count(Tag::texts, texts);
        for (const std::string& text : texts) to_.writeText(text);
    }
    void write(const std::vector<Value>& list, int depth) {
        count(Tag::list, list);
        for (const Value& item : list) write(item, below(depth));
    }
    void write(const Table& table, int depth) {
        count(Tag::table, table);
        // Reader demands ascending keys, so the table has to hand them out in that order.
        for (const auto& [key, value] : table) {
            to_.writeText(key);
            write(value, below(depth));
        }
    }
    void write(const std::map<int32_t, int32_t>& map, int) {
        count(Tag::intMap, map);
        for (auto [key, value] : map) {
            to_.write(key);
            to_.write(value);
        }
    }

    ByteWriter& to_;
    References* references_;
};

class Reader {
public:
    Reader(ByteReader& from, References* references) : from_(from), references_(references) {}

    // Consumes exactly the bytes of one value, so that the next one can be read right after it.
    // The depth has the same meaning as in Writer.
    Value read(int depth) {
        switch (from_.read<Tag>()) {
        case Tag::none: return {};
        case Tag::no: return false;
        case Tag::yes: return true;
        case Tag::byte: return from_.read<uint8_t>();
        case Tag::int16: return from_.read<int16_t>();
        case Tag::int32: return from_.read<int32_t>();
        case Tag::int64: return from_.read<int64_t>();
        case Tag::float32: return from_.read<float>();
        case Tag::float64: return from_.read<double>();
        case Tag::text: return from_.readText();
        case Tag::bytes: return from_.readBytes(from_.read<uint16_t>());
        case Tag::vector: return coordinates<Vector3>();
        case Tag::quaternion: return coordinates<Quaternion>();
        case Tag::view: return reference(Reference::To::view);
        case Tag::player: return reference(Reference::To::player);
        case Tag::ints: return items<int32_t>([&] { return from_.read<int32_t>(); });
        case Tag::texts: return items<std::string>([&] { return from_.readText(); });
        case Tag::list: return items<Value>([&] { return read(below(depth)); });
        case Tag::table: return table(depth);
        case Tag::intMap: return intMap();
        }
        // The tag is a raw byte from outside and may have no name in the enum; such a byte matches
        // no case and ends up here.
        throw std::invalid_argument("an unknown kind of value");
    }

private:
    static int below(int depth) {
        // The same limit as in Writer, so nothing that could be written is refused for its depth.
        if (depth == deepestNesting) throw std::invalid_argument("a value nests too deep");
        return depth + 1;
    }
    template<class Vector>
    Vector coordinates() {
        Vector vector;
        for (int i = 0; i < vector.length(); ++i) vector[i] = from_.read<float>();
        if (!isUsable(vector)) throw std::invalid_argument("a vector without a usable length");
        return vector;
    }
    Ref<Referable> reference(Reference::To to) {
        // The number is read even if nobody can look it up, or the next value would begin in the
        // middle of this one.
        int32_t number = from_.read<int32_t>();
        // Without a References object the handle comes out empty, whereas Writer throws in that
        // case.
        return references_ ? references_->find({to, number}) : nullptr;
    }
    // Items are made one by one: a count that the bytes don't hold costs nothing.
    template<class Item, class ReadItem>
    std::vector<Item> items(ReadItem readItem) {
        std::vector<Item> items;
        for (int left = from_.read<uint16_t>(); left > 0; --left) items.push_back(readItem());
        return items;
    }
    // Keys come in ascending order, which also keeps the insertions cheap.
    Table table(int depth) {
        Table table;
        std::string last;
        for (int left = from_.read<uint16_t>(); left > 0; --left) {
            std::string key = from_.readText();
            // Equal keys are refused too, so no entry can replace an earlier one. The first key
            // has nothing to be compared with.
            if (!table.empty() && key <= last) throw std::invalid_argument("the keys of a table are out of order");
            table.set(key, read(below(depth)));
            // Only now may the key be moved from, since the table has been given it in the line
            // above.
            last = std::move(key);
        }
        return table;
    }
    std::map<int32_t, int32_t> intMap() {
        std::map<int32_t, int32_t> map;
        for (int left = from_.read<uint16_t>(); left > 0; --left) {
            // Needs a statement of its own: in an assignment the right side is evaluated first, so
            // reading both in one line would take the value for the key.
            int32_t key = from_.read<int32_t>();
            // Order isn't checked here, and of two equal keys the later one wins.
            map[key] = from_.read<int32_t>();
        }
        return map;
    }

    ByteReader& from_;
    References* references_;
};

}

void writeValue(ByteWriter& to, const Value& value, References* references) { Writer(to, references).write(value, 0); }
Value readValue(ByteReader& from, References* references) { return Reader(from, references).read(0); }

Value readWholeValue(ByteView bytes, References* references) {
    ByteReader reader(bytes);
    Value value = readValue(reader, references);
    // Bytes left over mean that the sender packed something else than a single value, so the whole
    // is refused.
    if (reader.left() > 0) throw std::invalid_argument("more than one value where one is expected");
    return value;
}

// No count is written in front, so the end of the bytes is the end of the values. No values give
// no bytes.
Bytes writeValues(std::span<const Value> values, References* references) {
    ByteWriter writer;
    for (const Value& value : values) writeValue(writer, value, references);
    return writer.take();
}

// Reads until nothing is left, so the bytes must hold nothing but values. If one of them is
// broken, the exception discards those before it as well.
std::vector<Value> readValues(ByteView bytes, References* references) {
    ByteReader reader(bytes);
    std::vector<Value> values;
    while (reader.left() > 0) values.push_back(readValue(reader, references));
    return values;
}

}
