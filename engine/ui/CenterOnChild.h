#pragma once

#include "engine/ui/StandIn.h"

namespace tess {

// Brings one child of a scrolled object to the middle: the nearest one after each drag, or one that code asks for.
class CenterOnChild : public Component {
    COMPONENT(CenterOnChild, Component)

public:
    static CenterOnChild& standIn() { return standInOf<CenterOnChild>(); }

    float strength = 8;
    void centerOn(Object& node);    // anywhere below

protected:
    void created() override;

private:
    void centerOnNearest();
    Vector2 middle() const;
};

}
