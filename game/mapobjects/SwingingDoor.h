#pragma once

#include "engine/scene/Template.h"
#include "game/rules/Pawn.h"

namespace tess {

class ItemPropsScript;

// A door whose leaves swing a quarter turn away from the avatar that opens it. A client asks the hub for a state, and the
// hub's call changes the map item on all clients.
class SwingingDoor : public Component {
    COMPONENT(SwingingDoor, Component)

public:
    enum State { closed, openFromRight, openFromLeft };    // by the side of its own x axis on which the opener stood

    int doorStrength = 10;    // a monster's push moves it one time in so many
    float swingTime = 0.3f;
    Asset<Template> soundOpen, soundClose;

    bool isOpen() const;
    void Activate(const Ref<Pawn>& user);
    void MonsterHit(Vector3 monster);
    void SystemOpen();
    void ChangeItemState(int state);

protected:
    struct Leaf {
        Ref<Object> part;
        float yaw[3];    // by State
    };
    virtual std::vector<Leaf> leaves() const = 0;
    bool isBlocked_ = false;

    void created() override;
    void update() override;

private:
    void ask(int state) const;
    void push(Vector3 from);
    Ref<ItemPropsScript> properties_;
    float createdAt_ = 0;
    bool isSwinging_ = false;
};

// With one leaf.
class DoorScript : public SwingingDoor {
    COMPONENT(DoorScript, SwingingDoor)

public:
    Ref<Object> door;
    void SetBlock(bool blocked) { isBlocked_ = blocked; }    // nobody can use it

protected:
    std::vector<Leaf> leaves() const override { return {{door, {0, -90, 90}}}; }
};

class DoorDoubleScript : public SwingingDoor {
    COMPONENT(DoorDoubleScript, SwingingDoor)

public:
    DoorDoubleScript() { doorStrength = 15; }
    Ref<Object> doorLeft, doorRight;

protected:
    std::vector<Leaf> leaves() const override { return {{doorLeft, {0, -90, 90}}, {doorRight, {180, 270, 90}}}; }
};

}
