#pragma once

#include "engine/ui/Delegates.h"
#include "engine/ui/StandIn.h"

namespace tess {

class Panel;
class ScrollBar;

// Moves the children of its object under a clipping panel, by dragging, wheel or scroll bars. The panel's object moves one
// way and its clip offset the other, so what is seen stays where it is on the screen.
class ScrollView : public Component {
    COMPONENT(ScrollView, Component)

public:
    static ScrollView& standIn();

    bool movesX = false;
    bool movesY = true;
    float wheelUnits = 45;    // a notch
    Ref<ScrollBar> barX, barY;
    Delegates onDragFinished;

    Ref<Panel> panel() const;
    Rect contents() const;                    // in the space of the panel
    void setContents(Rect area);              // that of the active children, unless one is given
    void moveBy(Vector2 units);               // the contents; over their ends, too
    void reset() { setPlace(Vector2(0)); }    // to the start
    void restrict(bool atOnce = true);        // back between the ends, after the contents have changed
    Vector2 place() const;                    // 0 at the start, 1 at the end
    void setPlace(Vector2 place);

protected:
    void created() override;
    void start() override;
    void lateUpdate() override;

private:
    void drag(Vector3 pixels);
    void beginDrag();
    void endDrag();
    void wheel(float notches);
    void takeBar();
    void showBars();
    struct Ends {
        Vector2 start, length;    // the hidden length before the visible part, and the whole length
    };
    Ends ends() const;
    Vector2 overreach() const;    // how far it has to move to be between its ends

    Rect area_;
    Vector2 speed_{0};      // units a second, after a drag
    Vector2 dragged_{0};    // in this frame
    bool isDragged_ = false;
    bool showsBars_ = false;    // then their change events come from here
    uint64_t seenChanges_ = 0;
};

}
