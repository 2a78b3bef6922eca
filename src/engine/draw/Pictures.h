#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/base/Callback.h"
#include "engine/base/Weak.h"
#include "engine/draw/Image.h"
#include "engine/draw/Picture.h"

// The pictures on the search path, by name. A picture knows its size at once; other threads read and decode it, and it
// shows as soon as they are done. Those that nobody shows are kept up to a budget, the longest unasked going first.
// Dropping a picture never harms a node that shows it.
class Pictures {
public:
    using Progress = Callback<int /*finished*/, int /*total*/>;

    Pictures();
    ~Pictures();

    // Blank when the file is missing. A broken one is clear or blank, and is logged once.
    Picture get(std::string_view name);
    // Takes the place of a file of that name, until it is dropped by name.
    Picture add(std::string_view name, Image);
    bool has(std::string_view name) const { return entries_.contains(name); }  // in memory now

    // Reads files on another thread. `progress` comes after each and `done` after all, failures included, always in a
    // later frame, and neither once `owner` is gone.
    void load(std::vector<std::string> names, Owner owner, Callback<> done, Progress progress = {});

    void drop(std::string_view name);
    void dropUnused() { trimTo(0); }
    void dropAll();  // but for those that were added

    // For runs that seldom draw: a file is only measured until its pixels are needed, and no thread is used, so that
    // a load of pictures or figures takes the same few frames on any machine.
    bool lazy = false;
    size_t unusedBudget = 128 << 20;  // bytes

private:
    struct Entry {
        Picture picture;
        uint64_t lastAsked = 0;
        bool fromFile = true;
    };
    class Workers;

    Picture keep(const std::string& name, Result<Picture>);
    void trimTo(size_t unusedBytes);

    std::map<std::string, Entry, std::less<>> entries_;
    uint64_t askings_ = 0;
    size_t bytesSinceTrim_ = 0;
    std::unique_ptr<Workers> loader_, decoders_;
};
