#pragma once

#include "engine/base/maths.h"
#include "game/world/CubeKinds.h"

#include <map>
#include <optional>
#include <string>

namespace tess::builder {

class Source;

// The content's block kit, as far as the builder needs it for maps.
class Kit {
public:
    Kit(Source& source, const std::string& path);

    int cube(const std::string& name) const;    // −1 when there is none
    std::string cubeName(int type) const;
    const std::shared_ptr<const CubeKinds>& kinds() const { return kinds_; }
    Color32 colorOf(int type) const;    // seen from above
    std::string material(CubeMesh mesh) const;
    // Clear tiles that the solid ones have, too, and their numbers there: nothing can be seen through them.
    std::map<int, int> opaqueTiles() const;

    struct Item {
        int number = 0;
        CubePhys phys = CubePhys::air;
        Color light{0, 0, 0, 1};
        std::vector<std::string> tags = {};    // of it and all its parts
        std::string area = {};                 // the component that makes it an action area
    };
    std::optional<Item> item(const std::string& path) const;    // of its template; none when that is no map item

private:
    void readItem(Source& source, int number, const std::string& path);
    void readTiles(Source& source, size_t atlas);

    std::map<std::string, int> cubes_;
    std::map<std::string, Item> items_;
    std::vector<std::string> materials_;
    std::string water_, lava_;
    List<BlockType> types_ = List<BlockType>(512);
    std::shared_ptr<const CubeKinds> kinds_;
    std::vector<Color32> tileColors_[3];
    std::vector<std::string> tileNames_[3];
};

}
