#include "tools/content/Output.h"

#include <atomic>

#include "tools/content/Work.h"

namespace fs = std::filesystem;

namespace {

std::function<std::string()> reading(const Path& file) {
    return [file] { return readSource(file); };
}

}  // namespace

void Output::add(Job job) {
    if (!staysInside(job.name)) throw DataError(job.origin + ": \"" + job.name + "\" is no name for a resource");
    if (const auto first = jobs_.find(job.name); first != jobs_.end())
        throw DataError(job.origin + ": \"" + job.name + "\" is given twice, first at " + first->second.origin);
    const std::string name = job.name;
    jobs_.emplace(name, std::move(job));
}

void Output::add(std::string name, std::string origin, std::string bytes) {
    add({std::move(name), std::move(origin), [bytes = std::move(bytes)] { return bytes; }});
}

void Output::copy(std::string name, const Path& file) {
    add({std::move(name), file.string(), reading(file)});
}

void Output::copyFolder(const std::string& name, const Path& folder) {
    for (const std::string& file : filesBelow(folder)) copy(name + "/" + file, folder / file);
}

bool Output::isCurrent(const std::string& stamp) const {
    const Json ledger = Json::parse(readFile(ledgerFile()).value_or(""));
    if (ledger["stamp"].toText() != stamp) return false;
    return std::ranges::all_of(ledger["files"].members(),
                               [&](const Json::Member& file) { return fs::exists(folders_.res / file.key); });
}

Output::Summary Output::write(const std::string& stamp) {
    takeRealFiles();
    const Json before = Json::parse(readFile(ledgerFile()).value_or(""))["files"];
    fs::remove(ledgerFile());  // a run that is cut short must not leave a ledger that describes other files
    fs::create_directories(folders_.res);
    const size_t deleted = deleteStale();

    std::vector<const Job*> jobs;
    for (const auto& [name, job] : jobs_) jobs.push_back(&job);
    std::vector<Json::Member> keys(jobs.size());
    std::atomic<size_t> written = 0;
    const std::string errors = onAllCores(jobs.size(), [&](size_t i) {
        const Job& job = *jobs[i];
        withOrigin(job.origin, [&] {
            const std::string recipe = job.recipe();
            const std::string key = digestOf(recipe) + Path(job.name).extension().string();
            if (before[job.name].toText() != key || !fs::exists(folders_.res / job.name)) {
                *writeFile(folders_.res / job.name, bytesOf(job, recipe, key));
                ++written;
            }
            keys[i] = {job.name, key};
        });
    });

    *writeFile(ledgerFile(), Json{{"stamp", errors.empty() ? stamp : "failed"}, {"files", Json::object(keys)}}.dump());
    if (!errors.empty()) throw DataError(errors);
    return {jobs.size(), written, deleted};
}

void Output::takeRealFiles() {
    for (const Path& folder : folders_.real)
        for (const std::string& name : filesBelow(folder))
            jobs_[name] = {name, (folder / name).string(), reading(folder / name)};
}

std::string Output::bytesOf(const Job& job, const std::string& recipe, const std::string& key) const {
    if (!job.make) return recipe;
    if (folders_.cache.empty()) return job.make(recipe);
    if (auto kept = readFile(folders_.cache / key)) return std::move(*kept);
    std::string bytes = job.make(recipe);
    std::ignore = writeFile(folders_.cache / key, bytes);  // a cache that can't be written only costs time
    return bytes;
}

size_t Output::deleteStale() const {
    size_t deleted = 0;
    for (const std::string& name : filesBelow(folders_.res)) {
        if (jobs_.contains(name)) continue;
        deleted += fs::remove(folders_.res / name);
        for (Path folder = Path(name).parent_path(); !folder.empty() && fs::is_empty(folders_.res / folder);
             folder = folder.parent_path())
            fs::remove(folders_.res / folder);
    }
    return deleted;
}

Path Output::ledgerFile() const {
    return folders_.res.string() + ".json";
}
