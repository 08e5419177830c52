/*
 * Reads JSON text into a tree of Json values, writes the tree back compactly and gives checked
 * access to its parts. Builder assembles the tree from the events of the nlohmann parser; writing
 * recurses over it and uses the library for single values. An object is a list of members in text
 * order where a name may occur twice, and find and set then use the last one.
 */
#include "engine/base/Json.h"

#include "engine/base/format.h"

#include <nlohmann/json.hpp>

namespace tess {

namespace {

// Indexed by data_.index() in throwWrongKind, so the order must match the variant's alternatives,
// as Kind does.
constexpr const char* kindNames[] = {"null",   "true or false", "a whole number", "a real number",
                                     "a text", "an array",      "an object"};
constexpr size_t deepest = 200;    // the deepest nesting that is read, since recursive functions walk and free the tree

// Keeps the unfinished containers on a stack, innermost last. For {"a":[1,2]} the object is
// opened, the key adds member "a" with a null, the array is opened and takes 1 and 2, its end puts
// it into "a", and the object's end puts that into result.
class Builder : public nlohmann::json_sax<nlohmann::json> {
public:
    Json result;

    bool null() override { return put(nullptr); }
    bool boolean(bool value) override { return put(value); }
    bool number_integer(int64_t value) override { return put(value); }
    // Json stores whole numbers as int64_t. 9223372036854775807 still fits; one more becomes a
    // real, which can lose low digits.
    bool number_unsigned(uint64_t value) override {
        return value > INT64_MAX ? put(static_cast<double>(value)) : put(static_cast<int64_t>(value));
    }
    bool number_float(double value, const std::string&) override { return put(value); }
    bool string(std::string& value) override { return put(std::move(value)); }
    bool binary(nlohmann::json::binary_t&) override { return false; }
    bool start_array(size_t) override { return open(); }
    bool start_object(size_t) override { return open(); }
    // close() pops the container before put runs, so put sees the parent on top. The end event
    // tells [] from {}, since both leave an empty Open.
    bool end_array() override { return put(std::move(close().items)); }
    bool end_object() override { return put(Json::object(std::move(close().members))); }
    bool key(std::string& name) override {
        open_.back().members.emplace_back(std::move(name), nullptr);
        return true;
    }
    bool parse_error(size_t, const std::string&, const nlohmann::detail::exception& error) override {
        throw JsonError(error.what());
    }

private:
    struct Open {
        std::vector<Json> items;
        std::vector<Json::Member> members;    // the last member has no value yet
    };

    bool put(Json value) {
        // With nothing open, the value is the whole document. Otherwise a parent without members
        // must be an array, because in an object a key comes before each value.
        if (open_.empty())
            result = std::move(value);
        else if (Open& parent = open_.back(); !parent.members.empty())
            parent.members.back().second = std::move(value);
        else
            parent.items.push_back(std::move(value));
        return true;
    }
    bool open() {
        // Tested before the push: 200 open containers are accepted, the 201st throws.
        if (open_.size() == deepest) throw JsonError("nested deeper than " + std::to_string(deepest));
        open_.emplace_back();
        return true;
    }
    Open close() {
        Open done = std::move(open_.back());
        open_.pop_back();
        return done;
    }

    std::vector<Open> open_;
};

// The library writes 1.0 with its fraction, so it reads back as a real. Invalid UTF-8 is replaced
// instead of throwing, and NaN or infinity becomes null.
void writeScalar(std::string& to, const auto& value) {
    to += nlohmann::json(value).dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
}

void write(std::string& to, const Json& value) {
    const char* between = "";
    switch (value.kind()) {
    case Json::Kind::null: to += "null"; break;
    case Json::Kind::boolean: writeScalar(to, value.as<bool>()); break;
    case Json::Kind::whole: writeScalar(to, value.as<int64_t>()); break;
    case Json::Kind::real: writeScalar(to, value.as<double>()); break;
    case Json::Kind::text: writeScalar(to, value.as<std::string>()); break;
    case Json::Kind::array:
        to += '[';
        for (const Json& item : value) {
            to += between;
            write(to, item);
            between = ",";
        }
        to += ']';
        break;
    case Json::Kind::object:
        to += '{';
        for (const auto& [name, member] : value.members()) {
            to += between;
            writeScalar(to, name);
            to += ':';
            write(to, member);
            between = ",";
        }
        to += '}';
        break;
    }
}

}

Json Json::object(std::vector<Member> members) {
    Json result;
    // Sets data_ directly because the constructors that take a vector make arrays.
    result.data_ = std::move(members);
    return result;
}

Json Json::parse(std::string_view text) {
    Builder builder;
    // The returned flag isn't needed, as parse_error throws. Text left over after the value is a
    // mistake too.
    nlohmann::json::sax_parse(text.begin(), text.end(), &builder);
    return std::move(builder.result);
}

std::string Json::write() const {
    std::string text;
    tess::write(text, *this);
    return text;
}

std::string Json::text() const {
    switch (kind()) {
    case Kind::null: return "";
    case Kind::boolean: return std::get<bool>(data_) ? "true" : "false";
    case Kind::whole: return std::to_string(std::get<int64_t>(data_));
    case Kind::real: return shortest(std::get<double>(data_));
    case Kind::text: return std::get<std::string>(data_);
    default: throwWrongKind("a single value");
    }
}

const std::vector<Json::Member>& Json::members() const {
    if (auto* members = std::get_if<std::vector<Member>>(&data_)) return *members;
    throwWrongKind("an object");
}

const Json* Json::find(std::string_view name) const {
    // Searches from the back, since the last member counts when a name occurs twice.
    for (auto member = members().rbegin(); member != members().rend(); ++member)
        if (member->first == name) return &member->second;
    return nullptr;
}

const Json& Json::operator[](std::string_view name) const {
    if (const Json* value = find(name)) return *value;
    throw JsonError("no member \"" + std::string(name) + "\"");
}

void Json::set(std::string_view name, Json value) {
    // find throws unless this is an object, so a null value doesn't turn into one and std::get
    // below can't fail. The const_cast is allowed because set itself isn't const.
    if (const Json* there = find(name))
        const_cast<Json&>(*there) = std::move(value);
    else
        std::get<std::vector<Member>>(data_).emplace_back(name, std::move(value));
}

const std::vector<Json>& Json::items() const {
    if (auto* items = std::get_if<std::vector<Json>>(&data_)) return *items;
    throwWrongKind("an array");
}

const Json& Json::operator[](size_t index) const {
    if (index < items().size()) return items()[index];
    throw JsonError("no item " + std::to_string(index) + " in an array of " + std::to_string(items().size()));
}

size_t Json::size() const { return kind() == Kind::object ? members().size() : items().size(); }

void Json::add(Json item) {
    // Called for its check alone: a wrong kind gives a JsonError here instead of
    // std::bad_variant_access below.
    items();
    std::get<std::vector<Json>>(data_).push_back(std::move(item));
}

void Json::throwWrongKind(const char* wanted) const {
    throw JsonError(std::string(wanted) + " is wanted, not " + kindNames[data_.index()]);
}

}
