#pragma once

#include "engine/net/Realtime.h"

namespace tess::samples {

// Brings the players of all windows together: everybody who opens the scene gets a figure that the others see. Without a
// server it is a meeting of one.
class MeetingPlace : public Component, public RealtimeListener {
    COMPONENT(MeetingPlace, Component)

public:
    std::string guest;    // the template of a figure

    void connected() override;
    void roomJoined() override;
    void disconnected() override;

protected:
    void start() override;

private:
    Routine logIn();
    void meetAlone();

    bool rejoining_ = false;
};

}
