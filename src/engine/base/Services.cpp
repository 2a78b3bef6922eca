/*
 * Keeps owned objects in the order they were first added, each with the address of the static
 * pointer through which the<T>() finds it.
 */
#include "engine/base/Services.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/Trace.h"

void Services::clear() {
    while (!entries_.empty()) {
        Entry last = std::move(entries_.back());
        entries_.pop_back();
        last.object.reset();  // still known to what it destroys
        *last.slot = nullptr;
    }
}

void Services::missing(const std::type_info& type) {
    throw std::logic_error("there is no " + readableName(type.name()) + " now");
}

std::shared_ptr<void> Services::put(void*& slot, std::shared_ptr<void> object) {
    // A replacement takes over its predecessor's entry and so its turn in clear(). A filled slot
    // without an entry here belongs to another Services.
    const auto own = std::ranges::find(entries_, &slot, &Entry::slot);
    if (own == entries_.end() && slot) throw std::logic_error("another owner offers this service already");
    slot = object.get();
    if (own != entries_.end()) return std::exchange(own->object, std::move(object));
    entries_.push_back({&slot, std::move(object)});
    return nullptr;
}
