#pragma once

#include <map>

#include "engine/base/Files.h"

// What the device remembers between runs, `the<Settings>()`. Reads and writes happen in memory; they are durable
// after `flush()`, which also runs every second, on going to the background and on exit. A damaged file counts as an
// empty one.
class Settings {
public:
    explicit Settings(Path file, Readers = Readers::anyone);
    Settings(const Settings&) = delete;
    ~Settings() { flush(); }

    bool has(std::string_view key) const { return value(key).exists(); }
    std::string getText(std::string_view key) const { return value(key).toText(); }
    int64_t getInt(std::string_view key) const { return value(key).toInt(); }
    double getReal(std::string_view key) const { return value(key).toReal(); }
    bool getBool(std::string_view key) const { return value(key).toBool(); }
    Json value(std::string_view key) const;

    void set(std::string_view key, const Json& value);  // a text, number or bool
    void remove(std::string_view key) { set(key, Json()); }

    // Costs nothing when nothing has changed. The first failure in a row is logged; the next flush tries again.
    bool flush();

private:
    Path file_;
    Readers readers_;
    std::map<std::string, Json, std::less<>> values_;
    bool changed_ = false;
    bool failing_ = false;
};

// The store for passwords, `the<Passwords>()`: a file apart, which only its owner can read.
class Passwords final : public Settings {
public:
    explicit Passwords(Path file) : Settings(std::move(file), Readers::ownerOnly) {}
};
