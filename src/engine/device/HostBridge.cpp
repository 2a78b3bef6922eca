/*
 * Wraps callbacks before the host gets them: calling one merely posts to the `Director`, and the
 * handler runs later if its owner still lives.
 */
#include "engine/device/HostBridge.h"

#include "engine/scene/Director.h"

namespace {

template <class Value>
Callback<Value> onTheLoop(Owner owner, Callback<Value> handler) {
    return [director = &the<Director>(), owner, handler](Value value) {
        // `value` is copied into the posted function, so a `const Json&` need only last for the
        // host's call.
        director->post([owner, handler, value] {
            if (owner) handler(value);
        });
    };
}

}  // namespace

std::optional<Json> HostBridge::call(std::string operation, Json arguments) {
    return perform({std::move(operation), std::move(arguments)});
}

std::optional<Json> HostBridge::call(std::string operation, Json arguments, Owner owner, const Callbacks& callbacks) {
    Call call{std::move(operation), std::move(arguments)};
    for (const auto& [name, handler] : callbacks) call.callbacks[name] = onTheLoop(owner, handler);
    return perform(call);
}

void HostBridge::alert(const Alert& alert, Owner owner, Callback<int> onButton) {
    showAlert(alert, onTheLoop(std::move(owner), std::move(onButton)));
}
