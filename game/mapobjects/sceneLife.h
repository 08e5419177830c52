#pragma once

#include "engine/graphics/Light.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/TextMesh.h"
#include "engine/ui/Image.h"

namespace tess {

// Lets the light of its object flicker like a flame.
class TorchLightScript : public Component {
    COMPONENT(TorchLightScript, Component)

public:
    float i0 = 1.2f;               // the mean intensity
    float a1 = 0.3f, f1 = 1;       // a slow wave, in radians a second
    float a2 = 0.1f, f2 = 2.1f;    // and a quicker one

protected:
    void update() override;
};

// Lets the texture of its object flow: that of a mesh, or of a picture on the screen.
class MoveTexture : public Component {
    COMPONENT(MoveTexture, Component)

public:
    Vector2 offsetSpeed{0};    // widths and heights of the texture, a second

protected:
    void start() override;
    void update() override;

private:
    Asset<Material> mat;
    Ref<Image> tex;
};

// Another name of MoveTexture, for scenes that use it.
class ScrollTexture : public MoveTexture {
    COMPONENT(ScrollTexture, MoveTexture)
};

// Turns its object about its own axes, a little in each frame.
class RotationPerFrame : public Component {
    COMPONENT(RotationPerFrame, Component)

public:
    Vector3 rotPerFrame{0};    // degrees

protected:
    void update() override;
};

// Turns its object towards the viewer.
class BillboardScript : public Component {
    COMPONENT(BillboardScript, Component)

protected:
    void start() override;
    void update() override;
};

// A text that flies up from where something has happened, readable for the viewer.
class PointTextScript : public Component {
    COMPONENT(PointTextScript, Component)

public:
    bool flyUp = true;
    void SetText(const Value& text);    // or a list whose fifth element is the text

protected:
    void lateUpdate() override;
};

// Keeps its object when another scene is loaded.
class DontDestroy : public Component {
    COMPONENT(DontDestroy, Component)

protected:
    void created() override;
};

// Another name of DontDestroy, for scenes that use it.
class TestDontDestroyOnLoad : public DontDestroy {
    COMPONENT(TestDontDestroyOnLoad, DontDestroy)
};

// The same as DontDestroy, from the first frame of its object on.
class DontDestroyScript : public Component {
    COMPONENT(DontDestroyScript, Component)

protected:
    void start() override;
};

}
