#pragma once

#include "engine/base/List.h"
#include "engine/graphics/Batch.h"
#include "engine/graphics/Renderer.h"

namespace tess {

class Light;

// Many small pictures that fly: sparks, smoke, blood, flames. Two numbers are the limits between which each particle draws
// its own. They are in the world and fly on when the object moves, so a system that is detached lives on.
//
//     <ParticleSystem burst="20" lifetime="0.2 0.5" speed="3 8" spread="50" size="0.06 0.02" gravity="9"
//                     colors="#fff2b0 #ff9030 #c0300000" glows="true" vanishes="true"/>
//
// The larger and the more they are, the longer a picture takes. So a burst is thinner when much flies already.
class ParticleSystem : public Renderer {
    COMPONENT(ParticleSystem, Renderer)

public:
    ~ParticleSystem() override;

    bool playsWhenEnabled = true;
    bool emits = true;            // switches rate and burst off, while emit() still works
    float rate = 0;               // particles a second
    int burst = 0;                // at once, at the beginning
    float duration = 0;           // seconds of emission; 0: until it is stopped
    int limit = 500;              // alive at the same time
    bool vanishes = false;        // removes its object when no system there has anything left to show

    // Where and how they start.
    Vector3 volume{0};            // of the box around the object, times the object's scale
    float spread = 180;           // degrees from the forward axis; 180 is all around
    Vector2 speed{1, 1};          // metres a second
    Vector2 lifetime{1, 1};       // seconds
    Vector2 scale{1, 1};          // of the sizes below
    Vector2 spin{0, 0};           // degrees a second

    // What becomes of them.
    Vector2 size{0.1f, 0.1f};     // metres, at the start and at the end
    List<Color> colors;           // from start to end
    float gravity = 0;            // metres a second, each second; negative ones rise
    float drag = 0;               // part of the speed that is lost in a second
    float stretch = 0;            // seconds of its way that each one is long
    Asset<Texture> texture;       // none: squares
    bool glows = false;           // added to what is behind
    bool isCarried = false;       // moves with the object
    Ref<Light> light;             // shines as brightly as the particles do: fires, explosions

    void play();                  // from the beginning
    void stop();                  // no new ones; those that fly go on
    void clear();                 // none left
    void emit(int count = 1);
    bool isPlaying() const { return playing_; }
    size_t count() const { return particles_.size(); }
    bool isDone() const { return particles_.empty() && !(playing_ && emits && rate > 0); }

    Bounds bounds() const override;
    void collect(DrawList& list) const override;

protected:
    void enabled() override;
    void update() override;

private:
    struct Particle {
        Vector3 position, velocity;
        float age, lifetime, scale, angle, spin;
    };
    void emitFor(float seconds);
    float areaOfOne() const;
    void countArea();
    int countOfBurst() const;
    void fly(float seconds);
    void shine();

    std::vector<Particle> particles_;
    bool playing_ = false;
    float time_ = 0;
    float owed_ = 0;              // parts of a particle
    float area_ = 0;              // square metres of its particles
    mutable float covered_ = 0;   // of the picture, when it was last drawn
    float lightPower_ = 0;        // of the light as it was made
    float brightest_ = 0;
    Vector3 lastPosition_{0};     // of the object, so that fast ones leave no gaps
    mutable Batch batch_;
};

}
