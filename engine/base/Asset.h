#pragma once

#include "engine/base/Ref.h"

#include <cstdint>
#include <string>
#include <type_traits>

namespace tess {

class Type;

// The base class of everything that lives as long as it has a user: textures, meshes, sounds, templates, data records, and
// the records that messages carry.
class Resource {
public:
    Resource() = default;
    virtual ~Resource() = default;
    Resource(const Resource&) {}    // a copy starts without path and users
    Resource& operator=(const Resource&) { return *this; }

    virtual const Type& type() const;
    static const Type& staticType();

    // The stored path without extension, "weapons/pistol"; empty for a resource that was made at run time.
    const std::string& path() const { return path_; }
    void setPath(std::string path) { path_ = std::move(path); }
    // The last part of the path.
    std::string name() const;

    // Ends the resource for all its users: their handles read as none.
    void end() {
        if (!ended_) unload();
        ended_ = true;
    }
    bool ended() const { return ended_; }
    uint32_t uses() const { return uses_; }

    // Called when all fields have been read from a text. Throws when they don't fit together.
    virtual void loaded() {}

protected:
    // Frees memory outside of the resource itself, like buffers on a device.
    virtual void unload() {}

private:
    template<class>
    friend class Asset;
    std::string path_;
    uint32_t uses_ = 0;
    bool ended_ = false;
};

// Keeps a resource loaded. `->` throws when it reads as none. T may be incomplete where a handle is only held.
template<class T>
class Asset {
public:
    using Target = T;

    Asset() = default;
    Asset(std::nullptr_t) {}
    Asset(T* resource) : resource_(resource) { take(); }
    Asset(const Asset& other) : resource_(other.resource_) { take(); }
    Asset(Asset&& other) noexcept : resource_(other.resource_) { other.resource_ = nullptr; }
    template<class U>
        requires(!std::is_same_v<U, T> && std::is_convertible_v<U*, T*>)
    Asset(const Asset<U>& other) : resource_(other.resource_) {
        take();
    }
    ~Asset() { release(); }
    Asset& operator=(Asset other) noexcept {
        std::swap(resource_, other.resource_);
        return *this;
    }

    T* get() const { return resource_ && !resource_->ended_ ? static_cast<T*>(resource_) : nullptr; }
    T* operator->() const { return &**this; }
    T& operator*() const {
        if (T* resource = get()) return *resource;
        throwNoTarget(typeid(T).name());
    }
    explicit operator bool() const { return get() != nullptr; }

    // The same resource as another class; none when it isn't of that class.
    template<class U>
    Asset<U> as() const {
        return Asset<U>(resource_ && !resource_->ended_ ? dynamic_cast<U*>(resource_) : nullptr);
    }

    template<class U>
    friend bool operator==(const Asset& a, const Asset<U>& b) {
        return a.key() == b.key();
    }
    friend bool operator==(const Asset& a, std::nullptr_t) { return !a; }
    friend bool operator<(const Asset& a, const Asset& b) { return a.resource_ < b.resource_; }
    const void* key() const { return resource_; }

private:
    template<class>
    friend class Asset;
    void take() {
        if (resource_) ++resource_->uses_;
    }
    void release() {
        if (resource_ && --resource_->uses_ == 0) delete resource_;
    }
    Resource* resource_ = nullptr;
};

template<class T, class... Arguments>
Asset<T> make(Arguments&&... arguments) {
    return Asset<T>(new T(std::forward<Arguments>(arguments)...));
}

}

template<class T>
struct std::hash<tess::Asset<T>> {
    size_t operator()(const tess::Asset<T>& asset) const noexcept { return std::hash<const void*>()(asset.key()); }
};
