/*
 * Converts a card to its short code and back, and to JSON.
 */
#include "game/catalogue/CardProgress.h"

#include "engine/base/Type.h"
#include "game/core/serverCodes.h"

namespace tess {

void CardProgress::describe(Describe<CardProgress>& card) {
    card.field("index", &CardProgress::index)
        .field("levelCard", &CardProgress::levelCard)
        .field("hidden", &CardProgress::hidden);
}

CardProgress CardProgress::ofCode(std::string_view code) {
    // Tested first, because the stars are a mark and not digits to decode.
    if (code == "***") return {};
    return {DecodeServerCode(code.substr(0, 2)), DecodeServerCode(code.substr(2))};
}

// The code has no place for hidden, so ofCode returns a card that isn't hidden.
std::string CardProgress::code() const { return *this ? GetServerCode(index, 2) + GetServerCode(levelCard, 1) : "***"; }

Json toJson(const CardProgress& card) { return card ? Json(card.code()) : Json(); }

}
