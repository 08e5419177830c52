#pragma once

namespace tess {

// The healing of an avatar that other clients can't see: points of health at once, and more in each second.
struct Healing {
    double atOnce, steadily;

    // A card at the brink of death, and small medkits from the ground.
    static constexpr Healing ofPeople() { return {80, 4}; }
    // The bodies of zombies heal by themselves, and gas heals them as well.
    static constexpr Healing ofZombies(int survivable) { return {survivable / 2.0, 25}; }
};

// A client's evidence that an avatar can't be killed: the damage that this client has seen it take in one life, without the
// healing that an honest player can have had.
class Evidence {
public:
    explicit Evidence(const Healing& unseen = Healing::ofPeople()) : unseen_(unseen), left_(unseen.atOnce) {}

    void hit(int damage) { damage_ += damage; }
    void seeHealing(int health);         // by a medkit or a zone
    void told(int lacks, double now);    // the owner tells how much health the avatar lacks
    int damage() const { return damage_; }

private:
    Healing unseen_;
    double left_;    // points of health that can still have come back
    int damage_ = 0;
    double toldAt_ = -1;
};

}
