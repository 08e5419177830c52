#pragma once

#include "engine/base/Type.h"

namespace tess {

// A row of a catalogue. GameCatalogue has the lists.
class CatalogueRecord : public Resource {
    RECORD(CatalogueRecord, Resource)

public:
    int id = -1;    // the row's number in its catalogue, set by GameCatalogue
};

}
