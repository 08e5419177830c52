#pragma once

#include "engine/ui/Label.h"
#include "game/rules/BattleListener.h"

namespace tess {

class AudioSource;

// The last half minute: the clock beats, with faster music. It ticks in the last 10 seconds.
class HUDFinale : public BattleListener {
    COMPONENT(HUDFinale, BattleListener)

public:
    Ref<Label> clock;
    Ref<AudioSource> tick;
    int track = 0;    // track of the music manager

    void timeLeft(int seconds) override { follow(seconds); }
    void fuseBurns(int seconds) override { follow(seconds); }

protected:
    void update() override;
    void destroyed() override { end(); }

private:
    void follow(int seconds);
    void begin();
    void end();

    int seconds_ = 0;
    float beatAt_ = -1;
    bool isOn_ = false;
};

}
