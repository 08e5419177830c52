#include "game/server/signedAnswer.h"

#include "engine/base/digest.h"
#include "game/core/AuxFunc.h"

#include <charconv>

namespace tess {

namespace {

int64_t parse(std::string_view text) {
    int64_t number = 0;
    auto [read, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || read != text.data() + text.size())
        throw std::invalid_argument("\"" + std::string(text) + "\" is no whole number");
    return number;
}

}

List<int64_t> readNumberList(std::string_view text) {
    List<int64_t> numbers;
    if (text.empty()) return numbers;
    for (std::string_view piece : StringExtensions::Pieces(text, ';')) numbers.push_back(parse(piece));
    return numbers;
}

int64_t SignedAnswer::number(size_t field) const { return field < fields.size() ? parse(fields[field]) : 0; }
List<int64_t> SignedAnswer::list(size_t field) const {
    return field < fields.size() ? readNumberList(fields[field]) : List<int64_t>();
}

std::optional<SignedAnswer> readSignedAnswer(std::string_view text, int account, std::string_view key) {
    constexpr size_t leastFields = 5;
    List<std::string_view> pieces = StringExtensions::Pieces(text, '^');
    if (pieces.size() < leastFields) return std::nullopt;
    const std::string_view time = pieces.back(), digest = pieces[pieces.size() - 2];
    pieces.resize(pieces.size() - 2);

    std::string proven = std::to_string(account);
    for (size_t i = 2; i < pieces.size(); ++i) proven += pieces[i];
    if (md5(proven.append(time).append(key)) != digest) return std::nullopt;
    return SignedAnswer{List<std::string>(pieces.begin(), pieces.end()), parse(time)};
}

}
