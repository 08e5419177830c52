#pragma once

#include "engine/animation/ClipPlayer.h"
#include "engine/base/List.h"
#include "engine/ui/Delegates.h"

namespace tess {

class NavigationAgent;
class TutorialPawn;

// A zone that reacts to this client's avatar.
class TutorialZone : public Component {
    COMPONENT(TutorialZone, Component)

public:
    bool once = true;

protected:
    void triggerEntered(Collider& other) override;
    virtual void reached() {}
};

class TutorialActivator : public TutorialZone {
    COMPONENT(TutorialActivator, TutorialZone)

public:
    List<Ref<Object>> goToActivate, goToDisable;
    Delegates onTrigger;

protected:
    void reached() override;
};

// Changes the text of the tutorial.
class TutorialText : public TutorialZone {
    COMPONENT(TutorialText, TutorialZone)

public:
    std::string locale;    // key of the text
    void ShowText();

protected:
    void reached() override { ShowText(); }
};

class TutorialDoor : public Component {
    COMPONENT(TutorialDoor, Component)

public:
    void Activate();
};

// Counts killed figures. Each of them calls KilledNearPawn when it dies.
class TutorialKill : public Component {
    COMPONENT(TutorialKill, Component)

public:
    List<Ref<TutorialPawn>> kills;
    int nnKilledNear = 0;
    Delegates onKilledNear;    // called after the last one
    void KilledNearPawn();
};

// Moves an agent from place to place, or after this client's avatar.
class TutorialWalker : public Component {
    COMPONENT(TutorialWalker, Component)

public:
    struct Stop {
        Ref<Object> at;
        float pause = 0;    // seconds
        Delegates then;     // called before the pause
        static void describe(Describe<Stop>& stop);
    };
    List<Stop> way;
    bool again = false;    // starts again after the last stop
    bool hunts = false;

protected:
    void start() override;

private:
    Routine walk();
    Routine hunt();
    Ref<NavigationAgent> agent_;
};

}
