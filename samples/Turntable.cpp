#include "samples/Turntable.h"

namespace tess::samples {

void Turntable::describe(Describe<Turntable>& turntable) { turntable.field("speed", &Turntable::speed); }

void Turntable::update() { transform().turn({0, speed * frameTime(), 0}); }

}
