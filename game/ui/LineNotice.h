#pragma once

#include "engine/ui/Label.h"

namespace tess {

// Says on every screen that the line to the server is gone and that the game goes on trying. It stays as long as that is so.
class LineNotice : public Component {
    COMPONENT(LineNotice, Component)

public:
    Ref<Object> ground;
    Ref<Object> place, placeOverDialogs, placeOverResults;    // the ground stands in one of them
    Ref<Label> label;

    static constexpr float patience = 5;       // seconds; a shorter silence is no news
    static std::string news();                 // empty while the line is fine
    static inline bool callsInVain = false;    // the way into a battle has waited longer for its connection

protected:
    void update() override;

private:
    Ref<Object> freePlace() const;
};

}
