#include "game/menus/rewards.h"

#include "engine/scene/World.h"
#include "game/ui/ItemDescIcon.h"

namespace tess {

void showBonuses(const Bonuses& bonuses, const Ref<Grid>& container, const Asset<Template>& icon) {
    if (!container || !icon) return;
    for (const Ref<Object>& old : container->items()) world().destroy(*old);
    for (const auto& [bonus, count] : bonuses) {
        if (bonus.type < 0) continue;
        Ref<ItemDescIcon> thing = copy(icon, container->object()).get<ItemDescIcon>();
        thing->setFi(thingOf(bonus));
        thing->setCount(count);
    }
}

}
