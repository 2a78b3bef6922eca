#pragma once

#include "engine/base/Callback.h"
#include "engine/base/Weak.h"

// A callback for a keeper that may outlive its giver. It can't be made without an owner, and is empty once that owner
// is gone: `showToast(text, {*this, [this] { goOn(); }})`.
template <class... A>
class WeakCallback {
public:
    WeakCallback() = default;
    WeakCallback(const Mortal& owner, Callback<A...> handler) : owner_(owner), handler_(std::move(handler)) {}

    void operator()(A... args) const {
        if (owner_) handler_(std::forward<A>(args)...);
    }
    explicit operator bool() const { return owner_ && handler_; }

private:
    Owner owner_;
    Callback<A...> handler_;
};
