#pragma once

#include "engine/ui/Grid.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/rules/BattleListener.h"

#include <deque>

namespace tess {

// A line of the kill feed: killer, weapon, victim.
class KilledItem : public Component {
    COMPONENT(KilledItem, Component)

public:
    Ref<Label> label, label1;
    Ref<tess::Sprite> icon;
    float beginShowTime = 0;
};

class HUDKills : public BattleListener {
    COMPONENT(HUDKills, BattleListener)

public:
    Asset<Template> itemTemplate;
    float bonusShowTime = 1.5f;    // seconds that a line stays
    Name grenade_sprite, landmine_sprite, default_sprite;

    // `weapon` is a weapon's number or a WeaponType. When all lines are in use, the new kill isn't shown.
    void Add(const std::string& killer, const std::string& victim, int weapon, Color killerColor, Color victimColor);
    void killed(const Ref<PlayerScript>& killer, const Ref<PlayerScript>& victim, int weapon) override;

protected:
    void start() override;
    void update() override;

private:
    Name spriteOf(int weapon) const;
    std::deque<Ref<KilledItem>> showBonuses;
    std::vector<Ref<KilledItem>> _itemPool;
};

}
