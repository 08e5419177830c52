#pragma once

#include "engine/scene/Template.h"
#include "engine/ui/Delegates.h"
#include "engine/ui/Grid.h"
#include "engine/ui/Label.h"

namespace tess {

// One of several texts. A press shows the others below it; any other choice on the screen hides them again.
class UIPopupListEx : public Component {
    COMPONENT(UIPopupListEx, Component)

public:
    Ref<Label> label;
    Ref<Grid> list;
    Asset<Template> row;    // a button with a label
    Delegates onChange;

    void setItems(const List<std::string>& items);    // the first is chosen
    size_t chosen() const { return chosen_; }
    const std::string& value() const { return items_[chosen_]; }
    void choose(size_t item);
    void Open();

protected:
    void created() override;
    void update() override;

private:
    List<std::string> items_{""};
    size_t chosen_ = 0;
};

}
