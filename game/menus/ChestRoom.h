#pragma once

#include "engine/audio/AudioSource.h"
#include "engine/graphics/BodyRenderer.h"
#include "engine/graphics/Light.h"

namespace tess {

// The room behind the menu with a chest at dusk. The chest trembles now and then until its lid is opened.
class ChestRoom : public Component {
    COMPONENT(ChestRoom, Component)

public:
    Ref<Object> place;    // contains everything that is visible of the room
    Ref<BodyRenderer> chest;
    List<Asset<Material>> looks;    // by rarity
    Ref<Light> glow;                // light that comes out of the chest
    Ref<AudioSource> lidSound;

    void open(bool isOpen);                // closing turns the camera back
    void show(int rarity, Color light);    // shows the chest with a closed lid
    void lift();
    void skip() { lid_ = lifted; }
    bool isLifting() const { return isLifted_ && lid_ > lifted; }

protected:
    void update() override;

private:
    static constexpr float lifted = -105;    // degrees of the open lid
    bool isLifted_ = false;
    float lid_ = 0;
    float shownAt_ = 0;
    void lookUp(float part);
    std::optional<Vector3> level_;    // angles of the street's camera
};

}
