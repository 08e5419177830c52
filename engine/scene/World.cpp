#include "engine/scene/World.h"

#include "engine/base/Log.h"
#include "engine/scene/removal.h"

#include <algorithm>
#include <utility>

namespace tess {

namespace {

World* theWorld = nullptr;
const Object* goingTree = nullptr;

constexpr int listOf(Handler handler) { return static_cast<int>(handler); }

}

bool isGoing(const Object& object) { return goingTree && object.isBelow(*goingTree); }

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
    // The scenes go first, since their components may still use the kept objects when they are disabled.
    for (auto& scene : scenes_) {
        while (!scene->objects_.empty()) removeTree(*scene->objects_.back());
    }
    while (!kept_.objects_.empty()) removeTree(*kept_.objects_.back());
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
    if (component.stage_ == Component::Stage::ended || isGoing(component.object())) return;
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
    const bool wasCreated = component.stage_ == Component::Stage::created;
    // From here on the component's own handlers can neither switch it on nor remove it once more.
    if (component.stage_ != Component::Stage::built) unregisterComponent(component);
    component.stage_ = Component::Stage::ended;
    component.doomed_ = true;
    if (wasCreated) setLive(component, false);
    routines_.stopAll(component);
    if (wasCreated) guarded(component, "destroyed", [&] { component.destroyed(); });
    std::erase(component.object().components_, &component);
    component.endHandles();
    removed_.emplace_back(&component);
}

void World::removeTree(Object& object) {
    goingTree = &object;
    std::vector<Component*> components;
    object.visit([&](Object& part) {
        components.insert(components.end(), part.components_.begin(), part.components_.end());
        return true;
    });
    for (Component* component : components) {
        if (component->stage_ == Component::Stage::ended) continue;
        setLive(*component, false);
        routines_.stopAll(*component);
    }
    for (Component* component : components) {
        if (component->stage_ == Component::Stage::created)
            guarded(*component, "destroyed", [&] { component->destroyed(); });
    }
    goingTree = nullptr;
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
            if (next == delayedCalls_.end() || std::tie(call->due, call->order) < std::tie(next->due, next->order))
                next = call;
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

}
