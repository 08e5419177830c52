#include "engine/assets/TextFile.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Model.h"
#include "tools/builder/atlas.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <sstream>

// Pictures of models, so that what a menu shows is what a player gets.
namespace tess::builder {

namespace {

// Models and their skins need no other file.
class OnItsOwn final : public FileSurroundings {
public:
    Asset<Resource> asset(const std::string& path, const Type&) override {
        throw std::invalid_argument("a picture can't be drawn with the asset " + path);
    }
    void problem(const Problem& problem) override { throw Mistake(0, problem.message()); }
    bool isComing(std::string_view) const override { return false; }
};

template<class T>
Asset<T> read(Source& source, const std::string& path) {
    OnItsOwn around;
    Asset<T> found = readResource(source.read(path + ".xml"), path, around).as<T>();
    if (!found) throw Mistake(0, path + " is of another kind");
    return found;
}

// How it is looked at: turned about the vertical, then from above, in degrees; and how many units it may take.
struct View {
    float yaw = 0, pitch = 0;
    Vector2 room{0};
};

// Draws without perspective, in small steps that become one pixel together.
class Drawing {
public:
    Drawing(const Mesh& mesh, const Texture& paint, const View& view, float pixels) : mesh_(mesh), paint_(paint.picture()) {
        constexpr float degree = glm::pi<float>() / 180;
        const float yaw = view.yaw * degree, pitch = view.pitch * degree;
        const Vector3 away(std::sin(yaw) * std::cos(pitch), -std::sin(pitch), std::cos(yaw) * std::cos(pitch));
        const Vector3 right = glm::normalize(glm::cross(up, away)), upwards = glm::cross(away, right);
        light_ = glm::normalize(upwards * 1.1f - right * 0.35f - away * 0.8f);

        Vector2 low(1e9f), high(-1e9f);
        for (const Vector3& place : mesh.positions()) {
            corners_.emplace_back(glm::dot(place, right), glm::dot(place, upwards), glm::dot(place, away));
            low = glm::min(low, Vector2(corners_.back()));
            high = glm::max(high, Vector2(corners_.back()));
        }
        const Vector2 size = high - low;
        const float scale = std::min(view.room.x / size.x, view.room.y / size.y) * pixels * steps;
        width_ = static_cast<int>(std::ceil(size.x * scale / steps)) * steps;
        height_ = static_cast<int>(std::ceil(size.y * scale / steps)) * steps;
        for (Vector3& corner : corners_) corner = Vector3((Vector2(corner) - low) * scale, corner.z);
        depth_.assign(static_cast<size_t>(width_ * height_), 1e9f);
        colors_.resize(depth_.size());
        for (size_t i = 0; i + 2 < mesh.triangles().size(); i += 3) fill(&mesh.triangles()[i]);
    }

    Picture picture() const {
        Picture picture(width_ / steps, height_ / steps, {0, 0, 0, 0});
        for (int y = 0; y < picture.height; ++y) {
            for (int x = 0; x < picture.width; ++x) {
                Vector3 sum(0);
                int drawn = 0;
                for (int step = 0; step < steps * steps; ++step) {
                    const size_t place = placeOf(x * steps + step % steps, y * steps + step / steps);
                    if (depth_[place] > 1e8f) continue;
                    sum += colors_[place];
                    ++drawn;
                }
                if (drawn == 0) continue;
                const Vector3 color = glm::min(sum / static_cast<float>(drawn), Vector3(255));
                picture.set(x, y, {static_cast<uint8_t>(color.x), static_cast<uint8_t>(color.y), static_cast<uint8_t>(color.z),
                                   static_cast<uint8_t>(255 * drawn / (steps * steps))});
            }
        }
        return picture;
    }

private:
    static constexpr int steps = 4;

    size_t placeOf(int x, int y) const { return static_cast<size_t>(y * width_ + x); }

    void fill(const uint32_t* triangle) {
        const Vector3 a = corners_[triangle[0]], b = corners_[triangle[1]], c = corners_[triangle[2]];
        const float area = (b.x - a.x) * (c.y - a.y) - (c.x - a.x) * (b.y - a.y);
        if (std::abs(area) < 1e-6f) return;
        const Vector2 low = glm::min(Vector2(a), glm::min(Vector2(b), Vector2(c)));
        const Vector2 high = glm::max(Vector2(a), glm::max(Vector2(b), Vector2(c)));
        for (int y = std::max(0, static_cast<int>(low.y)); y < std::min(height_, static_cast<int>(high.y) + 1); ++y) {
            for (int x = std::max(0, static_cast<int>(low.x)); x < std::min(width_, static_cast<int>(high.x) + 1); ++x) {
                const Vector2 point(static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f);
                const float ofB = ((point.x - a.x) * (c.y - a.y) - (c.x - a.x) * (point.y - a.y)) / area;
                const float ofC = ((b.x - a.x) * (point.y - a.y) - (point.x - a.x) * (b.y - a.y)) / area;
                const float ofA = 1 - ofB - ofC;
                if (ofA < 0 || ofB < 0 || ofC < 0) continue;
                float& depth = depth_[placeOf(x, y)];
                const float here = ofA * a.z + ofB * b.z + ofC * c.z;
                if (here >= depth) continue;
                depth = here;
                colors_[placeOf(x, y)] = colorAt(triangle, {ofA, ofB, ofC});
            }
        }
    }

    Vector3 colorAt(const uint32_t* triangle, Vector3 shares) const {
        constexpr int tile = pixelsPerMetre, inRow = 4;
        Vector2 uv(0);
        float shade = 0;
        for (int i = 0; i < 3; ++i) {
            uv += mesh_.uvs()[triangle[i]] * shares[i];
            shade += static_cast<float>(mesh_.colors()[triangle[i]].r) / 255 * shares[i];
        }
        const int number = mesh_.arrays().tiles[triangle[0]];
        auto within = [](float metres) { return static_cast<int>((metres - std::floor(metres)) * tile) % tile; };
        const Color32 paint = paint_.at(number % inRow * tile + within(uv.x),
                                        paint_.height - (number / inRow + 1) * tile + within(uv.y));
        const float lit = 0.76f + 0.42f * std::max(glm::dot(mesh_.normals()[triangle[0]], light_), 0.0f);
        const float needsLight = static_cast<float>(mesh_.colors()[triangle[0]].a) / 255;
        return Vector3(paint.r, paint.g, paint.b) * lerp(1.0f, lit * std::sqrt(shade), needsLight);
    }

    const Mesh& mesh_;
    const Picture& paint_;
    Vector3 light_{0};
    std::vector<Vector3> corners_, colors_;
    std::vector<float> depth_;
    int width_ = 0, height_ = 0;
};

// A line for each picture: its name, the model, and the skin if it wears one. "look" says how all that follow are seen:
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
        } else if (words.size() == 2 || words.size() == 3) {
            const Asset<Model> model = read<Model>(source, words[1]);
            const Asset<Texture> paint = words.size() == 3 ? read<Material>(source, words[2])->texture : model->paint();
            pictures.push_back({words[0], Drawing(*model, *paint, view, pixelsPerUnit).picture()});
        } else {
            throw Mistake(number, "a picture has a name, a model, and perhaps a skin");
        }
    }
    writeAtlas(source, std::move(pictures), pixelsPerUnit);
}
const Recipe views("views", buildViews);

}

}
