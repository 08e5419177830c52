#pragma once

#include "engine/base/List.h"
#include "engine/scene/Component.h"

// Lightning, flickering blades and flames, without damage.
namespace tess {

class LineRenderer;
class Renderer;
class Texture;

// Lightning between two objects. When one of them is gone, that end of the lightning stays in its last place.
class LightningScript : public Component {
    COMPONENT(LightningScript, Component)

public:
    enum class PositionType { TargetVector, TargetTransform };
    PositionType startPosType = PositionType::TargetVector, endPosType = PositionType::TargetVector;
    Ref<Object> startPosTransform, endPosTransform;
    Vector3 startPosVector{0}, endPosVector{0};
    List<Asset<Texture>> lightningTex;    // shown by turns; each covers a metre
    float deltaTime = 0.1f;               // seconds until the next texture

    void SetSource(const Ref<Object>& target);
    void SetSource(Vector3 place);
    void SetDestination(const Ref<Object>& target);
    void SetDestination(Vector3 place);

protected:
    void created() override;
    void update() override;

private:
    void follow(PositionType& type, const Ref<Object>& target, Vector3& place);
    void stretch();

    Ref<LineRenderer> line;
    float lastChange = 0;
};
EnumNames enumNames(LightningScript::PositionType);

// A ball of lightning that turns, grows and fades.
class LightningSphereScript : public Component {
    COMPONENT(LightningSphereScript, Component)

public:
    float rotationSpeed = 360;    // degrees a second
    float scaleSpeed = 5;         // growth in a second, as a share of its size
    float lifeTime = 2;           // seconds until the ball has faded

protected:
    void created() override;
    void update() override;

private:
    Ref<Renderer> renderer_;
    float startTime = 0;
};

// Lets a blade of light flicker.
class LightSwordScript : public Component {
    COMPONENT(LightSwordScript, Component)

protected:
    void created() override;
    void update() override;

private:
    Ref<LineRenderer> blade_;
    Color col;
};

// Marks a flame thrower; the flame itself is part of the template.
class FlameThrowerScript : public Component {
    COMPONENT(FlameThrowerScript, Component)
};

}
