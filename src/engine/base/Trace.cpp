#include "engine/base/Trace.h"

#include <cxxabi.h>
#include <dlfcn.h>
#include <unwind.h>

#include <array>
#include <cstdlib>
#include <memory>
#include <span>

namespace {

struct Trace {
    std::array<void*, 48> calls;
    size_t count;
};
thread_local Trace lastThrow;

_Unwind_Reason_Code noteCall(_Unwind_Context* context, void*) {
    lastThrow.calls[lastThrow.count++] = reinterpret_cast<void*>(_Unwind_GetIP(context));
    return lastThrow.count < lastThrow.calls.size() ? _URC_NO_REASON : _URC_END_OF_STACK;
}

bool isPlumbing(const std::string& name) {
    return name.starts_with("__") || name.starts_with("std::") || name.find("std::__invoke") != std::string::npos;
}

}  // namespace

// The stack is gone by the time an exception is caught, so it is noted here, on every throw's way to the runtime.
namespace __cxxabiv1 {
extern "C" void __cxa_throw(void* thrown, std::type_info* type, void (*destroy)(void*)) {
    using Throw = void (*)(void*, std::type_info*, void (*)(void*));
    static const auto runtimeThrow = reinterpret_cast<Throw>(dlsym(RTLD_NEXT, "__cxa_throw"));
    lastThrow.count = 0;
    _Unwind_Backtrace(noteCall, nullptr);
    runtimeThrow(thrown, type, destroy);
    std::abort();
}
}  // namespace __cxxabiv1

std::string traceOfLastThrow() {
    std::string trace;
    for (void* call : std::span(lastThrow.calls.data(), lastThrow.count)) {
        // A return address may lie just past a function that ends in a throw.
        Dl_info symbol{};
        if (!call || !dladdr(static_cast<char*>(call) - 1, &symbol) || !symbol.dli_sname) continue;
        if (const std::string name = readableName(symbol.dli_sname); !isPlumbing(name)) trace += "  in " + name + "\n";
    }
    return trace;
}

std::string readableName(const char* mangled) {
    const std::unique_ptr<char, decltype(&std::free)> name(abi::__cxa_demangle(mangled, nullptr, nullptr, nullptr),
                                                           std::free);
    return name ? name.get() : mangled;
}
