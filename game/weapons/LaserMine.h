#pragma once

#include "engine/net/ViewStream.h"
#include "game/weapons/MinaScript.h"

namespace tess {

// A mine on a wall. Foes who cross its beam set it off.
class LaserMine : public MinaScript, public Streamed {
    COMPONENT(LaserMine, MinaScript)

public:
    Ref<Object> line;    // the beam with its trigger volume, as long as its z scale

    void stream(ViewStream& stream, const CallInfo& info) override;

protected:
    void start() override;

private:
    Routine DiactiveActiveLine();
};

}
