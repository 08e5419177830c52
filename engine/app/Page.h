#pragma once

#include "engine/base/Json.h"

#include <string>

namespace tess {

// The web page that the game runs in. Outside of a page these functions do nothing.
class Page {
public:
    virtual ~Page() = default;
    // Calls a function of the page or of one of its objects, like "VK.callMethod". The page answers later with a message.
    virtual void call(const std::string& /*function*/, const Json& /*arguments*/ = Json::array()) {}

    static Page& current();
    static void setCurrent(Page& page);    // `page` must outlive all callers
};

inline Page& page() { return Page::current(); }

}
