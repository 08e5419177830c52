#include "samples/ModelShelf.h"

#include "engine/assets/Bundle.h"
#include "engine/graphics/BodyRenderer.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/TextMesh.h"
#include "engine/scene/World.h"
#include "samples/Turntable.h"

#include <cmath>

namespace tess::samples {

void ModelShelf::describe(Describe<ModelShelf>& shelf) { shelf.property("show", &ModelShelf::shown, &ModelShelf::show); }

void ModelShelf::show(std::string shown) {
    shown_ = std::move(shown);
    if (isLive()) fill();
}

void ModelShelf::start() { fill(); }

void ModelShelf::fill() {
    for (Object* child : object().children()) destroy(*child);
    std::vector<Asset<Model>> models;
    for (const std::string& path : assetPaths(shown_)) {
        if (Asset<Model> model = findAsset<Model>(path)) models.push_back(model);
    }
    const int columns = std::max(1, int(std::ceil(std::sqrt(float(models.size()) * 2)))), count = int(models.size());
    const float cell = 1.35f;
    for (int i = 0; i < count; ++i) {
        const Model& model = *models[i];
        Vector3 place(float(i % columns) * cell, -float(i / columns) * cell, 0);
        Object& stand = object().addChild(model.name());
        const Bounds& bounds = model.bounds();
        float scale = 1.15f / std::max(glm::length(bounds.size), 0.01f);
        stand.transform().setLocalScale(Vector3(scale));
        stand.transform().setLocalPosition(place - Vector3(0, bounds.center.y * scale, 0));
        stand.transform().setLocalAngles({0, 205, 0});
        stand.add<Turntable>();
        if (model.bones.empty())
            stand.add<MeshRenderer>().mesh = models[i];
        else
            stand.add<BodyRenderer>().setModel(models[i]);

        Object& sign = object().addChild("Name");
        sign.transform().setLocalPosition(place - Vector3(0, cell / 2, 0));
        TextMesh& name = sign.add<TextMesh>();
        name.text = model.name();
        name.size = 0.12f;
    }
    if (Ref<Camera> camera = Camera::main(); camera && count) {
        int rows = (count + columns - 1) / columns;
        float away = std::max(float(rows), float(std::min(columns, count)) / camera->aspect()) * cell;
        Vector3 middle(float(std::min(columns, count) - 1) / 2 * cell, -float(rows - 1) / 2 * cell, -0.5f - away * 1.05f);
        camera->fieldOfView = 53;
        camera->transform().setPosition(transform().position() + middle);
    }
}

}
