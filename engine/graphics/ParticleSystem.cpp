#include "engine/graphics/ParticleSystem.h"

#include "engine/base/Random.h"
#include "engine/graphics/DrawList.h"
#include "engine/graphics/Light.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/Texture.h"
#include "engine/graphics/drawing.h"
#include "engine/graphics/ribbon.h"
#include "engine/scene/World.h"

#include <algorithm>

namespace tess {

namespace {

// Particles have their own random numbers, so the game's own are the same with and without effects.
Random& chance() {
    static Random random;
    return random;
}
float between(Vector2 limits) { return chance().between(limits.x, limits.y); }

float flyingArea = 0;     // area of all systems' particles, in square metres
float coveredArea = 0;    // the share of the picture that they cover; 2 is twice the whole picture

// The share of the particles that is emitted, by picture quality. A few puffs near the eye hide as much as many far away.
constexpr float pictures[] = {1, 2, 8};
float densityOfBursts() {
    constexpr float room[] = {120, 2000, 8000}, thinnest = 0.05f;
    const float taken = std::max(flyingArea / room[qualityLevel()], coveredArea / pictures[qualityLevel()]);
    return std::clamp(1.2f - taken, thinnest, 1.f);
}

// Shares of the picture. Particles may be left out where they are large. Above the second value, a tight outline with more
// corners takes less time than a square with clear pixels.
constexpr float large = 0.016f, worthAnOutline = 0.002f;

// An avatar inside a cloud of gas has all of its puffs before the eyes. A few layers can hide as much, so only this share of
// the large particles is drawn.
float shownPart() {
    constexpr float layers[] = {4, 8, 32}, layersWithoutCard = 3;
    const float most = screen().isSoftware() ? layersWithoutCard : layers[qualityLevel()];
    return std::min(most / std::max(coveredArea, 1.f), 1.f);
}

// Small particles right before the camera fade out: the player's own blood would hide the enemy.
constexpr float largestDrop = 0.3f;    // metres
float fadeAt(float distance) { return clamp01((distance - 0.72f) / 0.8f); }

// The alpha of a particle when this share of all is shown. Those with a higher rank, from 0 to 1, are clear, and the others
// hide as much as all did. No particle becomes a solid square, though.
float alphaOf(float alpha, float rank, float shown) {
    const float fading = 0.15f * shown;    // above this share of the ranks, particles fade instead of vanishing suddenly
    const float stays = clamp01((shown + fading - rank) / fading);
    constexpr float densest = 0.6f;
    return stays * std::max(alpha, std::min(1 - std::pow(1 - clamp01(alpha), 1 / shown), densest));
}

// The share of the picture that a square covers which faces the camera.
float partOfPicture(const View& view, Vector3 center, float half) {
    const Vector4 clip = view.toClip * Vector4(center, 1);
    if (clip.w <= 0) return 0;
    auto seen = [&](int axis) {
        const Vector3 unit(view.toClip[0][axis], view.toClip[1][axis], view.toClip[2][axis]);
        const float reach = half * glm::length(unit), middle = clip[axis];
        return std::max(std::min(middle + reach, clip.w) - std::max(middle - reach, -clip.w), 0.f) / (2 * clip.w);
    };
    return seen(0) * seen(1);
}

Vector3 directionWithin(float degrees) {
    float lowest = std::cos(glm::radians(std::clamp(degrees, 0.0f, 180.0f)));
    float z = chance().between(lowest, 1), turn = chance().between(0, glm::two_pi<float>());
    float radius = std::sqrt(std::max(1 - z * z, 0.0f));
    return {radius * std::cos(turn), radius * std::sin(turn), z};
}

}

void ParticleSystem::describe(Describe<ParticleSystem>& system) {
    system.field("playsWhenEnabled", &ParticleSystem::playsWhenEnabled)
        .field("emits", &ParticleSystem::emits)
        .field("rate", &ParticleSystem::rate)
        .field("burst", &ParticleSystem::burst)
        .field("duration", &ParticleSystem::duration)
        .field("limit", &ParticleSystem::limit)
        .field("vanishes", &ParticleSystem::vanishes)
        .field("volume", &ParticleSystem::volume)
        .field("spread", &ParticleSystem::spread)
        .field("speed", &ParticleSystem::speed)
        .field("lifetime", &ParticleSystem::lifetime)
        .field("scale", &ParticleSystem::scale)
        .field("spin", &ParticleSystem::spin)
        .field("size", &ParticleSystem::size)
        .field("colors", &ParticleSystem::colors)
        .field("gravity", &ParticleSystem::gravity)
        .field("drag", &ParticleSystem::drag)
        .field("stretch", &ParticleSystem::stretch)
        .field("texture", &ParticleSystem::texture)
        .field("glows", &ParticleSystem::glows)
        .field("isCarried", &ParticleSystem::isCarried)
        .field("light", &ParticleSystem::light)
        .method("play", &ParticleSystem::play)
        .method("stop", &ParticleSystem::stop)
        .method("clear", &ParticleSystem::clear)
        .method("emit", &ParticleSystem::emit);
}

ParticleSystem::~ParticleSystem() {
    flyingArea -= area_;
    coveredArea -= covered_;
}

float ParticleSystem::areaOfOne() const {
    const float side = std::max(size.x, size.y) * scale.y;
    return side * side;
}

void ParticleSystem::countArea() {
    const float area = isLive() ? static_cast<float>(particles_.size()) * areaOfOne() : 0;
    flyingArea += area - std::exchange(area_, area);
    if (area == 0 || !isVisible()) coveredArea -= std::exchange(covered_, 0.f);
}

// Every burst shows at least one particle, unless its particles are very large.
int ParticleSystem::countOfBurst() const {
    constexpr float large = 20;    // square metres
    const int count = roundedToInt(static_cast<float>(burst) * densityOfBursts());
    return std::max(count, areaOfOne() < large ? 1 : 0);
}

void ParticleSystem::play() {
    playing_ = true;
    time_ = owed_ = 0;
    lastPosition_ = transform().position();
    if (emits && burst > 0) emit(countOfBurst());
    countArea();
}

void ParticleSystem::stop() { playing_ = false; }

void ParticleSystem::clear() { particles_.clear(); }

void ParticleSystem::emit(int count) {
    count = std::min(count, limit - static_cast<int>(particles_.size()));
    const Vector3 position = transform().position(), scaled = volume * transform().scale();
    const Quaternion rotation = isCarried ? noRotation : transform().rotation();
    for (int i = 0; i < count; ++i) {
        Vector3 inside(chance().between(-0.5f, 0.5f), chance().between(-0.5f, 0.5f), chance().between(-0.5f, 0.5f));
        Vector3 start = rotation * (inside * scaled);
        if (!isCarried) start += lerp(lastPosition_, position, chance().between(0, 1));
        rank_ = glm::fract(rank_ + 0.618f);    // spreads the ranks of successive particles evenly
        particles_.push_back({start, rotation * directionWithin(spread) * between(speed), 0,
                              std::max(between(lifetime), 0.01f), between(scale), chance().between(0, 360), between(spin),
                              rank_});
    }
}

void ParticleSystem::enabled() {
    Renderer::enabled();
    lastPosition_ = transform().position();
    if (light && lightPower_ == 0) lightPower_ = light->intensity;
    brightest_ = 0;
    if (playsWhenEnabled) play();
    shine();
}

void ParticleSystem::update() {
    fly(frameTime());
    if (playing_) emitFor(frameTime());
    countArea();
    lastPosition_ = transform().position();
    shine();
    if (!vanishes || !isDone()) return;
    for (const auto& other : object().getAllBelow<ParticleSystem>()) {
        if (!other->isDone()) return;
    }
    destroy(object());
}

void ParticleSystem::emitFor(float seconds) {
    time_ += seconds;
    if (emits && rate > 0) {
        owed_ += rate * seconds;
        int whole = static_cast<int>(owed_);
        owed_ -= static_cast<float>(whole);
        emit(whole);
    }
    if (duration > 0 && time_ >= duration) playing_ = false;
}

void ParticleSystem::fly(float seconds) {
    std::erase_if(particles_, [&](Particle& particle) { return (particle.age += seconds) >= particle.lifetime; });
    const float kept = std::exp(-drag * seconds);
    for (Particle& particle : particles_) {
        particle.velocity.y -= gravity * seconds;
        particle.velocity *= kept;
        particle.position += particle.velocity * seconds;
        particle.angle += particle.spin * seconds;
    }
}

void ParticleSystem::shine() {
    if (!light) return;
    float glow = 0;
    for (const Particle& particle : particles_) glow += 1 - particle.age / particle.lifetime;
    brightest_ = std::max(brightest_, glow);
    light->intensity = brightest_ > 0 ? lightPower_ * glow / brightest_ : 0;
}

Bounds ParticleSystem::bounds() const {
    if (particles_.empty()) return {transform().position(), zero};
    Vector3 low = particles_[0].position, high = low;
    for (const Particle& particle : particles_) {
        low = glm::min(low, particle.position);
        high = glm::max(high, particle.position);
    }
    Bounds bounds = Bounds::between(low, high);
    bounds.size += std::max(size.x, size.y) * std::max(scale.x, scale.y) * 2 + std::max(speed.x, speed.y) * stretch;
    return isCarried ? transformed(bounds, poseMatrix(transform().position(), transform().rotation(), one)) : bounds;
}

void ParticleSystem::collect(DrawList& list) const {
    const Facing facing(list.view);
    const Vector3 origin = isCarried ? transform().position() : zero;
    const Quaternion turn = isCarried ? transform().rotation() : noRotation;
    auto halfOf = [&](const Particle& particle) {
        return lerp(size.x, size.y, particle.age / particle.lifetime) * particle.scale / 2;
    };
    static std::vector<float> parts;    // the share of the picture that each particle covers
    parts.clear();
    float covered = 0;
    for (const Particle& particle : particles_) {
        parts.push_back(partOfPicture(list.view, origin + turn * particle.position, halfOf(particle)));
        covered += parts.back();
    }
    coveredArea += covered - std::exchange(covered_, covered);
    const float shown = shownPart();

    batch_.clear();
    batch_.use(texture, glows ? Blend::add : Blend::over);
    for (size_t i = 0; i < particles_.size(); ++i) {
        const Particle& particle = particles_[i];
        const float part = parts[i], half = halfOf(particle);
        Color color = colorAt(colors, particle.age / particle.lifetime);
        if (shown < 1 && part > 0) color.a = alphaOf(color.a, particle.rank, lerp(1, shown, part / large));
        const Vector3 center = origin + turn * particle.position;
        if (half < largestDrop && !isCarried) color.a *= fadeAt(glm::distance(center, list.view.position));
        if (color.a <= 0) continue;
        Vector3 across, along;
        if (stretch > 0) {
            Vector3 way = turn * particle.velocity * (stretch / 2);
            along = way + normalized(way) * half;
            across = normalized(glm::cross(way, center - list.view.position)) * half;
        } else {
            float angle = spin == Vector2(0) ? 0 : glm::radians(particle.angle);
            Vector3 right = facing.right * (std::cos(angle) * half), up = facing.up * (std::sin(angle) * half);
            across = right + up;
            along = facing.up * (std::cos(angle) * half) - facing.right * (std::sin(angle) * half);
        }
        auto corner = [&, bytes = toBytes(color)](Vector2 uv) {
            return BatchVertex{center + across * (uv.x * 2 - 1) + along * (uv.y * 2 - 1), uv, bytes};
        };
        if (texture && part > worthAnOutline) {
            static constexpr uint32_t triangles[] = {0, 1, 2, 0, 2, 3, 0, 3, 4, 0, 4, 5, 0, 5, 6, 0, 6, 7};
            std::array<BatchVertex, 8> corners;
            std::ranges::transform(texture->outline(), corners.begin(), corner);
            batch_.add(corners, triangles);
        } else {
            batch_.add({corner({0, 0}), corner({0, 1}), corner({1, 1}), corner({1, 0})});
        }
    }
    list.add(batch_, Matrix4(1), 0, sharedMaterial().get());
}

}
