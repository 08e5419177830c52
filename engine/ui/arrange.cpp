#include "engine/ui/arrange.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <utility>

namespace tess {

Span placeBetween(Span around, Length low, Length high, std::optional<float> length, float now) {
    float start = around.low + low.of(around.length);
    float end = around.low + around.length - high.of(around.length);
    if (!length) return {start, std::max(0.f, end - start)};
    if (low.given) return {start, *length};
    if (high.given) return {end - *length, *length};
    return {now, *length};
}

namespace {

float sum(const std::vector<float>& lengths) { return std::accumulate(lengths.begin(), lengths.end(), 0.f); }

// Columns with a share divide the space that the others leave. No column gets less than it needs.
void divide(std::vector<float>& lengths, std::vector<float> shares, float rest) {
    float pool = rest, all = sum(shares);
    for (size_t i = 0; i < lengths.size(); ++i) pool += shares[i] > 0 ? lengths[i] : 0;
    for (bool fits = false; !fits && all > 0;) {
        fits = true;
        for (size_t i = 0; i < lengths.size(); ++i) {
            if (shares[i] <= 0 || lengths[i] <= pool * shares[i] / all) continue;
            pool -= lengths[i];
            all -= std::exchange(shares[i], 0.f);
            fits = false;
            break;
        }
    }
    for (size_t i = 0; i < lengths.size(); ++i) {
        if (shares[i] > 0) lengths[i] = pool * shares[i] / all;
    }
}

// Free length goes to the parts that take a share; missing length comes from the parts that yield.
void distribute(std::vector<float>& lengths, const std::vector<float>& shares, const std::vector<float>& least, float room) {
    const float rest = room - sum(lengths), spare = sum(lengths) - sum(least);
    if (rest > 0) return divide(lengths, shares, rest);
    const float taken = spare > 0 ? std::min(1.f, -rest / spare) : 0;
    for (size_t i = 0; i < lengths.size(); ++i) lengths[i] -= taken * (lengths[i] - least[i]);
}

float offsetOf(int align, float rest) { return rest * static_cast<float>(align - 1) / 2; }

}

GridLayout arrange(const GridRules& rules, const std::vector<GridItem>& items, Vector2 room,
                   const std::function<float(size_t item, float width)>& heightAt) {
    GridLayout layout;
    layout.size = rules.padding.size();
    if (items.empty()) return layout;
    const size_t columns = rules.columns > 0 ? std::min<size_t>(rules.columns, items.size()) : items.size();
    const size_t rows = (items.size() + columns - 1) / columns;
    const bool isColumn = rules.columns == 1;
    const Vector2 gaps = rules.gap * Vector2(columns - 1, rows - 1);
    const Vector2 inner = room - rules.padding.size() - gaps;

    std::vector<float> widths(columns, rules.cell.x), shares(columns, isColumn ? 1.f : 0.f);
    if (rules.cell.x == 0) {
        std::vector<float> least(columns, 0);
        for (size_t i = 0; i < items.size(); ++i) {
            size_t column = i % columns;
            widths[column] = std::max(widths[column], items[i].size.x);
            if (!isColumn) shares[column] = std::max(shares[column], items[i].share);
            const float needed = items[i].yields ? std::min(items[i].least, items[i].size.x) : items[i].size.x;
            if (!isColumn && !rules.even) least[column] = std::max(least[column], needed);
        }
        layout.least = rules.padding.size().x + gaps.x + sum(least);
        if (rules.even)
            widths.assign(columns, inner.x != anyLength ? inner.x / static_cast<float>(columns)
                                                        : *std::max_element(widths.begin(), widths.end()));
        else if (inner.x != anyLength)
            distribute(widths, shares, least, inner.x);
    }

    std::vector<Vector2> sizes(items.size());
    std::vector<float> heights(rows, rules.cell.y), heightShares(rows, rules.columns == 0 ? 1.f : 0.f);
    for (size_t i = 0; i < items.size(); ++i) {
        const GridItem& item = items[i];
        float width = widths[i % columns];
        sizes[i].x = item.fillsWidth ? width : item.yields ? std::min(item.size.x, width) : item.size.x;
        sizes[i].y = sizes[i].x == item.size.x ? item.size.y : heightAt(i, sizes[i].x);
        if (rules.cell.y == 0) heights[i / columns] = std::max(heights[i / columns], sizes[i].y);
        if (isColumn) heightShares[i] = item.share;
    }
    if (rules.cell.y == 0 && inner.y != anyLength && sum(heights) < inner.y)
        distribute(heights, heightShares, heights, inner.y);

    auto alignY = [&](AlignY otherwise) {
        return static_cast<int>(rules.alignY == AlignY::automatic ? otherwise : rules.alignY);
    };
    Vector2 used = Vector2(sum(widths), sum(heights)) + gaps;
    layout.size += used;
    Vector2 start(rules.padding.left, rules.padding.top);
    if (room.x != anyLength) start.x += offsetOf(static_cast<int>(rules.align), std::max(0.f, inner.x + gaps.x - used.x));
    if (room.y != anyLength) start.y += offsetOf(alignY(AlignY::top), std::max(0.f, inner.y + gaps.y - used.y));
    const int inLine = alignY(AlignY::middle);
    Vector2 at = start;
    for (size_t i = 0; i < items.size(); ++i) {
        Vector2 cell(widths[i % columns], heights[i / columns]);
        if (items[i].fillsHeight || (isColumn && items[i].share > 0)) sizes[i].y = cell.y;
        // In a column things keep to the side that the column is aligned to, elsewhere they stand in the middle of their cell.
        float shift = isColumn ? offsetOf(static_cast<int>(rules.align), cell.x - sizes[i].x) : (cell.x - sizes[i].x) / 2;
        layout.places.push_back({at.x + shift, at.y + offsetOf(inLine, cell.y - sizes[i].y), sizes[i].x, sizes[i].y});
        at.x += cell.x + rules.gap;
        if ((i + 1) % columns == 0) at = {start.x, at.y + cell.y + rules.gap};
    }
    return layout;
}

}
