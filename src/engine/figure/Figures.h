#pragma once

#include <deque>
#include <thread>

#include "engine/base/Callback.h"
#include "engine/base/Weak.h"
#include "engine/figure/FigureData.h"

// The figure files that are in memory, with their pictures. A figure is named by its file
// ("Img/UiSpine/box1/box1.ExportJson") or, once that file has been asked for, by its bare name ("box1").
class Figures : public virtual Mortal {
public:
    // Loads it at once when it must. A missing or broken file gives data without bones; a broken one is logged.
    std::shared_ptr<const FigureData> get(std::string_view figure);
    bool has(std::string_view figure) const { return loaded_.contains(fileOf(figure)); }

    // Reads the files and their pictures on other threads. `done` comes in a later frame, failures included, in the
    // order of the calls, unless `owner` is gone.
    void load(std::vector<std::string> files, Owner owner, Callback<> done);

    // Figures that show it keep their data, and its bare name stays known.
    void drop(std::string_view figure) { loaded_.erase(fileOf(figure)); }
    void dropAll() { loaded_.clear(); }

    static std::string bareName(std::string_view file);  // the last part of the path, up to its first "."

private:
    struct Batch {
        std::vector<std::string> files;
        Owner owner;
        Callback<> done;
    };
    using Read = std::map<std::string, Result<FigureData>>;

    std::string fileOf(std::string_view figure) const;
    std::string introduce(std::string_view figure);
    std::shared_ptr<const FigureData> keep(const std::string& file, Result<FigureData>);
    void readBatch();
    void loadPictures(const std::shared_ptr<Read>&);
    void finishBatch(Read&);

    std::map<std::string, std::shared_ptr<const FigureData>> loaded_;  // by file
    std::map<std::string, std::string, std::less<>> files_;            // by bare name
    std::deque<Batch> batches_;                                        // the first is under way
    std::jthread reader_;
};
