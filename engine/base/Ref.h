#pragma once

#include <cstdint>
#include <functional>
#include <stdexcept>
#include <type_traits>

namespace tess {

// The base class of objects and components: a Ref can point to them. All handles read as none once the target is destroyed.
class Referable {
public:
    Referable();
    virtual ~Referable();
    Referable(const Referable&) = delete;
    Referable& operator=(const Referable&) = delete;

protected:
    // Makes all handles read as none, although the memory may be freed later.
    void endHandles();

private:
    template<class>
    friend class Ref;
    friend struct RefSlots;
    uint32_t slot_;
    uint32_t generation_;
};

// The table behind all handles. A slot that is used again gets the next generation.
struct RefSlots {
    struct Slot {
        Referable* target;
        uint32_t generation;
    };
    static constexpr uint32_t blockBits = 12;
    static constexpr uint32_t maxBlocks = 4096;

    static Referable* find(uint32_t slot, uint32_t generation) {
        const Slot& found = blocks[slot >> blockBits][slot & ((1u << blockBits) - 1)];
        return found.generation == generation ? found.target : nullptr;
    }
    static Slot* blocks[maxBlocks];
};

[[noreturn]] void throwNoTarget(const char* type);

// An empty handle throws when it is used. Classes with a stand-in answer with default values instead.
template<class T>
concept HasStandIn = requires { T::standIn(); };

// A weak, checked handle to an object or a component, as cheap to copy as a number.
template<class T>
class Ref {
public:
    using Target = T;

    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* target) {
        if (target) {
            const Referable* base = target;
            slot_ = base->slot_;
            generation_ = base->generation_;
        }
    }
    Ref(T& target) : Ref(&target) {}
    template<class U>
        requires(!std::is_same_v<U, T> && std::is_convertible_v<U*, T*>)
    Ref(const Ref<U>& other) : slot_(other.slot_), generation_(other.generation_) {}

    T* get() const { return static_cast<T*>(RefSlots::find(slot_, generation_)); }
    T* operator->() const { return &**this; }
    T& operator*() const {
        if (T* target = get()) return *target;
        if constexpr (HasStandIn<T>)
            return T::standIn();
        else
            throwNoTarget(typeid(T).name());
    }
    explicit operator bool() const { return get() != nullptr; }

    // The same target as another class; none when it isn't of that class.
    template<class U>
    Ref<U> as() const {
        return Ref<U>(dynamic_cast<U*>(get()));
    }

    // Handles are equal when they were made for the same target, even after its end, so they can be map keys.
    template<class U>
    friend bool operator==(const Ref& a, const Ref<U>& b) {
        return a.key() == b.key();
    }
    friend bool operator==(const Ref& a, const T& target) { return a.get() == &target; }
    friend bool operator==(const Ref& a, std::nullptr_t) { return !a; }
    friend bool operator<(const Ref& a, const Ref& b) { return a.key() < b.key(); }
    uint64_t key() const { return uint64_t(generation_) << 32 | slot_; }

private:
    template<class>
    friend class Ref;
    uint32_t slot_ = 0;
    uint32_t generation_ = 0;
};

}

template<class T>
struct std::hash<tess::Ref<T>> {
    size_t operator()(const tess::Ref<T>& ref) const noexcept { return std::hash<uint64_t>()(ref.key()); }
};
