#pragma once

namespace tess {

// A client's evidence that an avatar can't be killed: the damage that this client has seen it take in one life. Healing
// comes off, but only as fast as zones, items and cards can heal.
class Evidence {
public:
    void hit(int damage) { damage_ += damage; }
    // The owner tells how much health the avatar lacks. `survivable` is the most damage that an honest player can live through.
    void told(int lacks, int survivable, float now);
    int damage() const { return damage_; }

private:
    int damage_ = 0;
    float healing_ = 0, toldAt_ = -1;    // health that the avatar may have regained since then, game time
};

}
