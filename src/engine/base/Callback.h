#pragma once

#include <concepts>
#include <functional>
#include <memory>

// A public callback: `button.onClick = [this] { buy(); };`. Calling an empty one does nothing, and its handler may
// replace, clear or destroy it while it runs.
template <class... A>
class Callback {
public:
    Callback() = default;
    Callback(std::nullptr_t) {}

    template <class F>
    requires(std::invocable<F&, A...> && !std::same_as<F, Callback>) Callback(F handler) {
        if (std::function<void(A...)> function = std::move(handler))
            handler_ = std::make_shared<std::function<void(A...)>>(std::move(function));
    }

    void operator()(A... args) const {
        if (const auto keep = handler_) (*keep)(std::forward<A>(args)...);
    }
    explicit operator bool() const { return handler_ != nullptr; }

private:
    std::shared_ptr<std::function<void(A...)>> handler_;
};
