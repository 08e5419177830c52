#include "game/server/signedAnswer.h"

#include "engine/base/digest.h"
#include "game/core/AuxFunc.h"
#include "game/core/DataUtils.h"

namespace tess {

List<int64_t> readNumberList(std::string_view text) {
    List<int64_t> numbers;
    if (text.empty()) return numbers;
    for (std::string_view piece : StringExtensions::Pieces(text, ';')) numbers.push_back(DataUtils::ParseLong(piece));
    return numbers;
}

int64_t SignedAnswer::number(size_t field) const { return field < fields.size() ? DataUtils::ParseLong(fields[field]) : 0; }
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
    return SignedAnswer{List<std::string>(pieces.begin(), pieces.end()), DataUtils::ParseLong(time)};
}

}
