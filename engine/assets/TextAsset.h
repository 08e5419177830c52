#pragma once

#include "engine/base/Type.h"

namespace tess {

// A text file of the content that its reader understands himself.
class TextAsset : public Resource {
    RECORD(TextAsset, Resource)

public:
    std::string text;
};

}
