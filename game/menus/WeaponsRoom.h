#pragma once

#include "engine/graphics/MeshRenderer.h"
#include "game/catalogue/FastInventar.h"

namespace tess {

// The place behind the menu where a weapon or an item turns. Pages open it while they are seen.
class WeaponsRoom : public Component {
    COMPONENT(WeaponsRoom, Component)

public:
    Ref<Object> place;    // everything that is seen of it
    Ref<Object> turntable;
    Ref<MeshRenderer> model;

    static Ref<WeaponsRoom> openFor(Object& page);    // which turns it by dragging; none in a menu without such a place
    void close();

    void show(const FastInventar& thing);    // weapons with the skin that they wear
    void onSelectWeapon(int weapon) { show({InventarType::weapons, weapon}); }
    void onSelectItem(int item) { show({InventarType::items, item}); }
    void ChangeSkin(int skin);    // -1: the weapon's own look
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
    Ref<MeshRenderer> original_;    // in the template of what is shown, once that has arrived
};

}
