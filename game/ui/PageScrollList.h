#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"

namespace tess {

class UIRotator;

// Turns a list that scrolls sideways into pages, each as wide as what is seen of it.
class PageScrollList : public Component {
    COMPONENT(PageScrollList, Component)

public:
    Ref<ScrollView> _view;    // that of the own object where none is given
    Ref<Button> left, right;
    Delegate onPage;    // an arrow or the rotator turned the page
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
