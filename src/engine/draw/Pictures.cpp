/*
 * Finds pictures by name and brings their files into memory in two ways. `get` reads a size at
 * once and leaves the pixels to the decoder threads, while `load` has whole files read on one
 * thread and takes the results in through the director's queue. Both record what came from files
 * with `keep`, which also trims now and then. The workers' tasks don't touch the entries, which
 * have no lock: calls to this class must not overlap.
 */
#include "engine/draw/Pictures.h"

#include <SDL_thread.h>

#include <condition_variable>
#include <deque>
#include <fstream>
#include <thread>

#include "engine/base/Log.h"
#include "engine/draw/Bitmap.h"
#include "engine/scene/Director.h"
#include "engine/scene/Guard.h"

namespace {

Result<Picture> readPicture(const Path& path) {
    const auto bytes = readFile(path);
    if (!bytes) return Failure{"can't be read"};
    Result<Image> image = Image::decode(*bytes);
    if (!image) return Failure{image.error()};
    return Picture(std::move(*image));
}

Result<Picture> measurePicture(const Path& path) {
    auto bytes = readFile(path);
    if (!bytes) return Failure{"can't be read"};
    const Result<Size> size = Image::measure(*bytes);
    if (!size) return Failure{size.error()};
    return Picture(*size, std::move(*bytes));
}

// By the start of its file, which nearly always holds the header.
Result<Size> sizeIn(const Path& path) {
    std::array<char, 4096> start{};
    std::ifstream file(path, std::ios::binary);
    if (!file) return Failure{"can't be read"};
    file.read(start.data(), start.size());
    const Result<Size> size = Image::measure({start.data(), size_t(file.gcount())});
    // At the end of the file there is no more to look at. Otherwise a JPEG's metadata may have
    // pushed the size beyond the first 4096 bytes, and the whole file is read.
    return size || file.eof() ? size : Image::measure(readFile(path).value_or(""));
}

size_t bytesOf(const Picture& picture) {
    return size_t(picture.size().width) * size_t(picture.size().height) * sizeof(Color);
}

// One call of `load`.
struct Batch {
    Owner owner;
    Callback<> done;
    Pictures::Progress progress;
    int total;
    int finished = 0;

    void finishOne() {
        ++finished;
        if (owner) guarded([this] { progress(finished, total); });
        // The owner is asked about again, since `progress` may have ended it.
        if (owner && finished == total) done();
    }
};

}  // namespace

// Does tasks on threads of its own, beginning them in the order asked for. Its end drops those that have not begun.
class Pictures::Workers {
public:
    explicit Workers(unsigned threads) {
        for (unsigned i = 0; i < threads; ++i)
            threads_.emplace_back([this](const std::stop_token& stop) { work(stop); });
    }
    void add(std::function<void()> task) {
        {
            const std::scoped_lock lock(mutex_);
            tasks_.push_back(std::move(task));
        }
        changed_.notify_one();
    }

private:
    std::function<void()> next(const std::stop_token& stop) {
        std::unique_lock lock(mutex_);
        changed_.wait(lock, stop, [this] { return !tasks_.empty(); });
        // Comes before the queue is looked at, so a stop wins over waiting tasks. The empty
        // function ends the loop in `work`.
        if (stop.stop_requested()) return {};
        std::function<void()> task = std::move(tasks_.front());
        tasks_.pop_front();
        return task;
    }

    void work(const std::stop_token& stop) {
        while (const auto task = next(stop)) task();
        SDL_TLSCleanup();  // frees this thread's error text
    }

    std::mutex mutex_;
    std::condition_variable_any changed_;
    std::deque<std::function<void()>> tasks_;
    // Declared last and so destroyed first: each thread is told to stop and joined while the mutex
    // and the queue still exist.
    std::vector<std::jthread> threads_;
};

// Defined here, where `Workers` is complete, as the `unique_ptr`s need it to be for deleting one.
Pictures::Pictures() = default;
Pictures::~Pictures() = default;

// That a file is missing is not remembered: an update may bring it.
Picture Pictures::get(std::string_view name) {
    if (const auto found = entries_.find(name); found != entries_.end()) {
        // Trimming goes by this number, the highest being the latest asked for.
        found->second.lastAsked = ++askings_;
        return found->second.picture;
    }
    const auto path = the<Files>().find(name);
    if (!path) return {};
    if (lazy) return keep(std::string(name), measurePicture(*path));
    const Result<Size> size = sizeIn(*path);
    // Without bytes the picture has a size but no pixels; the task started below supplies them. A
    // file that can't be measured gets a blank entry, so it isn't tried again while that stays.
    const Picture picture = keep(std::string(name), size ? Result(Picture(*size, "")) : Failure{size.error()});
    if (picture) {
        // From 2 to 8 threads: 6 cores give 5, and an unknown number, reported as 0, gives 2.
        if (!decoders_)
            decoders_ = std::make_unique<Workers>(std::clamp(std::thread::hardware_concurrency(), 3u, 9u) - 1);
        decoders_->add(picture.bitmap_->startDecoding(
            *path, [&director = the<Director>(), file = std::string(name)](const std::string& error) {
                // Posted, because this runs on a decoder's thread.
                director.post([file, error] { logWarning(file + ": " + error); });
            }));
    }
    return picture;
}

Picture Pictures::add(std::string_view name, Image image) {
    const Picture picture(std::move(image));
    // Replaces an entry of that name; whoever holds the old picture keeps it. Not being from a
    // file exempts it from `dropAll` and `trimTo`.
    entries_.insert_or_assign(std::string(name), Entry{.picture = picture, .fromFile = false});
    return picture;
}

Picture Pictures::keep(const std::string& name, Result<Picture> read) {
    if (!read) logWarning(name + ": " + read.error());
    const Picture picture = read ? *read : Picture();
    entries_.emplace(name, Entry{picture, ++askings_});
    bytesSinceTrim_ += bytesOf(picture);
    // With a budget of 128 MiB, a trim comes after more than 8 MiB of new pictures instead of
    // after each. The new one survives it, as `picture` still shares its bitmap.
    if (bytesSinceTrim_ > unusedBudget / 16) trimTo(unusedBudget);
    return picture;
}

void Pictures::load(std::vector<std::string> names, Owner owner, Callback<> done, Progress progress) {
    // Even with nothing to load, `done` comes later and not during this call.
    if (names.empty())
        return the<Director>().post([owner, done] {
            if (owner) done();
        });
    // A single thread, so the files are read in the order of their names.
    if (!loader_ && !lazy) loader_ = std::make_unique<Workers>(1);
    const auto batch = std::make_shared<Batch>(owner, std::move(done), std::move(progress), int(names.size()));
    for (const std::string& name : names) {
        // No path for a name already in memory or a missing file; such a name is only counted as
        // finished.
        const auto path = has(name) ? std::nullopt : the<Files>().find(name);
        const auto finish = [this, batch, name, wasRead = path.has_value()](Result<Picture> read) {
            // Asked again, since `get` or a repeated name may have brought the picture in
            // meanwhile. The entry that is there stays.
            if (wasRead && !has(name)) keep(name, std::move(read));
            batch->finishOne();
        };
        // The capture measures the file right here, within this call; only `finish` waits for the
        // director.
        if (lazy)
            the<Director>().post([finish, read = path ? measurePicture(*path) : Picture()] { finish(read); });
        else
            loader_->add([&director = the<Director>(), path, finish] {
                // The capture reads and decodes on the loader's thread, before the post hands over
                // the result.
                director.post([finish, read = path ? readPicture(*path) : Picture()] { finish(read); });
            });
    }
}

void Pictures::drop(std::string_view name) {
    entries_.erase(std::string(name));
}

void Pictures::dropAll() {
    std::erase_if(entries_, [](const auto& entry) { return entry.second.fromFile; });
}

void Pictures::trimTo(size_t unusedBytes) {
    bytesSinceTrim_ = 0;
    std::vector<decltype(entries_)::iterator> unused;
    // A count of 1 means that the entry alone holds the bitmap; a copy or region elsewhere raises
    // it. Blank entries have a count of 0 and stay.
    for (auto entry = entries_.begin(); entry != entries_.end(); ++entry)
        if (entry->second.fromFile && entry->second.picture.bitmap_.use_count() == 1) unused.push_back(entry);
    std::ranges::sort(unused, std::greater(), [](const auto& entry) { return entry->second.lastAsked; });
    size_t bytes = 0;
    // From the latest asked for to the oldest. With 10 MiB allowed, pictures of 6, 3 and 4 MiB add
    // up to 6, 9 and 13, so the third goes, and so would whatever is older, however small. Erasing
    // from a map leaves the other iterators valid.
    for (const auto& entry : unused) {
        bytes += bytesOf(entry->second.picture);
        if (bytes > unusedBytes) entries_.erase(entry);
    }
}
