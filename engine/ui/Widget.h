#pragma once

#include "engine/ui/Length.h"
#include "engine/ui/Placement.h"
#include "engine/ui/StandIn.h"
#include "engine/ui/Tint.h"

#include <optional>

namespace tess {

class Canvas;
class Panel;
struct Frame;

// Whether the pointer finds a widget: by itself when something on its object takes pointer events.
enum class Touchable : uint8_t { automatic, yes, no };
inline EnumNames enumNames(Touchable) { return {{"auto", 0}, {"true", 1}, {"false", 2}}; }

// A rectangle of a screen. The object's position is where its pivot is; what stands below it in the hierarchy can keep to
// its sides. Derived classes show something in it.
//
// A length that is not given follows from what the widget shows; one that shows nothing takes what the margins leave.
class Widget : public Component, private PoseWatcher {
    COMPONENT(Widget, Component)

public:
    static Widget& standIn() { return standInOf<Widget>(); }

    // In units. A layout that is due happens first.
    Vector2 size() const;
    float width() const { return size().x; }
    float height() const { return size().y; }
    Rect rect() const;    // in the space of the own object
    void setWidth(Length width);
    void setHeight(Length height);
    void setSize(Vector2 size);
    Vector2 pivot() const { return pivot_; }    // 0 0 is the lower left corner
    void setPivot(Vector2 pivot);

    // Free space to the sides of the widget above it, or of `target`. Sides that are not given let it be.
    void setMargins(Length left, Length right, Length top, Length bottom, Ref<Widget> target = {});
    // Changes the given margins only. A widget that kept to one side alone moves over when it gets the opposite margin.
    void changeMargins(Length left, Length right, Length top, Length bottom);
    bool hasMargins() const;
    void mirror();    // left and right change places

    // Within a panel those of a larger depth are in front, among equals the later one in the hierarchy.
    int depth() const { return depth_; }
    void setDepth(int depth);
    Color color() const { return tint_.color; }
    void setColor(Color color);
    float alpha() const { return tint_.color.a; }
    void setAlpha(float alpha);

    bool isTouchable() const;
    void setTouchable(Touchable touchable) { assign(*this, touchable_, touchable); }
    void setTouchable(bool touchable) { setTouchable(touchable ? Touchable::yes : Touchable::no); }
    bool covers(Vector3 worldPoint) const;    // whatever lies above it

    Ref<Widget> above() const;    // the nearest one further up
    Ref<Panel> panel() const { return panel_; }
    void repaint();    // only its looks are different

protected:
    void orderChanged();       // others are in front of it, or it is the ground of others
    void contentsChanged();    // its contents may need another size
    void placeChanged();       // it was given another size or place

    // The size of its contents in that room, if they have one.
    struct Wanted {
        std::optional<float> width, height;
        bool yields = false;    // can be narrower, and is higher then,
        float least = 0;        // down to this width
    };
    virtual Wanted contents(Vector2 room) const;
    virtual bool isEmpty() const { return false; }    // it shows nothing: grids leave no place for it
    virtual void paint(Canvas&) const {}
    // Texts and icons on a frame take its colour and go down with it.
    virtual const Frame* frame() const { return nullptr; }
    Color textColor() const;

    void enabled() override;
    void disabled() override;
    void parentChanged() override;

    Tint tint_;

private:
    friend class Grid;
    friend class Layout;
    friend class Panel;
    struct Given {
        Length width, height, left, right, top, bottom;
        Ref<Widget> target;
        float grow = 0;    // its share of the free length in a grid of one line
        friend bool operator==(const Given&, const Given&) = default;
    };
    template<auto member>
    auto given() const {
        return given_.*member;
    }
    template<auto member, class T>
    void give(T value) {
        if (assign(*this, given_.*member, value)) placeChanged();
    }
    Rect rectNow() const { return {-pivot_.x * size_.x, -pivot_.y * size_.y, size_.x, size_.y}; }
    Rect rectOf(const Widget& other) const;    // in the space of the own parent
    Tint tint() const { return tint_; }
    void setTint(Tint tint);
    float sunk() const;
    void poseChanged(Object&) override;

    Given given_;
    Vector2 pivot_{0.5f};
    int depth_ = 0;
    Touchable touchable_ = Touchable::automatic;

    // Notes of the layout.
    Vector2 size_{0};
    Vector2 placed_{0};    // where the margins put it last
    bool wasPlaced_ = false;
    bool followsWidth_ = true;    // of its contents
    bool followsHeight_ = true;
    bool laidOut_ = false;    // its size is right
    bool marked_ = false;     // it or something in it waits to be laid out

    // Notes of the panel.
    Ref<Panel> panel_;
    const Widget* ground_ = nullptr;    // the nearest frame below it; only good while the panel draws
    uint32_t order_ = 0;                // in the hierarchy
    Placement place_;                   // in the panel's space
    bool placeKnown_ = false;
};

}
