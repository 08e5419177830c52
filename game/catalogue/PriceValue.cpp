/*
 * Turns a price text into a PriceValue, taking off the mark before parsing the number.
 */
#include "game/catalogue/PriceValue.h"

#include "game/core/DataUtils.h"

namespace tess {

PriceValue PriceValue::Parse(std::string_view text) {
    bool isMarked = text.ends_with('g');
    if (isMarked) text.remove_suffix(1);
    return {DataUtils::ParseInt(text), isMarked};
}

}
