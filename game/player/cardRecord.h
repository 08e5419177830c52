#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace tess {

// The cards of an avatar as text for the other clients: "7;2;-1;12;0;-1" is card 7 at level 2, no card, card 12 at level 0
// and no card.
struct WornCard {
    int index = -1;    // −1: none
    int level = 0;
    friend bool operator==(const WornCard&, const WornCard&) = default;
};

std::string cardRecord(std::span<const WornCard> slots);
// Returns only cards that exist, with levels up to 4, and none when the text is no record.
std::optional<std::vector<WornCard>> readCardRecord(std::string_view text, int cardCount);

}
