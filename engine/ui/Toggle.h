#pragma once

#include "engine/ui/Control.h"
#include "engine/ui/Delegates.h"

namespace tess {

// On or off. Of those with the same group at most one is on, and a click can't turn that one off. The group "siblings" is
// all beside it, any other name counts for the whole interface.
class Toggle : public Control {
    COMPONENT(Toggle, Control)

public:
    static Toggle& standIn();
    static Ref<Toggle> current;    // the one of the running handler

    bool value() const { return value_; }
    void setValue(bool on);    // also on an inactive object: the handlers run before it returns
    bool startsOn() const { return startsOn_; }

    Name group;
    bool allMayBeOff = false;
    Delegates onChange;
    Ref<Object> onMark, offMark;    // shown while it is on, or off

protected:
    bool isChosen() const override { return value_; }
    void created() override;
    void start() override { onChange.check(*this); }

private:
    void click();
    void showMarks();
    std::vector<Ref<Toggle>> sameGroup() const;
    bool value_ = false;
    bool startsOn_ = false;
};

}
