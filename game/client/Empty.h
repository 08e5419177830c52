#pragma once

#include "engine/ui/Label.h"

namespace tess {

// The scene "Empty": one text that ends the run, and for an update the way to the store.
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
