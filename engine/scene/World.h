#pragma once

#include "engine/scene/Object.h"

#include <deque>
#include <memory>
#include <unordered_map>

namespace tess {

// The top-level objects that were loaded together.
class Scene {
public:
    explicit Scene(std::string name) : name(std::move(name)) {}
    const std::string name;
    const std::vector<Object*>& objects() const { return objects_; }

private:
    friend class Object;
    friend class World;
    std::vector<Object*> objects_;
};

// All living objects, and the steps of a frame over them. There is one at a time.
class World {
public:
    World();
    ~World();
    static World& current();

    // Scenes. A switch is queued to the end of the frame; the last load() of a frame wins, add() joins it.
    void load(const std::string& name);
    void add(const std::string& name);
    const std::string& activeScene() const;    // the first one of the last load()
    const std::vector<std::unique_ptr<Scene>>& scenes() const { return scenes_; }
    void keep(Object& object);      // a top-level object that survives switches
    void unkeep(Object& object);    // back into the active scene
    std::vector<Ref<Object>> keptObjects() const;
    // Gives the objects of a scene, in no scene yet; throws when there is none of that name.
    using SceneSource = std::function<std::vector<std::unique_ptr<Object>>(const std::string& name)>;
    void setSceneSource(SceneSource source) { source_ = std::move(source); }

    // Puts a tree into the active scene, or below a parent: it is alive on return.
    Object& place(std::unique_ptr<Object> tree, Object* parent = nullptr);

    // Look-ups, always in the same order: scenes as they were loaded, objects depth first as in their files, later ones
    // behind them. Positions in these lists travel between clients.
    template<class T>
    std::vector<Ref<T>> all(bool inactive = false) const;    // on active objects, or on all
    template<class T>
    Ref<T> first() const;
    std::vector<Ref<Object>> tagged(Name tag) const;
    Ref<Object> firstTagged(Name tag) const;
    std::vector<Ref<Object>> topLevel() const;        // active ones
    Ref<Object> find(std::string_view path) const;    // from any top-level object, inactive ones too

    // To every active object with a component that has the method, each object once. An array of one element arrives as
    // that element.
    void broadcast(Name method, const Value& value = {});

    // Removal comes at the end of the frame's steps. Until then the object is active, found and reached.
    void destroy(Object& object);
    void destroy(Component& component);
    void destroyLater(Ref<Referable> target, float gameSeconds);
    void removeNow(Component& component);

    // The steps of a frame, in their order; engine/app calls them.
    void runFirstFrames();
    void runFixedUpdates();
    void runUpdates();
    void runDelayedCalls();
    void runRoutines() { routines_.run(); }
    void runPosed();
    void runLateUpdates();
    void removeDestroyed();
    void runGui(const std::function<void()>& before);    // `before` each handler
    void runFrameEnd();
    void switchScenes();
    void pause(bool paused);

    size_t objectCount() const { return objectCount_; }

private:
    friend class Object;
    friend class Component;
    struct DelayedCall {
        Ref<Component> target;
        Name method;
        Value value;
        double due;
        double period;
        uint64_t order;
    };
    struct Queued {
        std::string name;
        bool add;
    };
    // In order of entry. A component that goes leaves a hole until the end of the frame, so lists can change while they
    // are walked.
    struct ComponentList {
        std::vector<Component*> items;
        bool hasHoles = false;
        void add(Component& component, uint32_t& slot);
        void remove(uint32_t slot);
        template<class Slot>
        void closeHoles(Slot slotOf);
    };

    void enter(Object& tree, Scene& scene);
    void leave(Object& tree);
    void move(Object& tree, Scene& scene);
    void registerTag(Object& object);
    void unregisterTag(Object& object);
    void registerComponent(Component& component);
    void unregisterComponent(Component& component);
    void refresh(Component& component);    // created, enabled or disabled, whichever its state asks for
    void setLive(Component& component, bool live);
    void removeTree(Object& object);
    void removeComponent(Component& component);
    void loadScenes(std::vector<Queued> queued);
    Scene& activeOrFirst();
    template<class Call>
    void runHandlers(Handler handler, const char* name, Call call);
    void closeGaps();
    std::vector<Component*> instancesOf(const Type& type) const;

    std::vector<std::unique_ptr<Scene>> scenes_;
    Scene kept_{""};
    std::vector<Queued> queued_;
    SceneSource source_;

    std::array<ComponentList, 5> handlers_;
    std::vector<ComponentList> instances_;    // by Type::index
    std::unordered_map<Name, std::vector<Object*>> tags_;
    std::unordered_map<Name, std::vector<const Type*>> receivers_;    // types that have a method
    size_t receiversOf_ = 0;                                          // number of types when that was found out
    std::deque<Ref<Component>> firstFrames_;
    std::vector<DelayedCall> delayedCalls_;
    std::vector<Ref<Referable>> doomed_;
    std::vector<std::pair<Ref<Referable>, double>> doomedLater_;
    std::vector<std::unique_ptr<Component>> removed_;    // memory of components that went in the middle of a call
    Routines routines_;
    uint64_t serials_ = 0;
    uint64_t calls_ = 0;
    size_t objectCount_ = 0;
};

inline World& world() { return World::current(); }

// destroy(thing) and destroy(thing, seconds) for objects, components and assets. An empty handle is no error.
void destroy(Object& object);
void destroy(Component& component);
void destroy(const Ref<Referable>& target, float gameSeconds = 0);
template<class T>
void destroy(const Ref<T>& target, float gameSeconds = 0) {
    if (target) destroy(Ref<Referable>(target), gameSeconds);
}
template<class T>
void destroy(const Asset<T>& asset) {
    if (asset) asset->end();
}

// Runs a handler; what it throws is logged with the place and ends nothing else.
void logFailure(const Component& component, const char* handler);
inline void logFailure(const Component& component, Name method) { logFailure(component, method.text().c_str()); }

template<class Handler, class Call>
void guarded(const Component& component, Handler handler, Call&& call) {
    try {
        call();
    } catch (...) {
        logFailure(component, handler);
    }
}

template<class T>
std::vector<Ref<T>> World::all(bool inactive) const {
    std::vector<Ref<T>> found;
    for (Component* component : instancesOf(T::staticType())) {
        if (inactive || component->object().isActive()) found.push_back(static_cast<T*>(component));
    }
    return found;
}

template<class T>
Ref<T> World::first() const {
    auto found = all<T>();
    return found.empty() ? Ref<T>() : found.front();
}

}
