#pragma once

#include "engine/base/Type.h"

namespace tess {

// A text file of the content whose format only its user knows.
class TextAsset : public Resource {
    RECORD(TextAsset, Resource)

public:
    std::string text;
};

}
