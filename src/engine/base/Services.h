#pragma once

#include <memory>
#include <typeinfo>
#include <utility>
#include <vector>

// Owns things of which there is one at a time and makes them known to `the<T>()`: the engine owns the director, files
// and sound this way, the session its stores. They are destroyed last to first. Main thread only.
class Services {
public:
    Services() = default;
    Services(const Services&) = delete;
    Services& operator=(const Services&) = delete;
    ~Services() { clear(); }

    // Makes a `Kind` and offers it as the one `T`. When these services had one already, that one is destroyed.
    template <class T, class Kind = T, class... A>
    Kind& add(A&&... args) {
        auto made = std::make_shared<Kind>(std::forward<A>(args)...);
        exchange<T>(made);
        return *made;
    }

    // Offers `next` as the one `T` and hands out the one before it, if any.
    template <class T>
    std::shared_ptr<void> exchange(std::shared_ptr<T> next) {
        return put(slot<T>, std::move(next));
    }

    void clear();

private:
    template <class T>
    friend T* theIfAny();
    template <class T>
    friend T& the();

    struct Entry {
        void** slot;
        std::shared_ptr<void> object;
    };

    template <class T>
    static inline void* slot = nullptr;
    [[noreturn]] static void missing(const std::type_info&);
    std::shared_ptr<void> put(void*& slot, std::shared_ptr<void> object);

    std::vector<Entry> entries_;
};

template <class T>
T* theIfAny() {
    return static_cast<T*>(Services::slot<T>);
}

// The one `T` there is now; throws when there is none.
template <class T>
T& the() {
    if (!Services::slot<T>) Services::missing(typeid(T));
    return *theIfAny<T>();
}
