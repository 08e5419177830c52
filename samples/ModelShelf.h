#pragma once

#include "engine/scene/Component.h"

namespace tess::samples {

// Puts models side by side, all equally large, with their names, and the main camera where it sees them.
class ModelShelf : public Component {
    COMPONENT(ModelShelf, Component)

public:
    const std::string& shown() const { return shown_; }
    void show(std::string shown);    // a folder, or the beginning of a path

protected:
    void start() override;

private:
    void fill();
    std::string shown_ = "models/";
};

}
