#pragma once

#include "engine/scene/Component.h"

namespace tess {

class AudioSource;
class Light;
class PlayerScript;
class Renderer;

// A point that the teams of a domination fight for. Whoever stands there for 3 seconds takes it for his side; meanwhile it
// belongs to nobody. Each client counts for its own avatar, and the master grants it.
class DominatingPointScript : public Component {
    COMPONENT(DominatingPointScript, Component)

public:
    int index = 0;                            // in the row on the battle screen; equal ones stand there as on the map
    Ref<Renderer> dominatingPointRenderer;    // shows the owner's colour, as both lights do
    Ref<Light> light, light2;
    Ref<AudioSource> taken;

    int itemId() const;                                       // of the map item that it is a part of
    int teamCaptured() const { return _teamCaptured - 1; }    // −1: nobody's
    void AskForPoint(int wanted, int player);    // to the master
    void ChangeTeam(int newTeam);
    bool isAt(Vector3 place) const;

protected:
    void start() override { showOwner(); }
    void update() override;
    void triggerStayed(Collider& other) override;

private:
    void showOwner();

    int _teamCaptured = 0;
    Ref<PlayerScript> _dominant;    // the own avatar, while it takes the point
    float _dominatingEnd = 0, nextAsk_ = 0;
    float freeSince_ = -10;    // game time from which it has been nobody's
    float _dist = 2;    // metres from which it began; twice as far away it has given up
    int shownSeconds_ = 0;
};

}
