#pragma once

#include "engine/base/Type.h"

#include <map>
#include <optional>
#include <unordered_map>

namespace tess {

class Font;
class SpriteAtlas;

// The state of a control. Its frame, the colour of its texts and their place depend on it.
enum class State : uint8_t { normal, hovered, pressed, selected, disabled };
inline EnumNames enumNames(State) {
    return {{"normal", 0}, {"hovered", 1}, {"pressed", 2}, {"selected", 3}, {"disabled", 4}};
}

// A block of plain colours that is as large as the widget that shows it.
struct Frame {
    struct Edge {
        float width = 0;
        Color color;
    };
    Color fill{1, 1, 1, 0};
    Color low{1, 1, 1, 0};    // at the lower end, when it fades from one colour into another
    Edge top, bottom, left, right;
    std::optional<Color> text;    // of labels on it
    float sink = 0;               // how far it goes down, with all that stands on it
};

// The colours, frames and the font of the whole interface, in one file, "ui/look":
//
//     <Look font="fonts/play">
//       <color name="amber" value="#FFB52E"/>
//       <frame name="play" fill="amber" top="2 #FFD27F" bottom="5 #C17F0B" text="ink" sink="4"/>
//       <frame name="play:selected" like="play" left="4 blue"/>
//     </Look>
//
// Colours are "#RRGGBB" or names, also with a strength: "panel 86%". An edge has its width before its colour. `sink` makes
// a frame a block that goes down when it is pressed. Frames for a state, "play:selected", are optional: without one a hovered
// frame is lighter, and a disabled block is the frame "disabled".
class Look : public Resource {
    RECORD(Look, Resource)

public:
    struct NamedColor {
        Name name;
        Color value;
        static void describe(Describe<NamedColor>& color);
    };
    struct NamedFrame {
        std::string name, like, fill, low, top, bottom, left, right, text;
        float sink = 0;
        static void describe(Describe<NamedFrame>& frame);
    };

    Asset<Font> font;            // none: the default font
    Asset<SpriteAtlas> icons;    // where sprites without an atlas look for their picture
    Color text;                  // of labels that stand on no frame
    std::vector<NamedColor> color;
    std::vector<NamedFrame> frame;

    Asset<Font> usedFont() const;
    // Throws when there is no such colour or it is written wrongly.
    Color colorOf(std::string_view text) const;
    // None when there is no frame of that name.
    const Frame* frameOf(Name name, State state = State::normal) const;

    // The one in use: "ui/look" of the content, or a plain one where there is none.
    static const Look& current();
    static void use(Asset<Look> look);

private:
    using States = std::array<Frame, 5>;
    void prepare() const;
    Frame read(const NamedFrame& from) const;
    mutable std::unordered_map<Name, States> frames_;
    mutable bool prepared_ = false;
};

inline const Look& look() { return Look::current(); }

}
