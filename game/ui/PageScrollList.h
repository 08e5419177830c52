#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"

namespace tess {

class UIRotator;

// Divides a horizontally scrolling list into pages that are as wide as its visible part.
class PageScrollList : public Component {
    COMPONENT(PageScrollList, Component)

public:
    Ref<ScrollView> _view;    // if not set, that of the same object
    Ref<Button> left, right;
    Delegate onPage;    // called when an arrow or the rotator has turned the page
    Ref<UIRotator> rotator;

    int page = 0;
    int numPages() const { return mpages; }
    void Shift(float page);
    void Rewind();
    void onLeft() { turn(-1); }
    void onRight() { turn(1); }

protected:
    void Init();
    void UpdateButtons();
    void start() override { Init(); }

    int mpages = 0;

private:
    void turn(int by);
    void onDragFinished();
    int shownPage() const;

    bool mInitDone = false;
};

}
