#include "bench/Bench.h"
#include "engine/assets/Bundle.h"
#include "engine/assets/TextFile.h"
#include "engine/graphics/Screen.h"
#include "engine/scene/World.h"
#include "engine/scene/layers.h"
#include "engine/ui/Label.h"
#include "engine/ui/Panel.h"

#include <filesystem>

using namespace tess;
using namespace tess::bench;

namespace {

struct BuiltContent final : FileSurroundings {
    Asset<Resource> asset(const std::string& path, const Type& kind) override {
        if (Asset<Resource> found = findAsset(path, kind)) return found;
        throw std::invalid_argument(path);
    }
    void problem(const Problem& problem) override { throw std::invalid_argument(problem.message()); }
};

// A list of 300 rows and 100 numbers beside it, made of the game's own building blocks.
class FullScreen {
public:
    FullScreen() {
        Bytes names = content->read("layers.txt");
        readLayerNames({reinterpret_cast<const char*>(names.data()), names.size()});
        std::string xml = R"(<scene><ui><screen><list left="20" top="20" bottom="20" width="460">)";
        for (int i = 0; i < 300; ++i)
            xml += "<item><strong text=\"Player " + std::to_string(i) +
                   "\" grow=\"1\"/><text text=\"Sergeant\"/><note text=\"12 / 16\"/></item>";
        xml += R"(</list><grid right="20" top="20" columns="10" cell="48 40">)";
        for (int i = 0; i < 100; ++i) xml += "<box look=\"hud\"><strong name=\"value\"/></box>";
        xml += "</grid></screen></ui></scene>";
        BuiltContent files;
        for (auto& object : readScene(xml, "bench", files)) world.place(std::move(object));
        for (const Ref<Label>& label : world.all<Label>()) {
            if (label->object().name() == "value") values.push_back(label);
        }
        Panel::refreshAll();
    }

    // One run of 100 frames.
    double frame(bool changes) {
        constexpr int frames = 100;
        return medianMilliseconds([&] {
                   for (int i = 0; i < frames; ++i) {
                       ++count;
                       for (size_t v = 0; changes && v < values.size(); ++v)
                           values[v]->setText(std::to_string(count * 7 + v));
                       Panel::refreshAll();
                   }
               }) /
               frames;
    }

private:
    Screen screen{{.kind = Screen::Kind::none, .size = {1920, 1080}}};
    Asset<Bundle> content =
        Bundle::open(std::filesystem::read_symlink("/proc/self/exe").parent_path() / "content/base.bundle");
    World world;
    std::vector<Ref<Label>> values;
    int count = 0;
};

const Bench changing("screen of 300 rows and 100 values that change", [] { return Row{FullScreen().frame(true), "ms", 1}; });
const Bench unchanged("the same screen unchanged", [] { return Row{FullScreen().frame(false), "ms", 0.05}; });

}
