#pragma once

#include "engine/graphics/Batch.h"
#include "engine/graphics/TextLayout.h"
#include "engine/gui/Gui.h"
#include "engine/input/Input.h"

#include <memory>
#include <unordered_map>
#include <vector>

namespace tess::gui {

// A thing to draw. Its place may still move until the Row or Scroll around it ends.
struct Item {
    enum class Kind : uint8_t { label, box, button, toggle, field, picture, scroll, bar };
    Kind kind = Kind::label;
    Rect place;
    Vector2 scale{1};
    int depth = 0;
    Color color;
    Asset<Font> font;
    Asset<Texture> texture{};
    std::string text{};
    uint64_t id = 0;    // 0: the pointer goes through it
    Name name{};
    std::optional<Rect> clip{};
    bool on = false;
    bool wraps = false;
    bool stretched = false;    // in its row
};

// A part of the screen that is being filled.
struct Container {
    enum class Kind : uint8_t { area, row, scroll };
    Kind kind;
    Rect place;
    float next;    // where the next item begins: its y, in a row its x
    size_t firstItem;
    float rowHeight = 0;
    Vector2* position = nullptr;
};

// All that one frame shows, from the first handler to the last.
class Pass {
public:
    static Pass& current();

    void begin();
    void beginHandler();
    const Batch& end();

    // The state of the running handler.
    Vector2 scale{1};
    int depth = 0;
    Color color;
    Asset<Font> font;
    Name nextName;

    Item& add(Item::Kind kind, const Rect& place, std::string_view text = {});
    Item& add(Item::Kind kind, std::string_view text, Width width);
    bool isHot(const Item& item) const { return item.id == hot_; }
    bool isClicked(const Item& item) const;
    void open(Container::Kind kind, const Rect& place, Vector2* position = nullptr);
    void close();
    Rect room() const;    // what is left of the innermost container

    std::optional<Rect> placeOf(Name name) const;
    bool covers(Vector2 pixels) const;

    std::shared_ptr<const input::ScreenKeyboard> keyboard;    // of the text field with this number
    uint64_t typing = 0;
    bool nextFieldTypes = false;

private:
    struct Target {
        Rect pixels;    // from the lower left corner
        uint64_t id;
        Name name;
        bool scrolls;
    };

    void followPointer();
    void endTyping();    // when the field is no longer shown
    void closeRow(Container& row);
    void closeScroll(Container& scroll);
    Vector2 naturalSize(Item::Kind kind, std::string_view text, float room);
    Rect toPixels(const Rect& place, Vector2 scale) const;

    void draw(const Item& item);
    void drawText(const Item& item, const Rect& pixels, Color color, Alignment alignment);

    std::vector<Item> items_;
    std::vector<Container> containers_;
    std::vector<Target> targets_;    // the last pass as the pointer meets it, the front last
    Batch batch_;
    uint64_t handlers_ = 0, controls_ = 0;
    uint64_t hot_ = 0;    // under the pointer
    uint64_t pressed_ = 0;
    uint64_t hotScroll_ = 0, pressedScroll_ = 0;
    Vector2 pressedAt_{0}, pointerMotion_{0}, pointer_{0};
    std::unordered_map<size_t, Vector2> sizes_;    // of wrapped texts, since a console shows thousands of them
};

inline constexpr float textSize = 15, controlHeight = 32, gap = 6, padding = 12;

}
