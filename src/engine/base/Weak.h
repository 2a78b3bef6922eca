#pragma once

#include <memory>
#include <utility>

// Whatever others may refer to weakly: nodes, stores, clients. Its life ends with its destruction or, earlier, with
// `die()`. Always a virtual base, so that a class made of several mortal bases has one life.
class Mortal {
public:
    Mortal() = default;
    Mortal(const Mortal&) = delete;
    Mortal& operator=(const Mortal&) = delete;
    virtual ~Mortal() { die(); }

    bool alive() const { return alive_; }

    // Wraps a handler that somebody else keeps: it does nothing once this object's life has ended.
    template <class F>
    auto whileAlive(F handler) const {
        return [life = life(), handler = std::move(handler)](auto&&... args) mutable {
            if (*life) handler(std::forward<decltype(args)>(args)...);
        };
    }

protected:
    void die() {
        alive_ = false;
        if (life_) *life_ = false;
    }

private:
    template <class>
    friend class Weak;

    std::shared_ptr<const bool> life() const {
        if (!life_) life_ = std::make_shared<bool>(alive_);
        return life_;
    }

    mutable std::shared_ptr<bool> life_;  // made when first asked for: most nodes never are
    bool alive_ = true;
};

// A reference that may outlive what it names: empty from the moment that life ends.
template <class T>
class Weak {
public:
    Weak() = default;
    Weak(T& object) : object_(&object), life_(static_cast<const Mortal&>(object).life()) {}
    Weak(T* object) : Weak(object ? Weak(*object) : Weak()) {}

    T* get() const { return life_ && *life_ ? object_ : nullptr; }
    T* operator->() const { return get(); }
    T& operator*() const { return *get(); }
    explicit operator bool() const { return get() != nullptr; }

private:
    T* object_ = nullptr;
    std::shared_ptr<const bool> life_;
};

// On whose behalf a request, load or subscription runs; it falls silent with its owner.
using Owner = Weak<const Mortal>;
