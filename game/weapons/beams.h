#pragma once

#include "engine/base/List.h"
#include "engine/scene/Component.h"

// What crackles, flickers and burns by itself. None of it hurts.
namespace tess {

class LineRenderer;
class Renderer;
class Texture;

// Lightning between two places. An end follows its object, and stays where it was last when that is gone.
class LightningScript : public Component {
    COMPONENT(LightningScript, Component)

public:
    enum class PositionType { TargetVector, TargetTransform };
    PositionType startPosType = PositionType::TargetVector, endPosType = PositionType::TargetVector;
    Ref<Object> startPosTransform, endPosTransform;
    Vector3 startPosVector{0}, endPosVector{0};
    List<Asset<Texture>> lightningTex;    // one at a time, each a metre long
    float deltaTime = 0.1f;               // seconds until the next one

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

// A ball of lightning: it turns, grows and fades.
class LightningSphereScript : public Component {
    COMPONENT(LightningSphereScript, Component)

public:
    float rotationSpeed = 360;    // degrees a second
    float scaleSpeed = 5;         // part of its size that it gains in a second
    float lifeTime = 2;           // seconds until it can't be seen

protected:
    void created() override;
    void update() override;

private:
    Ref<Renderer> renderer_;
    float startTime = 0;
};

// The flicker of a blade of light.
class LightSwordScript : public Component {
    COMPONENT(LightSwordScript, Component)

protected:
    void created() override;
    void update() override;

private:
    Ref<LineRenderer> blade_;
    Color col;
};

// Marks a flame thrower, whose flame is all in its template.
class FlameThrowerScript : public Component {
    COMPONENT(FlameThrowerScript, Component)
};

}
