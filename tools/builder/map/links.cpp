#include "tools/builder/map/links.h"

#include "engine/navigation/NavigationLink.h"
#include "tools/builder/map/parts.h"

namespace tess::builder {

std::vector<GroundPlan::Link> linksOf(Source& source, const MapPlan::Thing& thing) {
    std::vector<GroundPlan::Link> links;
    visitParts(source, thing, [&](const pugi::xml_node& object, const Matrix4& pose) {
        for (const pugi::xml_node& link : componentsOf(object, "NavigationLink")) {
            auto end = [&](const char* name, Vector3 otherwise) {
                return Vector3(pose * Vector4(read(link, name, otherwise), 1));
            };
            links.push_back({end("from", NavigationLink::usualFrom), end("to", NavigationLink::usualTo)});
        }
    });
    return links;
}

}
