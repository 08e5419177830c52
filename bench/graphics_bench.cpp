#include "bench/Bench.h"
#include "engine/assets/TextFile.h"
#include "engine/graphics/BodyRenderer.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/drawing.h"
#include "engine/scene/World.h"
#include "engine/scene/layers.h"
#include "samples/BlockTown.h"

#include <epoxy/gl.h>
#include <glm/gtc/type_ptr.hpp>

#include <algorithm>
#include <cmath>
#include <fstream>
#include <sstream>

using namespace tess;
using namespace tess::bench;

namespace {

struct Files final : FileSurroundings {
    Asset<Resource> asset(const std::string& path, const Type&) override { throw std::invalid_argument(path); }
    void problem(const Problem& problem) override { throw std::invalid_argument(problem.message()); }

    template<class T>
    Asset<T> read(const std::string& file) {
        std::ostringstream text;
        text << std::ifstream(file).rdbuf();
        return readResource(text.str(), file, *this).as<T>();
    }
};

// Houses between streets, hills around them, and people who walk about.
class Place {
public:
    explicit Place(World& world) {
        Files files;
        auto town = std::make_unique<Object>("Town");
        samples::BlockTown& blocks = town->add<samples::BlockTown>();
        blocks.texture = files.read<Tiles>("samples/graphics/tiles.xml");
        blocks.size = {width, 24, width};
        blocks.hills = 12;
        auto fill = [&](Vector3 from, Vector3 to, const char* of, bool hollow = false) {
            blocks.fills.push_back({from, to, of, hollow});
        };
        fill({0, 0, 0}, {width, 0, width}, "grass");
        for (int x = 16; x + 28 < width; x += 20) {
            fill({x - 4, 0, 0}, {x - 1, 0, width}, "road");
            fill({0, 0, x - 4}, {width, 0, x - 1}, "road");
            for (int z = 16; z + 28 < width; z += 20) {
                int high = 4 + (x + z) % 3 * 2;
                fill({x + 2, 0, z + 2}, {x + 13, high, z + 13}, (x + z) % 8 ? "bricks" : "boards", true);
                fill({x + 1, high + 1, z + 1}, {x + 14, high + 1, z + 14}, "slate");
                for (int i = 4; i < 12; i += 3) {
                    fill({x + i, 2, z + 2}, {x + i + 1, 3, z + 2}, "air");
                    fill({x + 2, 2, z + i}, {x + 2, 3, z + i + 1}, "air");
                }
            }
        }
        world.place(std::move(town));
        Asset<Model> soldier = files.read<Model>("content/models/soldier.xml");
        for (int i = 0; i < 20; ++i) people_.push_back(world.place(std::make_unique<Object>("Soldier")).add<BodyRenderer>());
        for (const Ref<BodyRenderer>& body : people_) body->setModel(soldier);
        camera_ = world.place(std::make_unique<Object>("Camera")).add<Camera>();
        stand(0);
    }

    // Everything as it is at a moment of the walk, 0 to 1: a round through the streets, with others on the way.
    void stand(float moment) {
        auto at = [](float part) {
            // Around nine blocks, in the middle of the streets.
            float way = repeat(part, 1) * 4, along = way - std::floor(way);
            Vector3 corners[] = {{34, 1, 34}, {34, 1, 94}, {94, 1, 94}, {94, 1, 34}};
            return lerp(corners[int(way) % 4], corners[(int(way) + 1) % 4], along);
        };
        camera_->transform().setPosition(at(moment) + Vector3(0, 1.7f, 0));
        camera_->transform().lookAt(at(moment + 0.03f) + Vector3(0, 1.4f, 0));
        for (size_t i = 0; i < people_.size(); ++i) {
            float place = moment * 0.8f + 0.01f + float(i) * 0.047f, swing = std::sin(place * 400) * 40;
            BodyRenderer& body = *people_[i];
            body.transform().setPosition(at(place) + Vector3(float(i % 3) - 1, 0, 0));
            body.transform().lookAt(at(place + 0.01f));
            for (const char* limb : {"Rig R UpperArm", "Rig L Thigh"})
                body.bone(limb)->transform().setLocalAngles({swing, 0, 0});
            for (const char* limb : {"Rig L UpperArm", "Rig R Thigh"})
                body.bone(limb)->transform().setLocalAngles({-swing, 0, 0});
        }
    }

    View view() const { return camera_->view(); }

private:
    static constexpr int width = 132;
    Ref<Camera> camera_;
    std::vector<Ref<BodyRenderer>> people_;
};

// All triangles of a world in one buffer, drawn at once with the least that shows them.
class PlainDraw {
public:
    explicit PlainDraw(World& world) {
        std::vector<float> corners;
        std::vector<uint32_t> triangles;
        auto add = [&](const Mesh& mesh, const Matrix4& place) {
            uint32_t first = uint32_t(corners.size() / 4);
            for (size_t i = 0; i < mesh.vertexCount(); ++i) {
                Vector3 position(place * Vector4(mesh.positions()[i], 1));
                corners.insert(corners.end(), {position.x, position.y, position.z, mesh.colors()[i].r / 255.f});
            }
            for (uint32_t corner : mesh.triangles()) triangles.push_back(first + corner);
        };
        for (const auto& shown : world.all<MeshRenderer>()) add(*shown->mesh, shown->transform().matrix());
        for (const auto& shown : world.all<BodyRenderer>()) add(*shown->model(), shown->transform().matrix());
        count_ = GLsizei(triangles.size());

        glGenVertexArrays(1, &layout_);
        glBindVertexArray(layout_);
        GLuint buffers[2];
        glGenBuffers(2, buffers);
        glBindBuffer(GL_ARRAY_BUFFER, buffers[0]);
        glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(corners.size() * sizeof(float)), corners.data(), GL_STATIC_DRAW);
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers[1]);
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(triangles.size() * sizeof(uint32_t)), triangles.data(),
                     GL_STATIC_DRAW);
        glEnableVertexAttribArray(0);
        glVertexAttribPointer(0, 4, GL_FLOAT, false, 16, nullptr);

        program_ = glCreateProgram();
        auto stage = [&](GLenum kind, const char* source) {
            GLuint shader = glCreateShader(kind);
            glShaderSource(shader, 1, &source, nullptr);
            glCompileShader(shader);
            glAttachShader(program_, shader);
        };
        stage(GL_VERTEX_SHADER, "#version 300 es\nlayout(location = 0) in vec4 corner; uniform mat4 toClip; out float light;"
                                "void main() { light = corner.w; gl_Position = toClip * vec4(corner.xyz, 1.0); }");
        stage(GL_FRAGMENT_SHADER, "#version 300 es\nprecision mediump float; in float light; out vec4 result;"
                                  "void main() { result = vec4(light, light, light, 1.0); }");
        glLinkProgram(program_);
    }

    int triangles() const { return count_ / 3; }

    void draw(const View& view) const {
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
        glDepthMask(true);
        glDisable(GL_BLEND);
        glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
        glUseProgram(program_);
        glUniformMatrix4fv(glGetUniformLocation(program_, "toClip"), 1, false, glm::value_ptr(view.toClip));
        glBindVertexArray(layout_);
        glDrawElements(GL_TRIANGLES, count_, GL_UNSIGNED_INT, nullptr);
        glUseProgram(0);
    }

private:
    GLuint layout_, program_;
    GLsizei count_;
};

double medianFrame(const std::function<void(float)>& frame) {
    constexpr int frames = 60;
    return median([&] {
        std::vector<double> times;
        for (int i = 0; i < frames; ++i) {
            auto start = std::chrono::steady_clock::now();
            frame(float(i) / frames);
            glFinish();
            times.push_back(std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
        }
        std::nth_element(times.begin(), times.begin() + frames / 2, times.end());
        return times[frames / 2];
    });
}

const Bench world("draw a world of 90,000 triangles with 20 figures", [] {
    readLayerNames("8 World");
    World world;
    Screen screen({.kind = Screen::Kind::offscreen});
    Place place(world);
    PlainDraw plain(world);
    if (plain.triangles() < 90'000)
        throw std::logic_error("the world has only " + std::to_string(plain.triangles()) + " triangles");
    auto show = [&](float moment) {
        place.stand(moment);
        drawCameras();
    };
    show(0);
    Bytes picture = captureScreen();
    std::ofstream("build/bench-world.png", std::ios::binary)
        .write(reinterpret_cast<const char*>(picture.data()), std::streamsize(picture.size()));
    double ours = medianFrame(show);
    double baseline = medianFrame([&](float moment) {
        place.stand(moment);
        plain.draw(place.view());
    });
    return Row{ours, "ms", baseline, 1.3};
});

}
