#include "tools/builder/map/Preview.h"

#include "engine/base/FieldTypes.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Model.h"
#include "engine/graphics/Sky.h"
#include "tools/builder/standalone.h"

namespace tess::builder {

namespace {

constexpr int width = 1280, height = 560, steps = 3;
constexpr float nearest = 0.1f, farthest = 400;    // metres

Vector3 vector(const Element& element, const char* attribute) {
    Vector3 value(0);
    if (element.has(attribute)) fields::Text<Vector3>::parse(value, element.text(attribute));
    return value;
}

float decimal(const Element& element, const char* attribute, float otherwise) {
    return element.has(attribute) ? std::stof(element.text(attribute)) : otherwise;
}

Vector3 rgb(const Color& color) { return {color.r, color.g, color.b}; }

}

Preview::Preview(Source& source, const MapPlan& plan, const Element& element)
    : source_(source),
      plan_(plan),
      element_(element),
      position_(vector(element, "position")),
      raster_(width, height, steps) {
    element.expectNoMore({"name", "position", "rotation", "hour", "fov", "fogDensity"});
    const Quaternion turn = rotationFromAngles(vector(element, "rotation"));
    right_ = turn * tess::right;
    up_ = turn * tess::up;
    forward_ = turn * tess::forward;
    zoom_ = static_cast<float>(height) / 2 / std::tan(glm::radians(decimal(element, "fov", 50) / 2));
    air_.setHour(decimal(element, "hour", 12));
    air_.fogDensity = decimal(element, "fogDensity", 0.009f);
    for (const MapPlan::Thing& thing : plan.things) addLamp(thing);
    addSky();
    element.visitChildren([this](const Element& figure) { addFigure(figure); });
}

void Preview::write() { source_.writeFile("pictures/" + element_.text("name") + ".png", encodePng(raster_.picture())); }

// What lies behind the eye is cut off. The colour is asked for by the shares of the whole triangle's corners.
template<class ColorAt>
void Preview::draw(const std::array<Vector3, 3>& places, ColorAt colorAt) {
    Seen whole[3];
    for (int i = 0; i < 3; ++i) {
        const Vector3 way = places[static_cast<size_t>(i)] - position_;
        whole[i] = {{glm::dot(way, right_), glm::dot(way, up_), glm::dot(way, forward_)}, Vector3(0)};
        whole[i].shares[i] = 1;
    }
    std::vector<Seen> front;
    for (int i = 0; i < 3; ++i) {
        const Seen &one = whole[i], &next = whole[(i + 1) % 3];
        if (one.position.z >= nearest) front.push_back(one);
        if ((one.position.z >= nearest) == (next.position.z >= nearest)) continue;
        const float t = (nearest - one.position.z) / (next.position.z - one.position.z);
        front.push_back({glm::mix(one.position, next.position, t), glm::mix(one.shares, next.shares, t)});
    }
    auto corner = [&](const Seen& seen) {
        const float nearness = 1 / seen.position.z;
        const Vector2 place = Vector2(seen.position) * nearness * zoom_ + Vector2(width, height) / 2.f;
        return Raster::Corner{place, -nearness, nearness};
    };
    for (size_t i = 2; i < front.size(); ++i) {
        const Seen &a = front[0], &b = front[i - 1], &c = front[i];
        raster_.draw({corner(a), corner(b), corner(c)}, [&](Vector3 shares) {
            const float distance = a.position.z * shares.x + b.position.z * shares.y + c.position.z * shares.z;
            return colorAt(a.shares * shares.x + b.shares * shares.y + c.shares * shares.z, distance);
        });
    }
}

// The same light and air as in the game.
Color Preview::lit(Color surface, Vector3 place, Vector3 arriving, Vector3 normal, float needsLight) const {
    const Vector3 towards(0.92f, 1, 0.86f), away(0.74f, 0.55f, 0.66f), square = normal * normal;
    float brightness = 0;
    for (int i = 0; i < 3; ++i) brightness += square[i] * (normal[i] < 0 ? away : towards)[i];
    const Vector3 shade = rgb(air_.shade), sun = rgb(air_.sun);
    Vector3 light = glm::mix(Vector3(1.1f), shade + (sun - shade) * arriving * brightness, needsLight);
    const Vector3 dark = glm::clamp(1.3f - light, 0.25f, 1.f);
    for (const Lamp& lamp : lamps_) {
        const Vector3 way = lamp.position - place;
        const float near = std::max(1 - glm::dot(way, way) / (lamp.range * lamp.range), 0.f);
        if (near > 0) light += dark * lamp.color * (near * near * std::max(glm::dot(normal, glm::normalize(way)) * 0.7f + 0.3f, 0.f));
    }
    const Vector3 color = rgb(surface) * light;
    return {color.r, color.g, color.b, surface.a};
}

void Preview::addLamp(const MapPlan::Thing& thing) {
    const pugi::xml_node light = thing.element.node().child("Light");
    if (!light || !thing.isPlaced) return;
    Color color;
    fields::Text<Color>::parse(color, light.attribute("color").as_string("#ffffff"));
    lamps_.push_back({thing.position, rgb(color) * light.attribute("intensity").as_float(1), light.attribute("range").as_float(10)});
}

void Preview::addSky() {
    Sky sky;
    sky.make(air_, position_, farthest);
    auto add = [&](const Batch& batch, Vector3 place) {
        for (size_t i = 0; i + 2 < batch.triangles().size(); i += 3) {
            const BatchVertex* corners[3];
            for (size_t k = 0; k < 3; ++k) corners[k] = &batch.vertices()[batch.triangles()[i + k]];
            const Vector3 from = position_ + place;
            draw({corners[0]->position + from, corners[1]->position + from, corners[2]->position + from},
                 [&](Vector3 shares, float) {
                     Color color{0, 0, 0, 0};
                     for (int k = 0; k < 3; ++k) {
                         const Color part = toFloats(corners[k]->color);
                         color = {color.r + part.r * shares[k], color.g + part.g * shares[k], color.b + part.b * shares[k],
                                  color.a + part.a * shares[k]};
                     }
                     color.a = color.a > 0.995f ? 1 : color.a;
                     return color;
                 });
        }
    };
    add(sky.dome(), Vector3(0));
    add(sky.clouds(), sky.cloudPlace());
}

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
            if (kind == CubeMesh::transparent && color.a < 0.5f) color.a *= 0.5f;
            const Vector3 place = places[0] * shares.x + places[1] * shares.y + places[2] * shares.z;
            if (!glows) color = lit(color, place, light, mesh.normals[points[0]], hasTiles ? needsLight : 1);
            const float thick = std::pow(air_.fogDensity * distance, 4.f), fog = thick / (1 + thick);
            const Vector3 seen = glm::mix(rgb(color), rgb(air_.fogColor), fog);
            return Color{seen.r, seen.g, seen.b, color.a > 0.9f ? 1 : color.a};
        });
    }
}

Vector3 Preview::arrivingAt(Vector3 place) const {
    const Cell cell(glm::round(place + up * 0.5f));
    const CubeWorld& world = plan_.world;
    if (!world.IsInWorld(cell)) return Vector3(1);
    auto light = [&](const LightData& things) {
        return std::min(
            static_cast<float>(world.sunLight.get(cell.x, cell.y, cell.z) + things.get(cell.x, cell.y, cell.z)) / 255, 1.f);
    };
    return {light(world.lightR), light(world.lightG), light(world.lightB)};
}

void Preview::addFigure(const Element& figure) {
    figure.expectNoMore({"model", "position", "turn"});
    const Asset<Model> model = standalone<Model>(source_, figure.text("model"));
    const Asset<Texture> paint = model->paint();
    const Vector3 place = vector(figure, "position"), arriving = arrivingAt(place);
    const Quaternion turn = rotationFromAngles({0, static_cast<float>(figure.number("turn", 0)), 0});
    for (size_t i = 0; i + 2 < model->triangles().size(); i += 3) {
        const uint32_t* points = &model->triangles()[i];
        std::array<Vector3, 3> places;
        for (size_t k = 0; k < 3; ++k) places[k] = turn * model->positions()[points[k]] + place;
        const Vector3 normal = turn * model->normals()[points[0]];
        draw(places, [&](Vector3 shares, float) {
            Vector2 uv(0);
            Vector3 light(0);
            for (int k = 0; k < 3; ++k) {
                uv += model->uvs()[points[k]] * shares[k];
                light += rgb(toFloats(model->colors()[points[k]])) * shares[k];
            }
            const float needsLight = toFloats(model->colors()[points[0]]).a;
            return lit(tileColor(*paint, model->arrays().tiles[points[0]], uv), place, light * arriving, normal, needsLight);
        });
    }
}

}
