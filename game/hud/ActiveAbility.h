#pragma once

#include "engine/input/Key.h"
#include "engine/ui/Delegates.h"
#include "engine/ui/Sprite.h"
#include "game/rules/BattleListener.h"

namespace tess {

struct Slot;

// Uses what a worn card can do, by a touch or a key, and shows how far it has recovered.
class ActiveAbility : public BattleListener {
    COMPONENT(ActiveAbility, BattleListener)

public:
    static inline Ref<ActiveAbility> current;    // whose click is running

    int index = 0;    // of the card slot
    Ref<tess::Sprite> icon, fillSprite;
    Key key = Key::None;
    Delegates onClick;

    void ActiveSkill();
    void OnRestartSkill();    // it is ready again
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
