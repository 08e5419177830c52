/*
 * Queues requests for scenes, carries them out together at a later moment, and moves top-level
 * objects to and from the kept scene. load and add just write to queued_, which switchScenes hands
 * to loadScenes. That builds the new scenes, removes the old ones if the first request replaces
 * them, enters the new objects, wakes their components and finally calls sceneLoaded.
 */
#include "engine/scene/World.h"

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/scene/removal.h"

#include <utility>

// Loading and switching scenes, and the objects that survive a switch.
namespace tess {

// There must be at least one scene, as front() of an empty list is undefined.
Scene& World::activeOrFirst() { return *scenes_.front(); }
const std::string& World::activeScene() const { return scenes_.front()->name; }

void World::load(const std::string& name) {
    // Earlier requests are dropped, so a request that replaces can only be the first in the queue:
    // load A, add B, load C leaves just C.
    queued_.clear();
    queued_.push_back({name, false});
}

void World::add(const std::string& name) { queued_.push_back({name, true}); }

void World::keep(Object& object) {
    if (object.parent_) throw std::invalid_argument(object.path() + " is not at the top level, so it can't be kept");
    if (object.scene_ == &kept_ || isGoing(object)) return;
    std::erase(object.siblings(), &object);
    move(object, kept_);
    kept_.objects_.push_back(&object);
}

void World::unkeep(Object& object) {
    if (object.scene_ != &kept_ || object.parent_) return;
    std::erase(object.siblings(), &object);
    move(object, activeOrFirst());
    activeOrFirst().objects_.push_back(&object);
}

void World::switchScenes() {
    // The queue is emptied before loading starts, so what handlers request meanwhile waits for the
    // next switch.
    if (!queued_.empty()) loadScenes(std::exchange(queued_, {}));
}

void World::loadScenes(std::vector<Queued> queued) {
    // Everything is read before the old scene goes: what both use stays loaded, and a missing scene changes nothing.
    struct Built {
        std::unique_ptr<Scene> scene;
        std::vector<std::unique_ptr<Object>> objects;
    };
    std::vector<Built> built;
    for (const Queued& next : queued) {
        try {
            if (!source_) throw std::logic_error("nothing gives scenes");
            built.push_back({std::make_unique<Scene>(next.name), source_(next.name)});
        } catch (const std::exception& error) {
            logError("can't load the scene " + next.name + ": " + error.what());
            // A replacing scene that fails gives up the additions behind it, too, while a failed
            // addition is merely left out.
            if (!next.add) return;
        }
    }
    if (built.empty()) return;

    removeDestroyed();
    if (!queued.front().add) {
        for (auto& scene : scenes_) {
            // The handlers that destroy sets off may change the scene's list, so the loop runs
            // over a copy made of Refs.
            std::vector<Ref<Object>> objects(scene->objects_.begin(), scene->objects_.end());
            for (const Ref<Object>& object : objects) {
                if (object) destroy(*object);
            }
        }
        removeDestroyed();
        for (auto& scene : scenes_) {
            while (!scene->objects_.empty()) removeTree(*scene->objects_.back());    // what handlers have made meanwhile
        }
        scenes_.clear();
        clock::sceneLoaded();
    }
    std::vector<Object*> tops;
    for (Built& next : built) {
        Scene& scene = *scenes_.emplace_back(std::move(next.scene));
        for (auto& tree : next.objects) {
            // The tree leaves its unique_ptr here, and the scene lists it by plain pointer from
            // now on.
            Object& object = *tree.release();
            scene.objects_.push_back(&object);
            enter(object, scene);
            tops.push_back(&object);
        }
    }
    // All of them are known before the first handler runs, which may move others to another place.
    std::vector<Component*> entering;
    for (Object* top : tops) top->collectSwitched(true, true, entering);
    for (Component* component : entering) refresh(*component);
    // There is one round for each scene built, so two scenes call a handler twice. The components
    // are looked up anew in each round.
    for (size_t i = 0; i < built.size(); ++i) {
        for (Component* component : instancesOf(Component::staticType())) {
            if (component->live_ && hasHandler(component->type(), Handler::sceneLoaded))
                guarded(*component, "sceneLoaded", [&] { component->sceneLoaded(); });
        }
    }
}

}
