#pragma once

#include "engine/scene/Component.h"

#include <functional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace tess {

// Fills fields of the components beside it whose texts name objects of other files ("##Gate/Door.Open"). The reader of text
// files adds it. The fields keep their defaults until all those objects are in running scenes.
class LateFields : public Component {
    COMPONENT(LateFields, Component)

public:
    struct Late {
        Ref<Component> component;
        std::string field, text;
        static void describe(Describe<Late>& late);
    };
    std::vector<Late> fields;

    // Finds an object by its path from the top level on; none while it isn't there.
    using Find = std::function<Ref<Object>(std::string_view path)>;
    // False while one of the objects is missing; throws std::invalid_argument for mistakes in the text.
    static bool fill(const Late& late, const Find& find);

protected:
    void created() override { fillAll(); }
    void start() override { fillAll(); }
    void update() override { fillAll(); }

private:
    static Ref<Object> findRunning(std::string_view path);
    void fillAll();
};

// Thrown when a field can't be read yet, because its "##" path names another file.
struct NamesOtherFile : std::invalid_argument {
    explicit NamesOtherFile(std::string_view path)
        : std::invalid_argument("\"" + std::string(path) +
                                "\" is in another file, which only fields of components may name") {}
};

}
