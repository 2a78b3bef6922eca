#pragma once

#include <optional>
#include <stdexcept>
#include <string>
#include <utility>

// Content that breaks its own rules. The message starts with the place: `shop.json /items/3/cost: ...`.
struct DataError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// Why something that may well fail did: `return Failure{"no such file"};`
struct Failure {
    std::string message;
};

// A value, or the reason why there is none. Reading the value of a failure throws that reason as a DataError.
template <class T>
class [[nodiscard]] Result {
public:
    Result(T value) : value_(std::move(value)) {}
    Result(Failure failure) : error_(std::move(failure.message)) {}

    explicit operator bool() const { return value_.has_value(); }
    const std::string& error() const { return error_; }

    T& operator*() & { return value_ ? *value_ : throw DataError(error_); }
    const T& operator*() const& { return value_ ? *value_ : throw DataError(error_); }
    T operator*() && { return std::move(**this); }
    T* operator->() { return &**this; }
    const T* operator->() const { return &**this; }

private:
    std::optional<T> value_;
    std::string error_;
};

// The result of work that yields nothing: `return Done{};`
struct Done {};
using Status = Result<Done>;
