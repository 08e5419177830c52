#pragma once

#include "engine/graphics/Batch.h"
#include "engine/ui/Widget.h"

namespace tess {

class DrawList;
class Material;

// Draws the widgets at and below its object, down to the next panel, and keeps what it drew until one of them changes.
// Panels of a larger depth are in front, among equals the later one in the hierarchy. A panel without a depth of its own
// has that of the one around it.
class Panel : public Component {
    COMPONENT(Panel, Component)

public:
    static Panel& standIn() { return standInOf<Panel>(); }

    int depth() const;
    void setDepth(int depth);
    float alpha() const { return alpha_; }    // for everything below
    void setAlpha(float alpha);

    // A clipping panel shows the rectangle of the widget on its object, or a region of its own, moved by the offset.
    // Scrolling moves the object one way and the offset the other.
    bool clips() const { return clips_; }
    void setClips(bool clips);
    Rect baseRegion() const;
    void setBaseRegion(Rect region);    // empty: that of the widget
    Vector2 clipOffset() const { return clipOffset_; }
    void setClipOffset(Vector2 offset);
    Rect finalRegion() const;
    std::array<Vector3, 4> worldCorners() const;    // lower left, upper left, upper right, lower right

    void redraw() { changed_ = true; }
    uint64_t changes() const { return changes_; }    // grows each time the panel is drawn anew
    static uint64_t changesOfAll();
    Ref<Widget> widgetAt(Vector3 worldPoint);    // the topmost one that the pointer can find

    static std::vector<Ref<Panel>> below(const Object& object);    // in hierarchy order, inactive ones too
    static const std::vector<Panel*>& fromBackToFront();           // live ones
    static void refreshAll();                                      // lays out and draws the changed panels anew

    void collect(DrawList& list) const;    // for cameras
    const Batch& drawn() const { return batch_; }

protected:
    void enabled() override;
    void disabled() override;
    void parentChanged() override;

private:
    friend class Widget;
    static void widgetsChangedAt(const Object& object);
    void widgetsChanged() { widgetsChanged_ = changed_ = true; }
    void gatherWidgets();
    void gather(Object& object, Widget* ground);
    void refresh();
    static Panel* on(const Object& object);
    static Panel* nearest(const Object* object);
    Panel* around() const { return nearest(object().parent()); }
    std::optional<Rect> visibleRegion() const;    // in the own space, cut by the panels around
    float fullAlpha() const;

    static constexpr int asAround = INT_MIN;
    int ownDepth() const { return depth_; }
    Rect ownRegion() const { return region_; }
    const Placement& placeOf(Widget& widget) const;

    int depth_ = asAround;
    float alpha_ = 1;
    bool clips_ = false;
    Rect region_;
    Vector2 clipOffset_{0};

    std::vector<Widget*> widgets_;    // from back to front
    bool widgetsChanged_ = true;
    bool changed_ = true;
    std::optional<Rect> drawnRegion_;
    float drawnPixels_ = 0;
    uint64_t changes_ = 0;
    int rank_ = 0;
    Batch batch_;
    mutable Asset<Material> tint_;
};

}
