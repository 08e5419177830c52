#pragma once

#include "engine/graphics/MeshRenderer.h"

namespace tess {

// The place behind the menu where one weapon turns, as large as it looks good.
class WeaponsRoom : public Component {
    COMPONENT(WeaponsRoom, Component)

public:
    Ref<Object> place;    // everything that is seen of it
    Ref<Object> turntable;
    Ref<MeshRenderer> model;

    void open(bool isOpen);
    void onSelectWeapon(int weapon);    // with the skin that it wears
    void ChangeSkin(int skin);          // −1: its own look
    void turn(float degrees) { yaw_ += degrees; }
    int weaponId() const { return weaponId_; }

protected:
    void update() override;

private:
    void dress();
    static constexpr float fromItsSide = 105;
    float yaw_ = fromItsSide;
    int weaponId_ = -1, skinId_ = -1;
    Ref<MeshRenderer> original_;    // in the weapon's template, once that has arrived
};

}
