#include "game/mapobjects/placeholders.h"

namespace tess {

void EmptyScript::describe(Describe<EmptyScript>&) {}
void PlaceholderScript::describe(Describe<PlaceholderScript>&) {}
void Fireworks::describe(Describe<Fireworks>&) {}
void TestCharacterScript::describe(Describe<TestCharacterScript>& test) {
    test.field("testCamera", &TestCharacterScript::testCamera);
}

}
