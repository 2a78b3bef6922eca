#include "engine/base/Zip.h"

#include <zip.h>

#include <fstream>
#include <memory>
#include <set>

namespace fs = std::filesystem;

namespace {

using Archive = std::unique_ptr<zip_t, decltype(&zip_discard)>;
using Entry = std::unique_ptr<zip_file_t, decltype(&zip_fclose)>;

Archive openArchive(const Path& path) {
    int code = 0;
    if (zip_t* archive = zip_open(path.c_str(), ZIP_RDONLY, &code)) return {archive, zip_discard};
    throw DataError(code == ZIP_ER_NOENT ? "no such file" : "not a whole zip archive");
}

// The library compares the checksum when it reaches the entry's end.
void extract(zip_t* archive, uint64_t index, const Path& path, const std::stop_token& stop) {
    const Entry entry(zip_fopen_index(archive, index, 0), zip_fclose);
    if (!entry) throw DataError(zip_strerror(archive));
    fs::create_directories(path.parent_path());
    std::ofstream file(path, std::ios::binary);
    char buffer[32 << 10];
    while (const int64_t count = zip_fread(entry.get(), buffer, sizeof buffer)) {
        if (count < 0) throw DataError(zip_file_strerror(entry.get()));
        if (stop.stop_requested()) throw DataError("stopped");
        file.write(buffer, count);
    }
    if (!file.flush()) throw DataError("can't write " + path.filename().string());
}

std::set<Path> extractAll(zip_t* archive, const Path& folder, const std::stop_token& stop) {
    std::set<Path> names;
    for (int64_t index = 0; index < zip_get_num_entries(archive, 0); ++index) {
        const char* name = zip_get_name(archive, uint64_t(index), 0);
        if (!name || !staysInside(name)) throw DataError("an entry's name leaves the folder");
        if (std::string_view(name).ends_with('/')) continue;
        extract(archive, uint64_t(index), folder / name, stop);
        names.insert(Path(name).lexically_normal());
    }
    return names;
}

// All that can be foreseen to fail does so before the first file moves.
void moveAll(const std::set<Path>& names, const Path& from, const Path& to) {
    for (const Path& name : names) {
        fs::create_directories((to / name).parent_path());
        if (fs::is_directory(to / name)) throw DataError(name.string() + " is a folder here");
    }
    for (const Path& name : names) fs::rename(from / name, to / name);
}

}  // namespace

Status unpackZip(const Path& archive, const Path& folder, std::stop_token stop) {
    const Path beside = (folder.has_filename() ? folder : folder.parent_path()).string() + ".unpacking";
    Status result = Done{};
    try {
        fs::remove_all(beside);
        moveAll(extractAll(openArchive(archive).get(), beside, stop), beside, folder);
    } catch (const std::runtime_error& error) {
        result = Failure{archive.filename().string() + ": " + error.what()};
    }
    std::error_code ignored;
    fs::remove_all(beside, ignored);
    return result;
}
