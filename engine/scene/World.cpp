#include "engine/scene/World.h"

#include "engine/base/Log.h"

#include <algorithm>
#include <utility>

namespace tess {

namespace {

World* theWorld = nullptr;

constexpr int listOf(Handler handler) { return static_cast<int>(handler); }

// An array of one element counts as that element.
const Value& unwrapped(const Value& value, Value& element) {
    if (auto* list = value.find<std::vector<Value>>(); list && list->size() == 1) element = list->front();
    if (auto* texts = value.find<std::vector<std::string>>(); texts && texts->size() == 1) element = texts->front();
    if (auto* ints = value.find<std::vector<int32_t>>(); ints && ints->size() == 1) element = ints->front();
    return element.empty() ? value : element;
}

}

void logFailure(const Component& component, const char* handler) {
    std::string where = component.path() + "." + handler;
    try {
        throw;
    } catch (const WrongKind& error) {
        logWarning(where + ": " + error.what());
    } catch (const std::exception& error) {
        logException(where, error);
    } catch (...) {
        logError(where + ": something unknown was thrown");
    }
}

World::World() {
    if (theWorld) throw std::logic_error("there is a world already");
    theWorld = this;
    scenes_.push_back(std::make_unique<Scene>(""));
}

World::~World() {
    removeDestroyed();
    while (!kept_.objects_.empty()) removeTree(*kept_.objects_.back());
    for (auto& scene : scenes_) {
        while (!scene->objects_.empty()) removeTree(*scene->objects_.back());
    }
    routines_.stopAll();
    theWorld = nullptr;
}

World& World::current() {
    if (!theWorld) throw std::logic_error("there is no world");
    return *theWorld;
}

// Entering and leaving

void World::ComponentList::add(Component& component, uint32_t& slot) {
    slot = static_cast<uint32_t>(items.size());
    items.push_back(&component);
}

void World::ComponentList::remove(uint32_t slot) {
    items[slot] = nullptr;
    hasHoles = true;
}

template<class Slot>
void World::ComponentList::closeHoles(Slot slotOf) {
    if (!hasHoles) return;
    std::erase(items, nullptr);
    for (uint32_t i = 0; i < items.size(); ++i) slotOf(*items[i]) = i;
    hasHoles = false;
}

Object& World::place(std::unique_ptr<Object> tree, Object* parent) {
    Object& object = *tree.release();
    object.parent_ = parent;
    Scene& scene = parent ? *parent->scene_ : activeOrFirst();
    (parent ? parent->children_ : scene.objects_).push_back(&object);
    object.transform_.changed();
    enter(object, scene);
    object.refreshActive(true);
    return object;
}

void World::enter(Object& object, Scene& scene) {
    object.scene_ = &scene;
    object.serial_ = ++serials_;
    ++objectCount_;
    registerTag(object);
    for (Component* component : object.components_) registerComponent(*component);
    for (Object* child : object.children_) enter(*child, scene);
}

void World::leave(Object& object) {
    for (Object* child : object.children_) leave(*child);
    for (Component* component : object.components_) {
        if (component->stage_ != Component::Stage::built) unregisterComponent(*component);
        component->endHandles();
    }
    unregisterTag(object);
    object.endHandles();
    object.scene_ = nullptr;
    --objectCount_;
}

void World::move(Object& object, Scene& scene) {
    object.scene_ = &scene;
    for (Object* child : object.children_) move(*child, scene);
}

void World::registerTag(Object& object) {
    if (object.tag_.empty()) return;
    auto& same = tags_[object.tag_];
    auto later = [](const Object* a, const Object* b) { return a->serial_ < b->serial_; };
    same.insert(std::upper_bound(same.begin(), same.end(), &object, later), &object);
}

void World::unregisterTag(Object& object) {
    if (!object.tag_.empty()) std::erase(tags_[object.tag_], &object);
}

void World::registerComponent(Component& component) {
    uint32_t index = component.type().index;
    if (index >= instances_.size()) instances_.resize(index + 1);
    component.serial_ = ++serials_;
    component.stage_ = Component::Stage::placed;
    instances_[index].add(component, component.instanceSlot_);
}

void World::unregisterComponent(Component& component) {
    instances_[component.type().index].remove(component.instanceSlot_);
    component.stage_ = Component::Stage::ended;
}

void World::refresh(Component& component) {
    if (component.stage_ == Component::Stage::ended) return;
    const Object& object = component.object();
    if (component.stage_ == Component::Stage::placed && object.isActive()) {
        component.stage_ = Component::Stage::created;
        guarded(component, "created", [&] { component.created(); });
    }
    if (component.stage_ == Component::Stage::created) setLive(component, component.enabled_ && object.isActive());
    if (!object.isActive()) routines_.stopAll(component);
}

void World::setLive(Component& component, bool live) {
    if (live == component.live_ || (live && component.doomed_)) return;
    component.live_ = live;
    const Type& type = component.type();
    for (size_t handler = 0; handler < handlers_.size(); ++handler) {
        if (!hasHandler(type, static_cast<Handler>(handler))) continue;
        if (live)
            handlers_[handler].add(component, component.handlerSlots_[handler]);
        else
            handlers_[handler].remove(component.handlerSlots_[handler]);
    }
    if (live && !component.started_) {
        if (hasHandler(type, Handler::start))
            firstFrames_.push_back(component);
        else
            component.started_ = true;
    }
    if (live)
        guarded(component, "enabled", [&] { component.enabled(); });
    else
        guarded(component, "disabled", [&] { component.disabled(); });
}

// Look-ups

std::vector<Component*> World::instancesOf(const Type& type) const {
    std::vector<Component*> found;
    int lists = 0;
    for (const Type* member : type.family()) {
        if (member->index >= instances_.size()) continue;
        const auto& items = instances_[member->index].items;
        size_t before = found.size();
        std::copy_if(items.begin(), items.end(), std::back_inserter(found), [](Component* item) { return item; });
        lists += found.size() > before;
    }
    if (lists > 1) {
        std::sort(found.begin(), found.end(), [](const Component* a, const Component* b) { return a->serial_ < b->serial_; });
    }
    return found;
}

std::vector<Ref<Object>> World::tagged(Name tag) const {
    std::vector<Ref<Object>> found;
    if (auto same = tags_.find(tag); same != tags_.end()) {
        for (Object* object : same->second) {
            if (object->isActive()) found.push_back(object);
        }
    }
    return found;
}

Ref<Object> World::firstTagged(Name tag) const {
    if (auto same = tags_.find(tag); same != tags_.end()) {
        for (Object* object : same->second) {
            if (object->isActive()) return object;
        }
    }
    return {};
}

std::vector<Ref<Object>> World::topLevel() const {
    std::vector<Ref<Object>> found;
    auto collect = [&](const Scene& scene) {
        for (Object* object : scene.objects_) {
            if (object->isActive()) found.push_back(object);
        }
    };
    collect(kept_);
    for (const auto& scene : scenes_) collect(*scene);
    return found;
}

std::vector<Ref<Object>> World::keptObjects() const { return {kept_.objects_.begin(), kept_.objects_.end()}; }

Ref<Object> World::find(std::string_view path) const {
    size_t slash = path.find('/');
    std::string_view name = path.substr(0, slash);
    auto findIn = [&](const Scene& scene) -> Ref<Object> {
        for (Object* object : scene.objects_) {
            if (object->name_ != name) continue;
            if (slash == std::string_view::npos) return object;
            if (Ref<Object> found = object->find(path.substr(slash + 1))) return found;
        }
        return {};
    };
    if (Ref<Object> found = findIn(kept_)) return found;
    for (const auto& scene : scenes_) {
        if (Ref<Object> found = findIn(*scene)) return found;
    }
    return {};
}

void World::broadcast(Name method, const Value& value) {
    if (receiversOf_ != Type::all().size()) {
        receivers_.clear();
        receiversOf_ = Type::all().size();
    }
    auto [known, isNew] = receivers_.try_emplace(method);
    if (isNew) {
        for (const Type* type : Type::all()) {
            if (type->isA(Component::staticType()) && type->method(method)) known->second.push_back(type);
        }
    }
    std::vector<Object*> objects;
    for (const Type* type : known->second) {
        if (type->index >= instances_.size()) continue;
        for (Component* component : instances_[type->index].items) {
            if (component && component->object().isActive()) objects.push_back(&component->object());
        }
    }
    std::sort(objects.begin(), objects.end(), [](const Object* a, const Object* b) { return a->serial_ < b->serial_; });
    objects.erase(std::unique(objects.begin(), objects.end()), objects.end());
    std::vector<Ref<Object>> receivers(objects.begin(), objects.end());

    Value element;
    const Value& sent = unwrapped(value, element);
    for (const Ref<Object>& receiver : receivers) {
        if (receiver) receiver->send(method, sent);
    }
}

// Removal

void World::destroy(Object& object) {
    if (object.doomed_ || !object.scene_) return;    // what is in no scene belongs to whoever made it
    object.doomed_ = true;
    doomed_.push_back(object);
}

void World::destroy(Component& component) {
    if (component.doomed_ || !component.object().scene_) return;
    component.doomed_ = true;
    doomed_.push_back(component);
}

void World::destroyLater(Ref<Referable> target, float gameSeconds) {
    doomedLater_.emplace_back(target, double(gameTime()) + gameSeconds);
}

void World::removeNow(Component& component) { removeComponent(component); }

void World::removeComponent(Component& component) {
    if (component.stage_ == Component::Stage::ended) return;
    bool wasCreated = component.stage_ == Component::Stage::created;
    if (wasCreated) setLive(component, false);
    routines_.stopAll(component);
    if (wasCreated) guarded(component, "destroyed", [&] { component.destroyed(); });
    std::erase(component.object().components_, &component);
    if (component.stage_ != Component::Stage::built) unregisterComponent(component);
    component.endHandles();
    removed_.emplace_back(&component);
}

void World::removeTree(Object& object) {
    std::vector<Component*> components;
    object.visit([&](Object& part) {
        components.insert(components.end(), part.components_.begin(), part.components_.end());
        return true;
    });
    for (Component* component : components) {
        if (component->stage_ == Component::Stage::ended) continue;
        component->doomed_ = true;    // handlers of the others may still try to switch it on
        setLive(*component, false);
        routines_.stopAll(*component);
    }
    for (Component* component : components) {
        if (component->stage_ == Component::Stage::created)
            guarded(*component, "destroyed", [&] { component->destroyed(); });
    }
    std::erase(object.siblings(), &object);
    leave(object);
    delete &object;
}

void World::removeDestroyed() {
    double now = gameTime();
    std::erase_if(doomedLater_, [&](const auto& later) {
        if (later.second > now) return false;
        tess::destroy(later.first);
        return true;
    });
    while (!doomed_.empty()) {
        std::vector<Ref<Referable>> doomed = std::move(doomed_);
        doomed_.clear();
        for (const Ref<Referable>& target : doomed) {
            if (Ref<Object> object = target.as<Object>())
                removeTree(*object);
            else if (Ref<Component> component = target.as<Component>())
                removeComponent(*component);
        }
    }
    removed_.clear();
    for (size_t handler = 0; handler < handlers_.size(); ++handler)
        handlers_[handler].closeHoles([&](Component& component) -> uint32_t& { return component.handlerSlots_[handler]; });
    for (ComponentList& list : instances_)
        list.closeHoles([](Component& component) -> uint32_t& { return component.instanceSlot_; });
}

void destroy(Object& object) { world().destroy(object); }
void destroy(Component& component) { world().destroy(component); }
void destroy(const Ref<Referable>& target, float gameSeconds) {
    if (gameSeconds > 0)
        world().destroyLater(target, gameSeconds);
    else if (Ref<Object> object = target.as<Object>())
        world().destroy(*object);
    else if (Ref<Component> component = target.as<Component>())
        world().destroy(*component);
}

// Steps of a frame

void World::runFirstFrames() {
    while (!firstFrames_.empty()) {
        Ref<Component> next = firstFrames_.front();
        firstFrames_.pop_front();
        if (!next || !next->live_ || next->started_) continue;
        Component& component = *next;
        component.started_ = true;
        guarded(component, "start", [&] { component.start(); });
    }
}

template<class Call>
void World::runHandlers(Handler handler, const char* name, Call call) {
    runFirstFrames();
    ComponentList& list = handlers_[listOf(handler)];
    for (size_t i = 0, count = list.items.size(); i < count; ++i) {
        if (Component* component = list.items[i]) guarded(*component, name, [&] { call(*component); });
    }
}

void World::runFixedUpdates() {
    runHandlers(Handler::fixedUpdate, "fixedUpdate", [](Component& component) { component.fixedUpdate(); });
}
void World::runUpdates() {
    runHandlers(Handler::update, "update", [](Component& component) { component.update(); });
}
void World::runPosed() {
    runHandlers(Handler::posed, "posed", [](Component& component) { component.posed(); });
}
void World::runLateUpdates() {
    runHandlers(Handler::lateUpdate, "lateUpdate", [](Component& component) { component.lateUpdate(); });
}
void World::runGui(const std::function<void()>& before) {
    runHandlers(Handler::gui, "gui", [&](Component& component) {
        before();
        component.gui();
    });
}

void World::runDelayedCalls() {
    const double now = gameTime();
    const uint64_t last = calls_;    // what is set from now on waits for the next frame
    while (true) {
        std::erase_if(delayedCalls_, [](const DelayedCall& call) { return !call.target; });
        auto next = delayedCalls_.end();
        for (auto call = delayedCalls_.begin(); call != delayedCalls_.end(); ++call) {
            if (call->due > now || call->order > last) continue;
            if (next == delayedCalls_.end() || std::tie(call->due, call->order) < std::tie(next->due, next->order)) next = call;
        }
        if (next == delayedCalls_.end()) return;
        DelayedCall call = *next;
        if (call.period > 0)
            next->due += call.period;
        else
            delayedCalls_.erase(next);
        if (!call.target->call(call.method, {&call.value, 1}))
            logError(call.target->path() + ": there is no method " + call.method.text() + " to call later");
    }
}

void World::runFrameEnd() {
    routines_.runFrameEnd();
    removeDestroyed();
}

void World::pause(bool paused) {
    for (Component* component : instancesOf(Component::staticType())) {
        if (component->live_ && hasHandler(component->type(), Handler::paused))
            guarded(*component, "paused", [&] { component->paused(paused); });
    }
}

// Scenes

Scene& World::activeOrFirst() { return *scenes_.front(); }
const std::string& World::activeScene() const { return scenes_.front()->name; }

void World::load(const std::string& name) {
    queued_.clear();
    queued_.push_back({name, false});
}

void World::add(const std::string& name) { queued_.push_back({name, true}); }

void World::keep(Object& object) {
    if (object.parent_) throw std::invalid_argument(object.path() + " is not at the top level, so it can't be kept");
    if (object.scene_ == &kept_) return;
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
            if (!next.add) return;
        }
    }
    if (built.empty()) return;

    removeDestroyed();
    if (!queued.front().add) {
        for (auto& scene : scenes_) {
            std::vector<Ref<Object>> objects(scene->objects_.begin(), scene->objects_.end());
            for (const Ref<Object>& object : objects) {
                if (object) destroy(*object);
            }
        }
        removeDestroyed();
        scenes_.clear();
        clock::sceneLoaded();
    }
    std::vector<Object*> tops;
    for (Built& next : built) {
        Scene& scene = *scenes_.emplace_back(std::move(next.scene));
        for (auto& tree : next.objects) {
            Object& object = *tree.release();
            scene.objects_.push_back(&object);
            enter(object, scene);
            tops.push_back(&object);
        }
    }
    std::vector<Ref<Object>> entering(tops.begin(), tops.end());
    for (const Ref<Object>& object : entering) {
        if (object) object->refreshActive(true);
    }
    for (size_t i = 0; i < built.size(); ++i) {
        for (Component* component : instancesOf(Component::staticType())) {
            if (component->live_ && hasHandler(component->type(), Handler::sceneLoaded))
                guarded(*component, "sceneLoaded", [&] { component->sceneLoaded(); });
        }
    }
}

}
