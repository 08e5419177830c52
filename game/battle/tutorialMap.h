#pragma once

#include "engine/animation/ClipPlayer.h"
#include "engine/base/List.h"
#include "engine/ui/Delegates.h"

namespace tess {

class NavigationAgent;
class TutorialPawn;

// Something happens when the own avatar comes into its collider.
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

// Gives the guide a new text.
class TutorialText : public TutorialZone {
    COMPONENT(TutorialText, TutorialZone)

public:
    std::string locale;    // the key of the text
    void ShowText();

protected:
    void reached() override { ShowText(); }
};

class TutorialDoor : public Component {
    COMPONENT(TutorialDoor, Component)

public:
    void Activate();
};

// Counts those who have fallen: each of them calls KilledNearPawn at its end.
class TutorialKill : public Component {
    COMPONENT(TutorialKill, Component)

public:
    List<Ref<TutorialPawn>> kills;
    int nnKilledNear = 0;
    Delegates onKilledNear;    // after the last one
    void KilledNearPawn();
};

// Leads the agent beside it from place to place, or after the own avatar.
class TutorialWalker : public Component {
    COMPONENT(TutorialWalker, Component)

public:
    struct Stop {
        Ref<Object> at;
        float pause = 0;    // seconds
        Delegates then;     // before the pause
        static void describe(Describe<Stop>& stop);
    };
    List<Stop> way;
    bool again = false;    // after the last stop comes the first one
    bool hunts = false;

protected:
    void start() override;

private:
    Routine walk();
    Routine hunt();
    Ref<NavigationAgent> agent_;
};

}
