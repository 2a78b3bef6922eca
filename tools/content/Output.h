#pragma once

#include <functional>
#include <map>
#include <string>

#include "engine/base/Files.h"

// The resource folder as the steps want it. They add files by name; `write` then makes, on all cores, those that
// differ from the last run, and deletes what nobody added. A real file of the same name replaces an added one.
// A ledger beside the folder tells the next run what each step and each file was made from.
class Output {
public:
    struct Folders {
        Path res;
        std::vector<Path> real;            // later ones win
        Path cache;                        // costly files by their recipe, shared between checkouts; empty: none
        uintmax_t cacheBytes = 500 << 20;  // beyond this, those go that were not asked for the longest
    };
    struct Recipe {
        std::string text;     // all that the bytes depend on
        std::string sources;  // what was read for it, in the job's own words
    };
    // A file that is costly to make. The functions run on any thread; what they throw is reported under `origin`.
    struct Job {
        std::string name;    // "sound/tap.wav"
        std::string origin;  // "sounds/ui.json:12"
        std::function<Recipe()> recipe;
        std::function<std::string(const std::string& recipe)> make;  // the bytes; none: the recipe's text
        // For a recipe that is costly itself: it is not asked for while this answers the same of its last sources.
        std::function<std::string(std::string_view sources)> stamp;
    };
    struct Summary {
        size_t files = 0, written = 0, deleted = 0;
    };

    explicit Output(Folders);

    // Calls `addFiles`, unless the step had this stamp in its last complete run and its files are all still there.
    void step(const std::string& name, const std::string& stamp, const std::function<void()>& addFiles);

    // Each throws a DataError for a name that was given before, or that leaves the folder.
    void add(Job);
    void add(std::string name, std::string origin, std::string bytes);
    void copyFolder(const std::string& name, const Path& folder);

    // Throws one DataError with a line for every file that failed; the others are written all the same.
    Summary write();

private:
    struct Task {
        Job job;
        std::string step;
        Json entry;  // for the ledger, once the file is right
        bool written = false, made = false;
    };

    void keep(const std::string& step);
    void takeRealFiles();
    size_t deleteStale() const;
    bool isThere(const std::string& name) const;
    void bringUpToDate(Task&) const;
    std::string bytesOf(Task&, const std::string& recipe, const std::string& key) const;
    Json newLedger() const;
    Path ledgerFile() const;

    Folders folders_;
    Json ledger_;                     // of the last run
    std::vector<std::string> found_;  // in the folder, sorted
    std::string realStamp_, step_;
    std::map<std::string, std::string> stamps_;  // of the steps that ran
    std::vector<Json::Member> keptSteps_;        // the others, with their pages of the ledger
    std::map<std::string, std::string> kept_;    // their files, with the step of each
    std::map<std::string, Task> tasks_;
};
