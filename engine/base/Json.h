#pragma once

#include <cstdint>
#include <ranges>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

namespace tess {

struct JsonError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

class Json;

// A type has its own form in JSON when a function  Json toJson(const T&)  stands beside it.
template<class T>
concept HasJsonForm = !std::same_as<T, Json> && requires(const T& value) {
    { toJson(value) } -> std::same_as<Json>;
};
template<class T>
concept JsonItems = !std::same_as<T, Json> && !std::convertible_to<T, std::string_view> && std::ranges::input_range<T>;

// A JSON value. Reading is strict: a missing member, a bad index and a wrong kind throw JsonError.
//
//     Json answer = Json::parse(text);
//     int money = answer["money"][1].as<int>();
//     for (const Json& item : answer["items"]) add(item["name"].text());
//
//     Json battle = Json::object({{"map", name}, {"kills", Json::array(3, 0.5f, "x")}});
//     std::string text = battle.write();
class Json {
public:
    enum class Kind { null, boolean, whole, real, text, array, object };
    using Member = std::pair<std::string, Json>;

    Json() = default;
    Json(std::nullptr_t) {}
    Json(bool value) : data_(value) {}
    Json(std::integral auto value) : data_(static_cast<int64_t>(value)) {}
    Json(std::floating_point auto value) : data_(static_cast<double>(value)) {}
    Json(const char* text) : data_(std::string(text)) {}
    Json(std::string_view text) : data_(std::string(text)) {}
    Json(std::string text) : data_(std::move(text)) {}
    Json(std::vector<Json> items) : data_(std::move(items)) {}
    template<HasJsonForm T>
    Json(const T& value) : Json(toJson(value)) {}
    template<JsonItems T>
    Json(const T& items) : data_(std::vector<Json>(std::ranges::begin(items), std::ranges::end(items))) {}

    template<class... Items>
    static Json array(const Items&... items) {
        return Json(std::vector<Json>{Json(items)...});
    }
    static Json object(std::vector<Member> members = {});

    static Json parse(std::string_view text);
    std::string write() const;

    Kind kind() const { return static_cast<Kind>(data_.index()); }
    bool isNull() const { return kind() == Kind::null; }

    // The value as this type; throws JsonError for another kind. Whole numbers also read as reals and as types that fit.
    template<class T>
    T as() const;
    // Any scalar as text, so that 12 and "12" read alike; null is the empty text.
    std::string text() const;

    const Json& operator[](std::string_view member) const;
    const Json* find(std::string_view member) const;    // null when the member is absent; throws when this is no object
    bool has(std::string_view member) const { return find(member); }
    const std::vector<Member>& members() const;    // in the order of the text
    void set(std::string_view member, Json value);

    const Json& operator[](size_t index) const;
    const std::vector<Json>& items() const;
    auto begin() const { return items().begin(); }
    auto end() const { return items().end(); }
    size_t size() const;    // number of items or members
    void add(Json item);

    friend bool operator==(const Json&, const Json&) = default;

private:
    [[noreturn]] void throwWrongKind(const char* wanted) const;
    std::variant<std::monostate, bool, int64_t, double, std::string, std::vector<Json>, std::vector<Member>> data_;
};

template<class T>
T Json::as() const {
    if constexpr (std::is_same_v<T, bool>) {
        if (auto* flag = std::get_if<bool>(&data_)) return *flag;
        throwWrongKind("true or false");
    } else if constexpr (std::is_integral_v<T>) {
        auto* whole = std::get_if<int64_t>(&data_);
        if (whole && std::in_range<T>(*whole)) return static_cast<T>(*whole);
        throwWrongKind("a whole number in its range");
    } else if constexpr (std::is_floating_point_v<T>) {
        if (auto* whole = std::get_if<int64_t>(&data_)) return static_cast<T>(*whole);
        if (auto* real = std::get_if<double>(&data_)) return static_cast<T>(*real);
        throwWrongKind("a number");
    } else {
        static_assert(std::is_same_v<T, std::string>);
        if (auto* text = std::get_if<std::string>(&data_)) return *text;
        throwWrongKind("a text");
    }
}

}
