/*
 * Draws a picture of a map triangle by triangle and writes it as a JPEG. The constructor sets the
 * camera and the air, gathers the lamps and draws the sky and the figures; add() then draws meshes
 * of the map, and write() comes last. Sky, meshes and figures all end in one template, which cuts
 * a triangle to the view and hands it to the raster with a function for its colour. That function
 * gets the shares of the three corners and mixes from them what it needs.
 */
#include "tools/builder/map/Preview.h"

#include "engine/animation/AnimationClip.h"
#include "engine/base/FieldTypes.h"
#include "engine/graphics/Sky.h"
#include "engine/graphics/dyes.h"
#include "tools/builder/standalone.h"

#include <glm/gtc/matrix_transform.hpp>

#include <algorithm>
#include <sstream>

namespace tess::builder {

namespace {

constexpr int steps = 3;
// Triangles are cut at the nearest distance only. The farthest one just goes into the making of
// the sky, so a mesh is not cut off for being far away.
constexpr float nearest = 0.1f, farthest = 400;    // metres

Vector3 vector(const Element& element, const char* attribute) {
    Vector3 value(0);
    if (element.has(attribute)) fields::Text<Vector3>::parse(value, element.text(attribute));
    return value;
}

float decimal(const Element& element, const char* attribute, float otherwise) {
    return element.has(attribute) ? std::stof(element.text(attribute)) : otherwise;
}

Vector2 sizeOf(const Element& element) {
    Vector2 size(1280, 560);
    if (element.has("size")) fields::Text<Vector2>::parse(size, element.text("size"));
    return size;
}

Vector3 rgb(const Color& color) { return {color.r, color.g, color.b}; }

// Poses of the model itself and then of each of its joints in a moment of the clips.
std::vector<Matrix4> posesOf(const Model& model, const Matrix4& whole, const std::vector<Asset<AnimationClip>>& clips,
                             float time) {
    // The model has number 0 and joint i has number i + 1, so a parent of −1 leads to the model
    // itself. A parent must come before its children in the list, because its pose is read while
    // theirs are made.
    std::vector<Matrix4> poses{whole};
    for (const Model::Joint& joint : model.joints()) {
        PartPose pose;
        for (const Asset<AnimationClip>& clip : clips) {
            for (const AnimationClip::Part& part : clip->parts())
                if (part.name == Name(joint.name)) pose = poseAt(*clip, part, time);
        }
        // Joints give their places within the model, so the way from the parent is the difference
        // of the two, and the move of a clip is added to it.
        const Vector3 from = joint.parent < 0 ? zero : model.joints()[static_cast<size_t>(joint.parent)].at;
        poses.push_back(glm::translate(poses[static_cast<size_t>(joint.parent + 1)], joint.at - from + pose.move) *
                        glm::mat4_cast(pose.turn) * glm::scale(Matrix4(1), pose.scale));
    }
    return poses;
}

}

// The raster is made from size_, so size_ has to stay declared before it. Source and plan are kept
// as references and must outlive the preview.
Preview::Preview(Source& source, const MapPlan& plan, const Element& element)
    : source_(source),
      plan_(plan),
      element_(element),
      size_(sizeOf(element)),
      position_(vector(element, "position")),
      raster_(static_cast<int>(size_.x), static_cast<int>(size_.y), steps) {
    element.expectNoMore({"name", "size", "position", "rotation", "hour", "fov", "fogDensity"});
    const Quaternion turn = rotationFromAngles(vector(element, "rotation"));
    right_ = turn * tess::right;
    up_ = turn * tess::up;
    forward_ = turn * tess::forward;
    // With 560 pixels of height and 50 degrees this is 280 / tan 25° ≈ 600, so one metre at a
    // distance of 10 metres covers about 60 pixels.
    zoom_ = size_.y / 2 / std::tan(glm::radians(decimal(element, "fov", 50) / 2));
    air_.setHour(decimal(element, "hour", 12));
    air_.fogDensity = decimal(element, "fogDensity", 0.009f);
    // The order counts: the sky is made from the hour and fog set above, and figures are lit by
    // the lamps, which must be known by then.
    for (const MapPlan::Thing& thing : plan.things) addLamp(thing);
    addSky();
    element.visitChildren([this](const Element& figure) { addFigure(figure); });
}

// Encodes the picture as it stands, so meshes added afterwards are not in the file.
void Preview::write() { source_.writeFile("pictures/" + element_.text("name") + ".jpg", encodeJpeg(raster_.picture())); }

// The colour is asked for by the shares of the whole triangle's corners.
template<class ColorAt>
void Preview::draw(const std::array<Vector3, 3>& places, ColorAt colorAt) {
    // Corners are held as the camera sees them, x to the right, y up and z ahead. Each carries its
    // shares of the three original corners, so a corner made by a cut still knows where in the
    // triangle it lies.
    std::vector<Seen> front;
    for (size_t i = 0; i < 3; ++i) {
        const Vector3 way = places[i] - position_;
        front.push_back({{glm::dot(way, right_), glm::dot(way, up_), glm::dot(way, forward_)}, Vector3(0)});
        front.back().shares[static_cast<int>(i)] = 1;
    }
    // Triangles are cut off at the picture's edges, since places far beside them are too coarse to draw with.
    const Vector2 wide = size_ / (2 * zoom_);
    // A point is inside a side when the dot product plus w is not negative: z ≥ 0.1 for the first
    // one, then x ≥ −wide.x · z and so on. The first side also keeps z away from zero for the
    // division in corner().
    for (const Vector4& side : {Vector4(0, 0, 1, -nearest), Vector4(1, 0, wide.x, 0), Vector4(-1, 0, wide.x, 0),
                                Vector4(0, 1, wide.y, 0), Vector4(0, -1, wide.y, 0)}) {
        auto within = [&](const Seen& seen) { return glm::dot(Vector3(side), seen.position) + side.w; };
        std::vector<Seen> rest;
        for (size_t i = 0; i < front.size(); ++i) {
            const Seen &one = front[i], &next = front[(i + 1) % front.size()];
            const float here = within(one), there = within(next);
            if (here >= 0) rest.push_back(one);
            if ((here >= 0) == (there >= 0)) continue;
            // The signs differ here, so the divisor is not zero. With 3 inside and −1 outside, t
            // is 3 / 4 of the way to the next corner.
            const float t = here / (here - there);
            rest.push_back({glm::mix(one.position, next.position, t), glm::mix(one.shares, next.shares, t)});
        }
        front = std::move(rest);
    }
    auto corner = [&](const Seen& seen) {
        // One divided by the distance changes evenly across the picture, which the distance itself
        // does not. It is negated for the second value, so that this grows with distance.
        const float nearness = 1 / seen.position.z;
        const Vector2 place = Vector2(seen.position) * nearness * zoom_ + size_ / 2.f;
        return Raster::Corner{place, -nearness, nearness};
    };
    // What is left is convex, so a fan from its first corner covers it. With fewer than three
    // corners nothing is drawn.
    for (size_t i = 2; i < front.size(); ++i) {
        const Seen &a = front[0], &b = front[i - 1], &c = front[i];
        raster_.draw({corner(a), corner(b), corner(c)}, [&](Vector3 shares) {
            const float distance = a.position.z * shares.x + b.position.z * shares.y + c.position.z * shares.z;
            // The raster's shares belong to the cut triangle; this turns them into shares of the
            // whole one.
            return colorAt(a.shares * shares.x + b.shares * shares.y + c.shares * shares.z, distance);
        });
    }
}

// The colour of a surface in the light and air of the game.
Color Preview::lit(Color surface, Vector3 place, Vector3 arriving, Vector3 normal, float needsLight) const {
    // The squares of a unit normal add up to 1, so brightness is a weighted mean of the three
    // sides it faces. Straight up gives 1, straight down 0.55, and halfway between up and +x 0.5 ·
    // 1 + 0.5 · 0.92 = 0.96.
    const Vector3 towards(0.92f, 1, 0.86f), away(0.74f, 0.55f, 0.66f), square = normal * normal;
    float brightness = 0;
    for (int i = 0; i < 3; ++i) brightness += square[i] * (normal[i] < 0 ? away : towards)[i];
    const Vector3 shade = rgb(air_.shade), sun = rgb(air_.sun);
    // Without need for light a surface gets an even 1.1, whatever the hour.
    Vector3 light = glm::mix(Vector3(1.1f), shade + (sun - shade) * arriving * brightness, needsLight);
    // Lamps count less where it is bright already: light of 0.3 or less lets them count fully,
    // light of 1.05 or more only by a quarter.
    const Vector3 dark = glm::clamp(1.3f - light, 0.25f, 1.f);
    for (const Lamp& lamp : lamps_) {
        const Vector3 way = lamp.position - place;
        // Falls from 1 at the lamp to 0 at its range and is squared below, so half the range
        // leaves 0.75² ≈ 0.56. Surfaces turned somewhat away still get a little, because of the
        // 0.3.
        const float near = std::max(1 - glm::dot(way, way) / (lamp.range * lamp.range), 0.f);
        if (near > 0)
            light += dark * lamp.color * (near * near * std::max(glm::dot(normal, glm::normalize(way)) * 0.7f + 0.3f, 0.f));
    }
    const Vector3 color = rgb(surface) * light;
    return {color.r, color.g, color.b, surface.a};
}

// A thing without a Light child or without a place adds no lamp. Missing attributes mean white, an
// intensity of 1 and a range of 10.
void Preview::addLamp(const MapPlan::Thing& thing) {
    const pugi::xml_node light = thing.element.node().child("Light");
    if (!light || !thing.isPlaced) return;
    Color color;
    fields::Text<Color>::parse(color, light.attribute("color").as_string("#ffffff"));
    lamps_.push_back(
        {thing.position, rgb(color) * light.attribute("intensity").as_float(1), light.attribute("range").as_float(10)});
}

void Preview::addSky() {
    Sky sky;
    sky.make(air_, position_, farthest);
    auto add = [&](const Batch& batch, Vector3 place) {
        for (size_t i = 0; i + 2 < batch.triangles().size(); i += 3) {
            const BatchVertex* corners[3];
            for (size_t k = 0; k < 3; ++k) corners[k] = &batch.vertices()[batch.triangles()[i + k]];
            // The sky's vertices are relative to the camera, so its position is added here and
            // taken off again in draw().
            const Vector3 from = position_ + place;
            draw({corners[0]->position + from, corners[1]->position + from, corners[2]->position + from},
                 [&](Vector3 shares, float) {
                     Color color{0, 0, 0, 0};
                     for (int k = 0; k < 3; ++k) {
                         const Color part = toFloats(corners[k]->color);
                         color = {color.r + part.r * shares[k], color.g + part.g * shares[k], color.b + part.b * shares[k],
                                  color.a + part.a * shares[k]};
                     }
                     // Shares may add up to slightly less than 1, which would leave an opaque sky
                     // a little transparent.
                     color.a = color.a > 0.995f ? 1 : color.a;
                     return color;
                 });
        }
    };
    add(sky.dome(), Vector3(0));
    add(sky.clouds(), sky.cloudPlace());
}

// The positions of a mesh count from the given corner. Tile and normal come from the first point
// of a triangle and hold for all of it, while texture places and light are mixed.
void Preview::add(const MeshArrays& mesh, CubeMesh kind, Cell corner) {
    const Asset<Material> material = standalone<Material>(source_, plan_.kit.material(kind));
    const Texture& texture = *material->texture;
    const bool hasTiles = !mesh.tiles.empty(), glows = kind == CubeMesh::lava;
    for (size_t i = 0; i + 2 < mesh.triangles.size(); i += 3) {
        const uint32_t* points = &mesh.triangles[i];
        std::array<Vector3, 3> places;
        for (size_t k = 0; k < 3; ++k) places[k] = mesh.positions[points[k]] + Vector3(corner);
        draw(places, [&](Vector3 shares, float distance) {
            Vector2 uv(0);
            Vector3 light(0);
            float needsLight = 0;
            for (int k = 0; k < 3; ++k) {
                uv += mesh.uvs[points[k]] * shares[k];
                if (mesh.colors.empty()) continue;
                const Color color = toFloats(mesh.colors[points[k]]);
                light += rgb(color) * shares[k];
                needsLight += color.a * shares[k];
            }
            Color color = tileColor(texture, hasTiles ? mesh.tiles[points[0]] : 0, uv);
            // Faint parts of transparent cubes get fainter still: 0.4 becomes 0.2, while 0.5
            // stays.
            if (kind == CubeMesh::transparent && color.a < 0.5f) color.a *= 0.5f;
            const Vector3 place = places[0] * shares.x + places[1] * shares.y + places[2] * shares.z;
            // Lava keeps the plain colour of its texture. A mesh without tiles is taken to need
            // light fully.
            if (!glows) color = lit(color, place, light, mesh.normals[points[0]], hasTiles ? needsLight : 1);
            // The fourth power keeps near things clear. With a density of 0.009 the fog takes
            // about 4 percent at 50 metres, 40 percent at 100 and half at 111.
            const float thick = std::pow(air_.fogDensity * distance, 4.f), fog = thick / (1 + thick);
            const Vector3 seen = glm::mix(rgb(color), rgb(air_.fogColor), fog);
            return Color{seen.r, seen.g, seen.b, color.a > 0.9f ? 1 : color.a};
        });
    }
}

Vector3 Preview::arrivingAt(Vector3 place) const {
    // Cells have their middle at whole numbers, so rounding finds the one half a metre above the
    // feet and not the ground below them.
    const Cell cell(glm::round(place + up * 0.5f));
    const CubeWorld& world = plan_.world;
    // Outside the world there is no stored light, so a figure there stands in full light.
    if (!world.IsInWorld(cell)) return Vector3(1);
    auto light = [&](const LightData& things) {
        return std::min(
            static_cast<float>(world.sunLight.get(cell.x, cell.y, cell.z) + things.get(cell.x, cell.y, cell.z)) / 255, 1.f);
    };
    return {light(world.lightR), light(world.lightG), light(world.lightB)};
}

void Preview::addFigure(const Element& figure) {
    figure.expectNoMore({"model", "skin", "dye", "clips", "time", "holds", "position", "turn"});
    const Asset<Model> model = standalone<Model>(source_, figure.text("model"));
    Asset<Texture> paint = model->paint();
    if (figure.has("skin")) {
        Asset<Material> skin = standalone<Material>(source_, figure.text("skin"));
        // A dye counts only together with a skin, since it is the skin's material that gets dyed.
        if (figure.has("dye")) skin = dyedWith(*standalone<Material>(source_, figure.text("dye")), *skin);
        paint = skin->texture;
    }
    std::vector<Asset<AnimationClip>> clips;
    std::istringstream names(figure.text("clips", ""));
    for (std::string name; names >> name;) clips.push_back(standalone<AnimationClip>(source_, name));

    const Vector3 place = vector(figure, "position"), arriving = arrivingAt(place);
    const Quaternion turn = rotationFromAngles({0, static_cast<float>(figure.number("turn", 0)), 0});
    const std::vector<Matrix4> joints =
        posesOf(*model, glm::translate(Matrix4(1), place) * glm::mat4_cast(turn), clips, decimal(figure, "time", 0));
    draw(*model, *paint, joints, arriving);

    if (!figure.has("holds")) return;
    const auto hand = std::ranges::find(model->joints(), "Rig R Hand", &Model::Joint::name);
    if (hand == model->joints().end()) figure.fail("only a soldier can hold something");
    const Asset<Model> held = standalone<Model>(source_, figure.text("holds"));
    // The model's own pose comes first in the list, hence the 1. The held model takes the hand's
    // pose as its whole pose and has no clips, so its joints stay at rest.
    const Matrix4& grip = joints[static_cast<size_t>(hand - model->joints().begin()) + 1];
    draw(*held, *held->paint(), posesOf(*held, grip, {}, 0), arriving);
}

void Preview::draw(const Model& model, const Texture& paint, const std::vector<Matrix4>& poses, Vector3 arriving) {
    const MeshArrays& mesh = model.arrays();
    for (size_t i = 0; i + 2 < mesh.triangles.size(); i += 3) {
        const uint32_t* points = &mesh.triangles[i];
        const size_t bone = mesh.bones.empty() ? 0 : mesh.bones[points[0]];
        // Bone 0 is the model itself and bone n is joint n − 1. Points are given within the model,
        // so the joint's place is taken off before its pose puts them where the joint is now.
        const Matrix4 pose = bone ? glm::translate(poses[bone], -model.joints()[bone - 1].at) : poses[0];
        std::array<Vector3, 3> places;
        for (size_t k = 0; k < 3; ++k) places[k] = Vector3(pose * Vector4(mesh.positions[points[k]], 1));
        // The 0 keeps the move out of a direction, and scaling can change its length, so it is
        // made a unit again for lit().
        const Vector3 normal = glm::normalize(Vector3(pose * Vector4(mesh.normals[points[0]], 0)));
        draw(places, [&](Vector3 shares, float) {
            Vector2 uv(0);
            Vector3 light(0);
            for (int k = 0; k < 3; ++k) {
                uv += mesh.uvs[points[k]] * shares[k];
                light += rgb(toFloats(mesh.colors[points[k]])) * shares[k];
            }
            const float needsLight = toFloats(mesh.colors[points[0]]).a;
            // Lamps are measured from the first corner for the whole triangle. The light that
            // arrives at the figure's place dims each of its triangles alike.
            return lit(tileColor(paint, mesh.tiles[points[0]], uv), places[0], light * arriving, normal, needsLight);
        });
    }
}

}
