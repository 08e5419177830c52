#include "engine/graphics/Material.h"
#include "engine/graphics/Model.h"
#include "tools/builder/Raster.h"
#include "tools/builder/atlas.h"
#include "tools/builder/standalone.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <sstream>

// Pictures of models, so that what a menu shows is what a player gets.
namespace tess::builder {

namespace {

// How it is looked at: turned about the vertical, then from above, in degrees; and how many units it may take.
struct View {
    float yaw = 0, pitch = 0;
    Vector2 room{0};
};

struct Part {
    Asset<Model> model;
    Asset<Texture> paint;
    Vector3 at{0};
};

// The parts without perspective, as large as there is room.
Picture pictureOf(const std::vector<Part>& parts, const View& view, float pixels) {
    constexpr float degree = glm::pi<float>() / 180;
    const float yaw = view.yaw * degree, pitch = view.pitch * degree;
    const Vector3 away(std::sin(yaw) * std::cos(pitch), -std::sin(pitch), std::cos(yaw) * std::cos(pitch));
    const Vector3 right = glm::normalize(glm::cross(up, away)), upwards = glm::cross(away, right);
    const Vector3 light = glm::normalize(upwards * 1.1f - right * 0.35f - away * 0.8f);

    const auto seen = [&](Vector3 place) {
        return Vector3(glm::dot(place, right), glm::dot(place, upwards), glm::dot(place, away));
    };
    Vector2 low(1e9f), high(-1e9f);
    for (const Part& part : parts) {
        for (const Vector3& place : part.model->positions()) {
            const Vector2 corner(seen(part.at + place));
            low = glm::min(low, corner);
            high = glm::max(high, corner);
        }
    }
    const Vector2 size = high - low;
    const float scale = std::min(view.room.x / size.x, view.room.y / size.y) * pixels;
    constexpr int steps = 4;
    Raster raster(static_cast<int>(std::ceil(size.x * scale)), static_cast<int>(std::ceil(size.y * scale)), steps);
    for (const Part& part : parts) {
        const Mesh& mesh = *part.model;
        for (size_t i = 0; i + 2 < mesh.triangles().size(); i += 3) {
            const uint32_t* points = &mesh.triangles()[i];
            auto corner = [&](int number) {
                const Vector3 place = seen(part.at + mesh.positions()[points[number]]);
                return Raster::Corner{(Vector2(place) - low) * scale, place.z};
            };
            const float lit = 0.76f + 0.42f * std::max(glm::dot(mesh.normals()[points[0]], light), 0.0f);
            const float needsLight = static_cast<float>(mesh.colors()[points[0]].a) / 255;
            raster.draw({corner(0), corner(1), corner(2)}, [&](Vector3 shares) {
                Vector2 uv(0);
                float shade = 0;
                for (int k = 0; k < 3; ++k) {
                    uv += mesh.uvs()[points[k]] * shares[k];
                    shade += static_cast<float>(mesh.colors()[points[k]].r) / 255 * shares[k];
                }
                const Color color = tileColor(*part.paint, mesh.arrays().tiles[points[0]], uv);
                const float brightness = lerp(1.0f, lit * std::sqrt(shade), needsLight);
                return Color{color.r * brightness, color.g * brightness, color.b * brightness, 1};
            });
        }
    }
    return raster.picture();
}

// A line for each picture: its name, the model, the skin if it wears one, and what a figure has on its head. "look" says how all that
// follow are seen:
//
//     look -65 12 in 150 60    # so far around it, so far from above, as large as so many units allow
//     rifle_gold models/rifle paints/rifle_gold
void buildViews(Source& source) {
    constexpr float pixelsPerUnit = 2;    // sharp up to 1440 lines; one more costs a battle 13 MB
    std::istringstream lines(source.text());
    std::vector<AtlasPicture> pictures;
    View view;
    int number = 0;
    for (std::string line; std::getline(lines, line);) {
        ++number;
        std::istringstream stream(line.substr(0, line.find('#')));
        const std::vector<std::string> words{std::istream_iterator<std::string>(stream), {}};
        if (words.empty()) continue;
        if (words[0] == "look" && words.size() == 6) {
            view = {std::stof(words[1]), std::stof(words[2]), {std::stof(words[4]), std::stof(words[5])}};
        } else if (words.size() >= 2 && words.size() <= 4) {
            const Asset<Model> model = standalone<Model>(source, words[1]);
            std::vector<Part> parts{
                {model, words.size() > 2 ? standalone<Material>(source, words[2])->texture : model->paint()}};
            if (words.size() > 3) {
                const Asset<Model> hat = standalone<Model>(source, words[3]);
                const auto head = std::ranges::find(model->joints(), "Rig Head", &Model::Joint::name);
                if (head == model->joints().end()) throw Mistake(number, words[1] + " has no head");
                parts.push_back({hat, hat->paint(), head->at});
            }
            pictures.push_back({words[0], pictureOf(parts, view, pixelsPerUnit)});
        } else {
            throw Mistake(number, "a picture has a name, a model, and perhaps a skin and a hat");
        }
    }
    writeAtlas(source, std::move(pictures), pixelsPerUnit);
}
const Recipe views("views", buildViews);

}

}
