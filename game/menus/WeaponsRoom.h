#pragma once

#include "engine/graphics/MeshRenderer.h"
#include "game/catalogue/FastInventar.h"

namespace tess {

// The room behind the menu that shows a turning weapon or item. Pages open it while they are visible.
class WeaponsRoom : public Component {
    COMPONENT(WeaponsRoom, Component)

public:
    Ref<Object> place;    // contains everything that is visible of the room
    Ref<Object> turntable;
    Ref<MeshRenderer> model;

    static Ref<WeaponsRoom>
    openFor(Object& page);    // dragging on the page turns the thing; null in a menu without this room
    void close();

    void show(const FastInventar& thing);    // shows weapons with their current skin
    void onSelectWeapon(int weapon) { show({InventarType::weapons, weapon}); }
    void onSelectItem(int item) { show({InventarType::items, item}); }
    void ChangeSkin(int skin);    // −1: the weapon's original look
    void turn(float degrees) { yaw_ += degrees; }
    const FastInventar& thing() const { return thing_; }
    int weaponId() const { return thing_.is(InventarType::weapons) ? thing_.Num : -1; }
    int skinId() const { return skinId_; }

protected:
    void update() override;

private:
    void dress();
    void face();
    FastInventar thing_;
    int skinId_ = -1;
    float yaw_ = 0;
    Ref<MeshRenderer> original_;    // renderer in the thing's template, when that is loaded
};

}
