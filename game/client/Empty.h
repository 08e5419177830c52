#pragma once

#include "engine/ui/Label.h"

namespace tess {

// The scene "Empty" shows the text that ends the run. When an update is needed, it also leads to the store.
class Empty : public Component {
    COMPONENT(Empty, Component)

public:
    Ref<Label> infoLabel;
    Ref<Object> updateButton;

    void show(const std::string& text, bool needsUpdate);
    void onUpdateClick();

protected:
    void created() override;
};

}
