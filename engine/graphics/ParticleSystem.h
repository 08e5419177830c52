#pragma once

#include "engine/base/List.h"
#include "engine/graphics/Batch.h"
#include "engine/graphics/Renderer.h"

namespace tess {

class Light;

// Many small flying pictures: sparks, smoke, blood, flames. Where a field has two numbers, each particle draws its own value
// between them. Particles are in the world and fly on when the object moves, so a detached system goes on.
//
//     <ParticleSystem burst="20" lifetime="0.2 0.5" speed="3 8" spread="50" size="0.06 0.02" gravity="9"
//                     colors="#fff2b0 #ff9030 #c0300000" glows="true" vanishes="true"/>
//
// Many or large particles take time to draw. So bursts get thinner while many particles are flying, and fewer, but denser ones
// are drawn where they hide each other.
class ParticleSystem : public Renderer {
    COMPONENT(ParticleSystem, Renderer)

public:
    ~ParticleSystem() override;

    bool playsWhenEnabled = true;
    bool emits = true;        // false: neither rate nor burst emit, but emit() does
    float rate = 0;           // particles a second
    int burst = 0;            // particles that are emitted at once, at the beginning
    float duration = 0;       // seconds of emission; 0: until it is stopped
    int limit = 500;          // most particles at the same time
    bool vanishes = false;    // removes the object once none of its systems has particles left

    // The start of each particle.
    Vector3 volume{0};         // size of the box in which particles start, times the object's scale
    float spread = 180;        // degrees from the forward axis; 180 is all around
    Vector2 speed{1, 1};       // metres a second
    Vector2 lifetime{1, 1};    // seconds
    Vector2 scale{1, 1};       // multiplies the sizes below
    Vector2 spin{0, 0};        // degrees a second

    // Changes during a particle's life.
    Vector2 size{0.1f, 0.1f};    // metres, at the start and at the end
    List<Color> colors;          // from start to end
    float gravity = 0;           // metres a second, each second; particles with a negative value rise
    float drag = 0;              // part of the speed that is lost in a second
    float stretch = 0;           // each particle is as long as its way in this many seconds
    Asset<Texture> texture;      // none: squares
    bool glows = false;          // the particle's colour is added to the background
    bool isCarried = false;      // particles move with the object
    Ref<Light> light;            // shines as brightly as the particles do, for fires and explosions

    void play();     // starts from the beginning
    void stop();     // ends the emission; flying particles go on
    void clear();    // removes all particles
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
        float rank;    // from 0 to 1; where many large particles hide each other, only those with a low one are drawn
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
    float rank_ = 0;               // of the last particle
    float owed_ = 0;               // fraction of the next particle, from the rate
    float area_ = 0;               // area of its particles, in square metres
    mutable float covered_ = 0;    // share of the picture that its particles covered when last drawn
    float lightPower_ = 0;         // the light's original power
    float brightest_ = 0;
    Vector3 lastPosition_{0};    // the object's last position: particles of fast objects start along the way
    mutable Batch batch_;
};

}
