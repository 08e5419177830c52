#pragma once

namespace tess {

// The health that an avatar can get back in one life. Each of the two limits has points to begin with, and more in each second.
struct Healing {
    double atOnce, steadily;    // points, and points a second
    double inAllItems, afterwards;

    // Five medkits and a card, or two heal zones at the same time. Once all items of a life are used up, only cards and found
    // medkits are left.
    static constexpr Healing ofPeople() { return {300, 10, 1000, 4}; }
    // The bodies of zombies heal by themselves, and gas heals them as well.
    static constexpr Healing ofZombies(int survivable) { return {survivable / 2.0, 25, survivable / 1.0, 25}; }
};

// A client's evidence that an avatar can't be killed: the damage that this client has seen it take in one life, without the
// healing that an honest player can have had.
class Evidence {
public:
    explicit Evidence(const Healing& limits = Healing::ofPeople())
        : quick_{limits.steadily, limits.atOnce, limits.atOnce},
          whole_{limits.afterwards, limits.inAllItems, limits.inAllItems} {}

    void hit(int damage) { damage_ += damage; }
    void told(int lacks, double now);    // the owner tells how much health the avatar lacks
    int damage() const { return damage_; }

private:
    struct Budget {
        double perSecond, most, left;
    };
    int damage_ = 0;
    Budget quick_, whole_;
    double toldAt_ = -1;
};

}
