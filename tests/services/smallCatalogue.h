#pragma once

#include "services/gameserver/Catalogue.h"

namespace tess {

// One or two of everything, for tests that have no content at hand.
inline Catalogue smallCatalogue() {
    return Catalogue(Json::parse(R"({
        "newAccount": {"money": 500, "glory": 100, "experience": 0, "things": ["k0;1", "i0;9"], "slots": ["i0"]},
        "loginBonus": ["i1;1", "$;5", "i1;1", "i0;5", "i1;1"], "caseForDoubles": "i0",
        "socialQuest": {"missions": 1, "money": 5, "things": []},
        "bank": ["1;1;0", "1;1;0", "1;1;0", "1;1;0", "1;1;0", "1;1;0"],
        "vip": [10, 50, 150],
        "parameters": {"levels": [0, 1], "prices": [10, 0], "values": [[1, 2], [1, 2], [1, 2], [1, 2]]},
        "ammunition": [[10, 20, 30]],
        "upgrades": {"shares": [0.2], "least": 5},
        "packs": [], "offers": [], "missions": [], "tasks": [], "infection": {},
        "items": [{"price": 10}, {"price": 0, "chest": {"rarity": 0, "cards": 2, "money": [5], "odds": [70, 25], "characters": [[1, 50]]}}],
        "weapons": [{"price": 100, "steps": [1, 3, 3, 3, 3]}],
        "special": [[10, 50, 200]],
        "clothes": [10], "skins": [0, 10],
        "weaponSkins": [{"price": 10, "weapon": 0}],
        "characters": [[0, 1], [2]], "looks": 3, "lookParts": [[0, 0], [1, 0], [0, 0]],
        "cards": [0, 1, 2], "cardCategories": [0, 1, 1], "cardPrices": [10], "cardPlaces": [0, 0, 0],
        "glory": [[5, "i1"], [10, "k1"], [15, "$5"]],
        "characterLevels": [0, 100], "characterPrices": [100], "levels": [0, 500]
    })"));
}

}
