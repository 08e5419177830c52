#pragma once

#include "engine/scene/Component.h"

#include <functional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace tess {

// Fields beside it whose texts name objects of other files ("##Gate/Door.Open"). The reader of text files adds it. They are
// filled once all those objects are in running scenes; until then they keep their defaults.
class LateFields : public Component {
    COMPONENT(LateFields, Component)

public:
    struct Late {
        Ref<Component> component;
        std::string field, text;
        static void describe(Describe<Late>& late);
    };
    std::vector<Late> fields;

    // What stands there, from the top level on; none while it is not there yet.
    using Find = std::function<Ref<Object>(std::string_view path)>;
    // False while there is an object that is not found; throws std::invalid_argument for mistakes.
    static bool fill(const Late& late, const Find& find);

protected:
    void created() override { fillAll(); }
    void start() override { fillAll(); }
    void update() override { fillAll(); }

private:
    static Ref<Object> findRunning(std::string_view path);
    void fillAll();
};

// Thrown for a "##" path while the text of a field is read within a file.
struct NamesOtherFile : std::invalid_argument {
    explicit NamesOtherFile(std::string_view path)
        : std::invalid_argument("\"" + std::string(path) + "\" is in another file, which only fields of components may name") {}
};

}
