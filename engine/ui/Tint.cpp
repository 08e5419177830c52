#include "engine/ui/Tint.h"

#include "engine/ui/Look.h"

namespace tess {

void Tint::parse(std::string_view from, Links& links) {
    *this = {};
    if (from.empty()) return;
    if (from.starts_with('#')) {
        fieldType<Color>().parse(&color, from, links);
    } else {
        auto look = links.asset("ui/look", Look::staticType()).as<Look>();
        color = (look ? *look : Look::current()).colorOf(from);
        text = from;
    }
    given = true;
}

std::string Tint::print(Links& links) const {
    return !given ? "" : !text.empty() ? text : fieldType<Color>().print(&color, links);
}

}
