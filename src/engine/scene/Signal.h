#pragma once

#include <vector>

#include "engine/base/Callback.h"
#include "engine/base/Weak.h"
#include "engine/scene/Guard.h"

// An event with any number of listeners, each of which falls silent with its owner. Listeners may join and leave
// while it is being sent; one that throws doesn't keep it from the others.
template <class... A>
class Signal {
public:
    void listen(const Mortal& owner, Callback<A...> handler) {
        std::erase_if(listeners_, [](const auto& listener) { return !listener->owner; });
        listeners_.push_back(std::make_shared<Listener>(owner, std::move(handler)));
    }

    void forget(const Mortal& owner) {
        for (const auto& listener : listeners_)
            if (listener->owner.get() == &owner) listener->owner = {};
    }

    void operator()(A... args) const {
        for (const auto& listener : std::vector(listeners_))
            if (listener->owner) guarded([&] { listener->handler(args...); });
    }

private:
    struct Listener {
        Owner owner;
        Callback<A...> handler;
    };

    std::vector<std::shared_ptr<Listener>> listeners_;
};
