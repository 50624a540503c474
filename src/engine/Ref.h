#pragma once
#include <utility>
#include "engine/Errors.h"
#include "engine/TypeName.h"

// A weak reference to an object that something else owns: it becomes empty when that object is destroyed.
//
//     Ref<Button> closeBtn;
//     if (closeBtn) closeBtn->Press();      // using an empty one throws a NullReferenceError that names the type
//
// Its target must derive from Referable, as scene objects, components, owners of tasks and tweens do.
struct Life {
    int refs = 1;
    bool gone = false;
};

class Referable {
public:
    Referable() : life(new Life) {}
    Referable(const Referable&) : Referable() {}
    Referable& operator=(const Referable&) { return *this; }
    virtual ~Referable() {
        EndLife();
        Release(life);
    }
    bool IsGone() const { return life->gone; }

protected:
    // Makes every Ref to this object empty, although its memory isn't freed yet.
    void EndLife() { life->gone = true; }

private:
    template<class T> friend class Ref;
    static void Release(Life* life) {
        if (--life->refs == 0) delete life;
    }
    Life* life;
};

template<class T> class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* target) : target(target), life(target ? static_cast<const Referable*>(target)->life : nullptr) { Retain(); }
    Ref(T& target) : Ref(&target) {}
    Ref(const Ref& other) : target(other.target), life(other.life) { Retain(); }
    Ref(Ref&& other) noexcept : target(std::exchange(other.target, nullptr)), life(std::exchange(other.life, nullptr)) {}
    template<class Derived> requires std::is_convertible_v<Derived*, T*>
    Ref(const Ref<Derived>& other) : target(other.get()),
                                     life(target ? other.life : nullptr) {
        Retain();
    }
    Ref& operator=(Ref other) noexcept {
        std::swap(target, other.target);
        std::swap(life, other.life);
        return *this;
    }
    ~Ref() {
        if (life) Referable::Release(life);
    }

    T* get() const { return life && !life->gone ? target : nullptr; }
    explicit operator bool() const { return get() != nullptr; }
    T* operator->() const { return &**this; }
    T& operator*() const {
        if (T* there = get()) return *there;
        throw NullReferenceError(std::string(TypeName<T>()) + (life ? " has been destroyed" : " is not set"));
    }
    // True if the target has been destroyed; false if it still exists or was never set.
    bool IsGone() const { return life && life->gone; }

    friend bool operator==(const Ref& a, const Ref& b) { return a.get() == b.get(); }
    friend bool operator==(const Ref& a, const T* b) { return a.get() == b; }

private:
    template<class> friend class Ref;
    void Retain() {
        if (life) ++life->refs;
    }
    T* target = nullptr;
    Life* life = nullptr;
};

// A reference that a template may leave out; it is then empty, without an error.
template<class T> struct Optional : Ref<T> {
    using Ref<T>::Ref;
};
