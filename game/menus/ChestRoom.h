#pragma once

#include "engine/audio/AudioSource.h"
#include "engine/graphics/BodyRenderer.h"
#include "engine/graphics/Light.h"

namespace tess {

// The place behind the menu where a chest waits at dusk. It trembles now and then, until its lid is lifted.
class ChestRoom : public Component {
    COMPONENT(ChestRoom, Component)

public:
    Ref<Object> place;    // everything that is seen of it
    Ref<BodyRenderer> chest;
    List<Asset<Material>> looks;    // by rarity
    Ref<Light> glow;                // comes out of it
    Ref<AudioSource> lidSound;

    void open(bool isOpen);    // closing it levels the camera again
    void show(int rarity, Color light);    // closed again
    void lift();
    void skip() { lid_ = lifted; }
    bool isLifting() const { return isLifted_ && lid_ > lifted; }

protected:
    void update() override;

private:
    static constexpr float lifted = -105;    // degrees
    bool isLifted_ = false;
    float lid_ = 0;
    float shownAt_ = 0;
    void lookUp(float part);
    std::optional<Vector3> level_;    // the angles of the street's camera
};

}
