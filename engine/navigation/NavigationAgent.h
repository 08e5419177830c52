#pragma once

#include "engine/scene/Component.h"

#include <vector>

namespace tess {

class NavigationMesh;

// Finds its way over the navigation mesh, around other agents. It stands on the mesh from the moment it is enabled, if that
// is near or below it; calls on one that doesn't are an error in the log and do nothing.
class NavigationAgent : public Component {
    COMPONENT(NavigationAgent, Component)

public:
    float speed = 3.5f;
    float acceleration = 20;
    float turnSpeed = 360;    // degrees a second
    float radius = 0.2f;
    float height = 1.8f;
    float stoppingDistance = 0;
    bool updatePosition = true;    // moves its object; else only the simulated position moves
    bool updateRotation = true;    // turns its object to where it goes

    bool isOnMesh() const { return slot_ >= 0; }
    Vector3 velocity() const;

    // The way there comes some frames later.
    void setDestination(Vector3 destination);
    Vector3 destination() const { return destination_; }
    bool isPathPending() const;
    bool hasPath() const;
    float remainingDistance() const;         // along the way; 0 without one
    std::vector<Vector3> corners() const;    // the next few of the way

    void setStopped(bool stopped);    // keeps the path

    // The agent's place in the simulation. A new place may lie in the air: the agent goes to the
    // ground there, or stays where it was if there is none.
    Vector3 simulatedPosition() const;
    void setSimulatedPosition(Vector3 position);

protected:
    void enabled() override;
    void disabled() override;

private:
    friend class NavigationMesh;
    bool isReady(const char* call) const;
    void place(Vector3 position);
    void leave();
    void steer();
    void makeRoom();
    void follow();

    int slot_ = -1;    // in the crowd
    bool stopped_ = false;
    bool stands_ = false;    // stopped, or close enough to its destination
    Vector3 destination_{0};
    bool wants_ = false;    // the crowd does not know the destination yet
};

}
