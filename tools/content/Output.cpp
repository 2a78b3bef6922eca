/*
 * Gathers the files of a run as jobs and makes the res folder hold just those and the files of
 * resting steps. step() and add() only queue; write() puts real files in place of queued ones,
 * deletes what is no longer named, brings the jobs up to date on all cores and throws their errors
 * at the end. A ledger carries stamps and keys from run to run, so that unchanged steps rest and
 * unchanged files aren't written again.
 */
#include "tools/content/Output.h"

#include "tools/content/Cache.h"
#include "tools/content/Work.h"

namespace fs = std::filesystem;

namespace {

Output::Job copying(std::string name, const Path& file) {
    return {.name = std::move(name),
            .origin = file.string(),
            .recipe = [file] { return Output::Recipe{readSource(file)}; },
            .stamp = [stamp = stampOf({file})](std::string_view) { return stamp; }};
}

[[noreturn]] void failTwice(const Output::Job& job, const std::string& other) {
    throw DataError(job.origin + ": " + givenTwice("\"" + job.name + "\"", other));
}

}  // namespace

Output::Output(Folders folders)
    : folders_(std::move(folders)),
      ledger_(Json::parse(readFile(ledgerFile()).value_or(""))),
      found_(filesBelow(folders_.res)),
      realStamp_(stampOf(folders_.real)) {}

// The stamp of the real files is part of each step's stamp, so a change among them wakes every
// step. A step also runs again when one of its files is gone from res.
void Output::step(const std::string& name, const std::string& stamp, const std::function<void()>& addFiles) {
    const Json last = ledger_[name];
    if (last["stamp"].toText() == stamp + realStamp_ &&
        std::ranges::all_of(last["files"].members(), [&](const Json::Member& file) { return isThere(file.key); }))
        return keep(name);
    stamps_[name] = stamp + realStamp_;
    step_ = name;
    addFiles();
    step_.clear();
}

void Output::keep(const std::string& step) {
    keptSteps_.push_back({step, ledger_[step]});
    for (const auto& [name, entry] : ledger_[step]["files"].members()) {
        // A resting step is known only by its name, so the job that was added leads the message
        // with its origin.
        if (const auto task = tasks_.find(name); task != tasks_.end()) failTwice(task->second.job, step);
        kept_.emplace(name, step);
    }
}

void Output::add(Job job) {
    if (!staysInside(job.name)) throw DataError(job.origin + ": \"" + job.name + "\" is no name for a resource");
    if (const auto first = tasks_.find(job.name); first != tasks_.end()) failTwice(job, first->second.job.origin);
    if (const auto first = kept_.find(job.name); first != kept_.end()) failTwice(job, first->second);
    const std::string name = job.name;
    tasks_.emplace(name, Task{std::move(job), step_});
}

void Output::add(std::string name, std::string origin, std::string bytes) {
    add({std::move(name), std::move(origin), [bytes = std::move(bytes)] { return Recipe{bytes}; }});
}

void Output::copyFolder(const std::string& name, const Path& folder) {
    for (const std::string& file : filesBelow(folder)) add(copying(name + "/" + file, folder / file));
}

Output::Summary Output::write() {
    takeRealFiles();
    // A run that is cut short must not leave a ledger that describes other files.
    if (!tasks_.empty()) fs::remove(ledgerFile());
    fs::create_directories(folders_.res);
    const size_t deleted = deleteStale();

    std::vector<Task*> tasks;
    for (auto& [name, task] : tasks_) tasks.push_back(&task);
    const std::vector<std::string> errors = onAllCores(
        tasks.size(), [&](size_t i) { withOrigin(tasks[i]->job.origin, [&] { bringUpToDate(*tasks[i]); }); });

    // Without jobs or stamps no step has run, and the old ledger still holds. It is written before
    // the errors are thrown, so files that succeeded keep their keys.
    if (!tasks_.empty() || !stamps_.empty()) *writeFile(ledgerFile(), newLedger().dump());
    if (std::ranges::any_of(tasks, &Task::made)) Cache{folders_.cache}.trimTo(folders_.cacheBytes);
    refuseIfAny(errors);
    return {kept_.size() + tasks.size(), size_t(std::ranges::count_if(tasks, &Task::written)), deleted};
}

// A step is kept only while the real files stay the same, so those among its files are in place.
void Output::takeRealFiles() {
    // Replaces only the job and leaves the task's step as it was. Later folders override earlier
    // ones.
    for (const Path& folder : folders_.real)
        for (const std::string& name : filesBelow(folder))
            if (!kept_.contains(name)) tasks_[name].job = copying(name, folder / name);
}

// Runs before anything is written, because emptied folders must make room: once old/deep/stale is
// gone, old/deep and old go too if empty, and a file may then be named old.
size_t Output::deleteStale() const {
    size_t deleted = 0;
    for (const std::string& name : found_) {
        if (kept_.contains(name) || tasks_.contains(name)) continue;
        deleted += fs::remove(folders_.res / name);
        for (Path folder = Path(name).parent_path(); !folder.empty() && fs::is_empty(folders_.res / folder);
             folder = folder.parent_path())
            fs::remove(folders_.res / folder);
    }
    return deleted;
}

bool Output::isThere(const std::string& name) const {
    return std::ranges::binary_search(found_, name);
}

void Output::bringUpToDate(Task& task) const {
    const Job& job = task.job;
    // A file missing from res is treated as new, whatever the ledger says about it.
    const Json last = isThere(job.name) ? ledger_[task.step]["files"][job.name] : Json();
    if (job.stamp && last["stamp"].toText() == job.stamp(last["sources"].toText())) {
        task.entry = last;
        return;
    }
    const auto [recipe, sources] = job.recipe();
    // The extension belongs to the key because one recipe gives different bytes as png and as jpg.
    const std::string key = digestOf(recipe) + Path(job.name).extension().string();
    task.written = last["key"].toText() != key;
    if (task.written) *writeFile(folders_.res / job.name, bytesOf(task, recipe, key));
    task.entry =
        job.stamp ? Json{{"key", key}, {"sources", sources}, {"stamp", job.stamp(sources)}} : Json{{"key", key}};
}

std::string Output::bytesOf(Task& task, const std::string& recipe, const std::string& key) const {
    if (!task.job.make) return recipe;
    const Cache cache{folders_.cache};
    if (auto kept = cache.find(key)) return std::move(*kept);
    std::string bytes = task.job.make(recipe);
    cache.keep(key, bytes);
    task.made = true;
    return bytes;
}

Json Output::newLedger() const {
    std::map<std::string, std::string> stamps = stamps_;
    std::map<std::string, std::vector<Json::Member>> files;
    for (const auto& [name, task] : tasks_) {
        std::string& stamp = stamps[task.step];
        // bringUpToDate() sets the entry last, so a job that threw has none. Spoiling the stamp
        // makes the whole step run again next time.
        if (!task.entry.exists()) stamp = "failed";
        files[task.step].push_back({name, task.entry});
    }
    std::vector<Json::Member> pages = keptSteps_;
    for (const auto& [step, stamp] : stamps)
        pages.push_back({step, {{"stamp", stamp}, {"files", Json::object(files[step])}}});
    return Json::object(pages);
}

// The ledger lies beside the folder and not in it, or the next run would list it and delete it as
// stale.
Path Output::ledgerFile() const {
    return folders_.res.string() + ".json";
}
