#pragma once

#include "engine/input/Key.h"
#include "engine/scene/Template.h"
#include "engine/ui/Delegates.h"
#include "engine/ui/Label.h"
#include "engine/ui/Toggle.h"

namespace tess {

class ScrollView;

enum class PopupPosition : uint8_t { Auto, Above, Below };
inline EnumNames enumNames(PopupPosition) { return {{"Auto", 0}, {"Above", 1}, {"Below", 2}}; }

// Selects one of several texts. A click opens a list above other widgets, which scrolls when it is long. The list closes
// after a choice, or when the player clicks elsewhere.
class UIPopupListEx : public Component {
    COMPONENT(UIPopupListEx, Component)

public:
    Ref<Label> label;
    Asset<Template> popupTemplate;    // frame with a ScrollView; its height is the limit
    Asset<Template> row;              // a toggle with a label
    PopupPosition position = PopupPosition::Auto;
    Delegates onChange;

    const List<std::string>& items() const { return items_; }
    void setItems(const List<std::string>& items);    // selects the first text
    size_t chosen() const { return chosen_; }
    void choose(size_t item);
    std::string value() const { return chosen_ < items_.size() ? items_[chosen_] : ""; }

    bool isOpen() const { return bool(popup); }
    void Open();
    void Close();
    static bool CloseOpen();    // closes the open list; false when there was none

protected:
    void update() override;
    void disabled() override { Close(); }

private:
    void fill(ScrollView& view);
    void place();
    void takeKey(Key key);

    static inline Ref<UIPopupListEx> open_;
    Ref<Object> popup;
    List<Ref<Toggle>> rows_;
    List<std::string> items_;
    size_t chosen_ = 0;
};

}
