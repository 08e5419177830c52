#include "game/player/Whereabouts.h"

#include "engine/net/Connection.h"

namespace tess {

void Whereabouts::describe(Describe<Whereabouts>&) {}

void Whereabouts::update() { way.add({steadyTime(), transform().position()}); }

}
