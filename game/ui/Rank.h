#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

namespace tess {

// A player's level, the name of his rank and its badge.
class Rank : public Component {
    COMPONENT(Rank, Component)

public:
    Ref<Label> label;
    Ref<Image> tx;

    void show(int level);

protected:
    void enabled() override { showBadge(); }

private:
    void onAssetsLoaded(int) { showBadge(); }
    void showBadge();    // called when the pack with the badges is loaded
    int level_ = -1;
};

}
