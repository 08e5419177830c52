#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Label.h"

namespace tess {

// Selects one of several texts by arrows at both sides.
class LRButton : public Component {
    COMPONENT(LRButton, Component)

public:
    static inline Ref<LRButton> current;    // the button whose handlers run

    Ref<Button> left, right;
    Ref<Label> label;
    Delegates onChange;    // also called when code sets the index or the texts

    int index() const { return index_; }
    void setIndex(int index);
    const List<std::string>& states() const { return states_; }
    void setStates(List<std::string> states);

    void onLeft();
    void onRight();

protected:
    void start() override;

private:
    void show();

    List<std::string> states_;
    int index_ = 0;
};

}
