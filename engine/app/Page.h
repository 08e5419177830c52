#pragma once

#include "engine/base/Json.h"

#include <string>

namespace tess {

// The web page that the game runs in. What is asked of it elsewhere has no effect.
class Page {
public:
    virtual ~Page() = default;
    // A function of the page, also one of an object: "VK.callMethod". What it has to say comes later, as a message.
    virtual void call(const std::string& /*function*/, const Json& /*arguments*/ = Json::array()) {}

    static Page& current();
    static void setCurrent(Page& page);    // which outlives everything that calls it
};

inline Page& page() { return Page::current(); }

}
