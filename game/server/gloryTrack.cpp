/*
 * Builds the list of rewards that a player earns as his glory grows. gloryTrack climbs from 0,
 * asking nextGloryThreshold for each step, and gives every threshold a character, money or a
 * chest. The choice depends on what came before, so the track has to be built from its start in
 * one pass.
 */
#include "game/server/gloryTrack.h"

#include "engine/base/Log.h"
#include "game/catalogue/ChestParamsObj.h"

#include <algorithm>

namespace tess {

namespace {

// The chests of the track. Above 3000 points, the better ones come at regular distances.
struct Chests {
    // Counts only the chests above 3000 points; the seventh of them starts the pattern again.
    int place = 0;
    int at(int threshold) {
        constexpr int regular = 3000, rare[] = {450, 1500, 1900, 2700}, legendary[] = {2500, 3000};
        if (threshold > regular) {
            constexpr int pattern[] = {commonChest, commonChest, rareChest, commonChest, commonChest, legendaryChest};
            return pattern[place++ % std::size(pattern)];
        }
        if (std::ranges::find(rare, threshold) != std::end(rare)) return rareChest;
        return std::ranges::find(legendary, threshold) != std::end(legendary) ? legendaryChest : commonChest;
    }
};

}

int nextGloryThreshold(const List<GloryGradation>& steps, int threshold) {
    for (const GloryGradation& rule : steps) {
        // The first rule that holds wins, so the order of the rules matters. With a threshold of
        // 100, an Equally rule for 100 holds, but a rule for less than 100 doesn't.
        const bool holds =
            rule.typeIf == GloryGradation::TypeIf::Equally ? threshold == rule.maxGlory : threshold < rule.maxGlory;
        if (holds) return threshold + rule.cutGlory;
    }
    return threshold;
}

List<GloryReward> gloryTrack(const List<GloryGradation>& steps, const List<int>& characters) {
    constexpr int money[] = {100, 100, 150, 200, 250, 200, 200, 300, 300, 400, 400, 500, 500, 600, 600, 700, 850, 1000};
    const int end = steps.empty() ? 0 : steps.back().maxGlory;
    List<GloryReward> track;
    Chests chests;
    size_t character = 0, amount = 0;
    int characterStep = 10;    // the first character comes at 10 points or more, the others from 200 on
    bool chestWasLast = false;
    for (int threshold = 0; threshold < end;) {
        const int next = nextGloryThreshold(steps, threshold);
        // Without this stop, a step of zero would repeat the same threshold without end.
        if (next <= threshold) {
            logError("the glory track ends at " + std::to_string(threshold) + ", because no rule has a higher threshold");
            break;
        }
        threshold = next;
        const bool hasMoney = amount < std::size(money);
        // The integer division is 1 from 10 to 19 for the first character, and from 200 to 399 for
        // the others. When the characters run out, such a threshold gets no reward. After the last
        // amount of money, only chests follow.
        if (threshold / characterStep == 1 && hasMoney) {
            characterStep = 200;
            if (character < characters.size())
                track.push_back({threshold, {InventarType::character, characters[character++]}});
        } else if (chestWasLast && hasMoney) {
            chestWasLast = false;
            track.push_back({threshold, {InventarType::money, 0}, money[amount++]});
        } else {
            chestWasLast = true;
            track.push_back({threshold, {InventarType::items, chests.at(threshold)}});
        }
    }
    return track;
}

}
