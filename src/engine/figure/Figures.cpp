/*
 * Keeps one shared copy of each figure file's data, loaded at once by `get` or in the background
 * by `load`. A batch goes from `readBatch` to the reader thread, which reads and parses, then
 * through `loadPictures` to `finishBatch`, which stores the data, starts what has queued up and
 * calls back. The thread works on its own list of paths and on the shared `Read`, and leaves the
 * maps and the queue alone. The batch under way stays at the front of the queue until it is
 * finished.
 */
#include "engine/figure/Figures.h"

#include <set>

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/draw/Pictures.h"
#include "engine/scene/Director.h"
#include "engine/scene/Guard.h"

std::string Figures::bareName(std::string_view file) {
    // Without a slash `rfind` gives npos, and adding 1 wraps to 0, so nothing is removed.
    file.remove_prefix(file.rfind('/') + 1);
    return std::string(file.substr(0, file.find('.')));
}

std::string Figures::fileOf(std::string_view figure) const {
    const auto known = files_.find(figure);
    return known == files_.end() ? std::string(figure) : known->second;
}

// Learns the bare name of a file, and answers the file.
std::string Figures::introduce(std::string_view figure) {
    const std::string file = fileOf(figure), name = bareName(file);
    // When two files share a bare name, the one asked for last owns it.
    if (name != file) files_[name] = file;
    return file;
}

std::shared_ptr<const FigureData> Figures::get(std::string_view figure) {
    const std::string file = introduce(figure);
    if (const auto found = loaded_.find(file); found != loaded_.end()) return found->second;
    // A missing file is not remembered: a download may yet bring it.
    const auto text = the<Files>().read(file);
    return text ? keep(file, FigureData::read(*text, file)) : std::make_shared<FigureData>();
}

std::shared_ptr<const FigureData> Figures::keep(const std::string& file, Result<FigureData> read) {
    // A broken file is stored as empty data, so it is not read and logged again until it is
    // dropped.
    if (!read) logError(read.error());
    const auto data = std::make_shared<FigureData>(read ? std::move(*read) : FigureData{});
    // The pictures must be filled in here, while the data can still be changed; afterwards it is
    // shared as const.
    for (FigureData::Bone& bone : data->bones)
        for (FigureData::Display& display : bone.displays) display.picture = the<Pictures>().get(display.file);
    return loaded_[file] = data;
}

void Figures::load(std::vector<std::string> files, Owner owner, Callback<> done) {
    for (std::string& file : files) file = introduce(file);
    batches_.push_back({std::move(files), std::move(owner), std::move(done)});
    // With a batch already under way, the new one waits for `finishBatch` to start it.
    if (batches_.size() == 1) readBatch();
}

// A batch takes two frames at least, so all that have queued up go as one.
void Figures::readBatch() {
    if (batches_.size() > 1) {
        const std::deque<Batch> queued = std::exchange(batches_, {});
        std::vector<std::string> files;
        for (const Batch& batch : queued) files.insert(files.end(), batch.files.begin(), batch.files.end());
        batches_.push_back({std::move(files), *this, [queued] {
                                // Each owner is checked just before its own call, since an earlier
                                // call may have ended it.
                                for (const Batch& batch : queued)
                                    if (batch.owner) guarded([&batch] { batch.done(); });
                            }});
    }
    std::map<std::string, Path> paths;
    // Files already in memory or not found are left out, yet the batch still runs to its end and
    // calls back.
    for (const std::string& file : batches_.front().files)
        if (const auto path = has(file) ? std::nullopt : the<Files>().find(file)) paths[file] = *path;
    const auto read = std::make_shared<Read>();
    const std::function<void()> goOn = whileAlive([this, read] { loadPictures(read); });
    // Assigning to a running `jthread` joins it first. That wait is short: the previous reader
    // posted its result as its last step.
    reader_ = std::jthread([paths = std::move(paths), read, goOn, &director = the<Director>()] {
        for (const auto& [file, path] : paths)
            if (const auto text = readFile(path)) read->emplace(file, FigureData::read(*text, file));
        director.post(goOn);
    });
    if (the<Pictures>().lazy) reader_.join();
}

void Figures::loadPictures(const std::shared_ptr<Read>& read) {
    // A set, so that a picture used by many displays is asked for once.
    std::set<std::string> pictures;
    for (const auto& [file, data] : *read) {
        if (!data) continue;
        for (const FigureData::Bone& bone : data->bones)
            for (const FigureData::Display& display : bone.displays) pictures.insert(display.file);
    }
    the<Pictures>().load({pictures.begin(), pictures.end()}, *this, [this, read] { finishBatch(*read); });
}

void Figures::finishBatch(Read& read) {
    for (auto& [file, data] : read)
        if (!has(file)) keep(file, std::move(data));
    // The batch leaves the queue and the next one starts before `done` runs. If `done` ran first
    // and called `load` on an empty queue, that batch would be started twice. Nothing of this
    // object is used after the call.
    const Batch batch = std::move(batches_.front());
    batches_.pop_front();
    if (!batches_.empty()) readBatch();
    if (batch.owner) batch.done();
}
