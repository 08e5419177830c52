#include "game/vehicles/CarTestScript.h"

#include "engine/base/Log.h"
#include "engine/input/Input.h"
#include "engine/physics/RigidBody.h"
#include "engine/physics/Wheel.h"
#include "engine/scene/Object.h"

namespace tess {

void CarTestScript::describe(Describe<CarTestScript>& bench) {
    bench.field("wheelsPhys", &CarTestScript::wheelsPhys).field("motorTorque", &CarTestScript::motorTorque);
}

void CarTestScript::start() {
    get<RigidBody>()->setCenterOfMass({0, -0.5f, 0});
    wheelsRotateAngle.resize(wheelsPhys.size());
}

void CarTestScript::fixedUpdate() {
    auto wish = [](Key more, Key less) { return static_cast<float>(input::held(more) - input::held(less)); };
    for (const CarWheel& each : wheelsPhys) {
        each.wheel->motorTorque = each.isWheelDriven ? motorTorque * wish(Key::W, Key::S) : 0;
        each.wheel->steerAngle = each.wheelMaxRotateAngle * wish(Key::D, Key::A);
        each.wheel->brakeTorque = input::held(Key::Space) ? each.wheelBrakeTorque : 0;
    }
}

void CarTestScript::update() {
    for (size_t i = 0; i < wheelsPhys.size(); ++i) {
        const Wheel& wheel = *wheelsPhys[i].wheel;
        wheelsRotateAngle[i] = angleDifference(0, wheelsRotateAngle[i] + wheel.rpm() * 6 * frameTime());
        Transform& model = wheelsPhys[i].model->transform();
        Vector3 place = model.localPosition();
        place.y = wheel.transform().localPosition().y;
        model.setLocalPosition(place);
        model.setLocalAngles({wheelsRotateAngle[i], wheel.steerAngle, 0});
    }
    if (wheelsPhys.empty()) return;
    logInfo(std::to_string(wheelsPhys[0].wheel->rpm() * frameTime() * 6) + "   " +
            std::to_string(wheelsPhys[0].model->transform().localAngles().x));
}

}
