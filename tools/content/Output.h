#pragma once

#include <functional>
#include <map>
#include <string>

#include "engine/base/Files.h"

// The resource folder as the steps want it. They add files by name; `write` then makes, on all cores, those that
// differ from the last run, and deletes what nobody added. A real file of the same name replaces an added one.
class Output {
public:
    struct Folders {
        Path res;
        std::vector<Path> real;  // later ones win
        Path cache;              // costly files by their recipe, shared between checkouts; empty: none
    };
    // A file that is costly to make. Both functions run on any thread; what they throw is reported under `origin`.
    struct Job {
        std::string name;                                            // "sound/tap.wav"
        std::string origin;                                          // "sounds/ui.json:12"
        std::function<std::string()> recipe;                         // all that the bytes depend on
        std::function<std::string(const std::string& recipe)> make;  // the bytes
    };
    struct Summary {
        size_t files = 0, written = 0, deleted = 0;
    };

    explicit Output(Folders folders) : folders_(std::move(folders)) {}

    // Each throws a DataError for a name that was given before, or that leaves the folder.
    void add(Job);
    void add(std::string name, std::string origin, std::string bytes);
    void copy(std::string name, const Path& file);
    void copyFolder(const std::string& name, const Path& folder);

    // Whether the last complete run had this stamp of its inputs, and all its files are still there.
    bool isCurrent(const std::string& stamp) const;
    // Throws one DataError with a line for every file that failed; the others are written all the same.
    Summary write(const std::string& stamp = {});

private:
    void takeRealFiles();
    std::string bytesOf(const Job&, const std::string& recipe, const std::string& key) const;
    size_t deleteStale() const;
    Path ledgerFile() const;

    Folders folders_;
    std::map<std::string, Job> jobs_;  // without `make`, the recipe is the bytes
};
