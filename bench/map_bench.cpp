#include "bench/Bench.h"
#include "engine/assets/Bundle.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/drawing.h"
#include "engine/scene/World.h"
#include "engine/scene/layers.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <fstream>

using namespace tess;
using namespace tess::bench;

namespace {

// The runner's way: from one base over the bridge, the square and the canal, and back.
constexpr Vector3 round[] = {{10, 11.6f, 31}, {25, 9.6f, 31},    {30, 9.6f, 47},    {31, 15.6f, 47},
                             {47, 15.6f, 47}, {64, 15.6f, 47},   {66, 9.6f, 38},    {78, 9.6f, 31},
                             {70, 9.6f, 16},  {60, 6.6f, 14.5f}, {40, 6.6f, 14.5f}, {22, 9.6f, 17}};

Vector3 placeAt(float part) {
    float way = repeat(part, 1) * float(std::size(round));
    size_t from = size_t(way) % std::size(round);
    return lerp(round[from], round[(from + 1) % std::size(round)], way - std::floor(way));
}

const Bench flight("flight through Yard at 1280 x 720, low quality", [] {
    setQualityLevel(0);
    World world;
    Screen screen({.kind = Screen::Kind::offscreen, .size = {1280, 720}});
    std::string content = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "content/";
    auto base = Bundle::open(content + "base.bundle"), map = Bundle::open(content + "yard.bundle");
    Bytes names = base->read("layers.txt");
    readLayerNames(ByteView(names).text());
    for (auto& object : map->loadScene("Yard")) world.place(std::move(object));
    Camera& camera = world.place(std::make_unique<Object>("Camera")).add<Camera>();

    constexpr int frames = 200;
    auto draw = [&](int frame) {
        float part = float(frame) / frames;
        camera.transform().setPosition(placeAt(part));
        camera.transform().lookAt(placeAt(part + 0.03f));
        drawCameras();
        glFinish();
    };
    for (int i = 0; i < frames; ++i) draw(i);    // everything is on the card from now on
    Bytes picture = captureScreen();
    std::ofstream("build/bench-yard.png", std::ios::binary)
        .write(reinterpret_cast<const char*>(picture.data()), std::streamsize(picture.size()));
    return Row{median([&] {
                   std::vector<double> times;
                   for (int i = 0; i < frames; ++i) {
                       auto start = std::chrono::steady_clock::now();
                       draw(i);
                       times.push_back(
                           std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
                   }
                   std::nth_element(times.begin(), times.begin() + frames / 2, times.end());
                   return times[frames / 2];
               }),
               "ms", 10};
});

}
