#include "game/hud/HUDKills.h"

#include "engine/scene/Template.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"
#include "game/rules/DamageMessage.h"
#include "game/ui/pictures.h"

namespace tess {

namespace {

constexpr int lines = 5;
constexpr int survived = -10, byZombie = -4, byClaws = -20;

}

void KilledItem::describe(Describe<KilledItem>& line) {
    line.field("label", &KilledItem::label).field("label1", &KilledItem::label1).field("icon", &KilledItem::icon);
}

void HUDKills::describe(Describe<HUDKills>& feed) {
    feed.field("itemTemplate", &HUDKills::itemTemplate)
        .field("bonusShowTime", &HUDKills::bonusShowTime)
        .field("grenade_sprite", &HUDKills::grenade_sprite)
        .field("landmine_sprite", &HUDKills::landmine_sprite)
        .field("default_sprite", &HUDKills::default_sprite);
}

void HUDKills::start() {
    for (int i = 0; i < lines && itemTemplate; ++i) {
        Object& line = copy(itemTemplate, object());
        line.setActive(false);
        _itemPool.push_back(line.get<KilledItem>());
    }
}

Name HUDKills::spriteOf(int weapon) const {
    switch (weapon) {
    case survived: return "star_2";
    case byClaws: return "zombie";
    case WeaponType::Damn:
    case WeaponType::Grenade: return grenade_sprite;
    case WeaponType::LandMine: return landmine_sprite;
    default: return weapon > 0 ? pictureOf({InventarType::weapons, weapon}) : default_sprite;
    }
}

// Without a killer, the line has the victim and the cause of the death.
void HUDKills::killed(const Ref<PlayerScript>& killer, const Ref<PlayerScript>& victim, int weapon) {
    const Battle& battle = *Tess::BCS;
    auto colorOf = [&](const Ref<PlayerScript>& player) {
        bool hasColor = battle.gameMode == GameMode::teams && player && player->team >= 0 &&
                        static_cast<size_t>(player->team) < battle.teamColor.size();
        return hasColor ? battle.teamColor[player->team] : battle.logColor;
    };
    const std::string name = victim ? victim->playerName : "";
    if (killer && killer != victim) {
        Add(killer->playerName, name, killer->isZombie() && weapon > 0 ? byClaws : weapon, colorOf(killer), colorOf(victim));
        return;
    }
    const std::string& cause = killer == victim     ? Localize::dead_himself
                               : weapon == survived ? Localize::survived
                               : weapon == byZombie ? Localize::dead_by_zombie
                                                    : Localize::dead_by_nature;
    Add(name, cause, weapon, colorOf(victim), battle.logColor);
}

void HUDKills::Add(const std::string& killer, const std::string& victim, int weapon, Color killerColor, Color victimColor) {
    if (_itemPool.empty()) return;
    Ref<KilledItem> line = _itemPool.front();
    _itemPool.erase(_itemPool.begin());
    line->label->setText(killer);
    line->label->setColor(killerColor);
    line->label1->setText(victim);
    line->label1->setColor(victimColor);
    Name picture = spriteOf(weapon);
    line->icon->setSprite(line->icon->hasSprite(picture) ? picture : default_sprite);
    const Vector2 size = line->icon->nativeSize();
    if (size.y > 0) line->icon->setWidth(line->icon->height() * size.x / size.y);
    line->beginShowTime = gameTime();
    line->object().setSiblingIndex(object().children().size() - 1);
    line->object().setActive(true);
    showBonuses.push_back(line);
}

void HUDKills::update() {
    if (showBonuses.empty() || gameTime() - showBonuses.front()->beginShowTime <= bonusShowTime) return;
    showBonuses.front()->object().setActive(false);
    _itemPool.push_back(showBonuses.front());
    showBonuses.pop_front();
}

}
