#pragma once

#include "engine/scene/Component.h"

#include <map>

namespace tess {

class AudioSource;
class Light;
class PlayerScript;
class Renderer;

// A point that the teams of a domination fight for. An avatar that stands there for 3 seconds takes the point for its side;
// meanwhile nobody owns the point. Each client counts for its own avatar, and the master confirms.
class DominatingPointScript : public Component {
    COMPONENT(DominatingPointScript, Component)

public:
    int index = 0;                            // order on the battle screen; equal ones are ordered as on the map
    Ref<Renderer> dominatingPointRenderer;    // shows the owner's colour, like the two lights
    Ref<Light> light, light2;
    Ref<AudioSource> taken;

    int itemId() const;                                       // number of the map item that contains the point
    int teamCaptured() const { return _teamCaptured - 1; }    // −1: nobody
    // Called on all clients, with the time of sending in milliseconds of the shared clock.
    void AskForPoint(int wanted, int player, int sentAt);    // for an avatar that stands there
    void ChangeTeam(int newTeam, int sentAt);
    bool isAt(Vector3 place) const;
    // A changed master could give points to any side, so all clients look whether an avatar has asked for it.
    bool mayChangeTo(int side) const;
    bool waitsForMaster() const;

protected:
    void start() override { showOwner(); }
    void update() override;
    void triggerStayed(Collider& other) override;

private:
    void showOwner();

    int _teamCaptured = 0;
    Ref<PlayerScript> _dominant;    // this client's avatar while it takes the point
    float _dominatingEnd = 0, nextAsk_ = 0;
    int freedAt_ = -10'000;    // when the last owner lost the point, on the shared clock
    float _dist = 2;           // distance at the start, in metres; at twice this distance the avatar has given up
    int shownSeconds_ = 0;
    std::map<int, float> askedAt_;    // game time of the last possible request for each side, since the last change
    int unanswered_ = 0;              // requests since the last change that the master should have granted
};

}
