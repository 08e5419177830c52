#pragma once

#include "engine/input/Key.h"
#include "engine/ui/Delegates.h"
#include "engine/ui/Sprite.h"
#include "game/rules/BattleListener.h"

namespace tess {

struct Slot;

// The button of a worn card. A touch or a key starts the card's skill, and the button shows the recovery afterwards.
class ActiveAbility : public BattleListener {
    COMPONENT(ActiveAbility, BattleListener)

public:
    static inline Ref<ActiveAbility> current;    // the button whose click handler is running

    int index = 0;    // number of the card slot
    Ref<tess::Sprite> icon, fillSprite;
    Key key = Key::None;
    Delegates onClick;

    void ActiveSkill();
    void OnRestartSkill();    // called when the skill is ready again
    void cardReady(int slot) override {
        if (slot < 0 || slot == index) OnRestartSkill();
    }

protected:
    void start() override { OnRestartSkill(); }
    void update() override;

private:
    const Slot* slot() const;
    void click() { runAsCurrent(current, *this, onClick); }
    float nextActiveTime = 0;
};

}
