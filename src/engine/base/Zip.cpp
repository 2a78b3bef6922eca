/*
 * Builds zip archives in memory and unpacks them into a folder, both with libzip. Unpacking goes
 * through a folder beside the target: `extractAll` writes the files there and returns their names,
 * then `moveAll` renames them into place. `unpackZip` turns the runtime errors of these steps into
 * a `Failure`.
 */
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
    // Zero ends the loop; a negative count is an error and must be caught before it serves as a
    // length. A stop request is noticed between blocks of 32 KiB.
    while (const int64_t count = zip_fread(entry.get(), buffer, sizeof buffer)) {
        if (count < 0) throw DataError(zip_file_strerror(entry.get()));
        if (stop.stop_requested()) throw DataError("stopped");
        file.write(buffer, count);
    }
    // The stream doesn't throw by itself. A failed opening or write leaves it in a failed state,
    // which shows here.
    if (!file.flush()) throw DataError("can't write " + path.filename().string());
}

std::set<Path> extractAll(zip_t* archive, const Path& folder, const std::stop_token& stop) {
    std::set<Path> names;
    for (int64_t index = 0; index < zip_get_num_entries(archive, 0); ++index) {
        const char* name = zip_get_name(archive, uint64_t(index), 0);
        if (!name || !staysInside(name)) throw DataError("an entry's name leaves the folder");
        // Folder entries hold no bytes. `extract` makes the folders that files need, so an empty
        // folder isn't created.
        if (std::string_view(name).ends_with('/')) continue;
        extract(archive, uint64_t(index), folder / name, stop);
        // In normal form "a/./b" and "a/b" are one name; as two, the second rename would find its
        // source already gone.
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

std::string zipOf(const std::vector<ZipEntry>& entries) {
    constexpr time_t fixedTime = 1'700'000'000;
    const std::unique_ptr<zip_source_t, decltype(&zip_source_free)> memory(
        zip_source_buffer_create(nullptr, 0, 0, nullptr), zip_source_free);
    Archive archive(zip_open_from_source(memory.get(), ZIP_TRUNCATE, nullptr), zip_discard);
    if (!archive) throw std::runtime_error("can't begin a zip archive");
    // Closing or discarding the archive gives up one reference to the source. This extra one keeps
    // the bytes readable afterwards.
    zip_source_keep(memory.get());
    for (const auto& [name, bytes] : entries) {
        // The source only points at the entry's bytes, and libzip reads them in `zip_close`, so
        // `entries` must stay unchanged until then.
        zip_source_t* source = zip_source_buffer(archive.get(), bytes.data(), bytes.size(), 0);
        const int64_t index = zip_file_add(archive.get(), name.c_str(), source, 0);
        if (index < 0) {
            // libzip takes over a source only when adding succeeds.
            zip_source_free(source);
            throw std::runtime_error(name + ": " + zip_strerror(archive.get()));
        }
        zip_file_set_mtime(archive.get(), uint64_t(index), fixedTime, 0);
        if (name.ends_with(".png") || name.ends_with(".jpg"))
            zip_set_file_compression(archive.get(), uint64_t(index), ZIP_CM_STORE, 0);
    }
    if (zip_close(archive.get()) != 0) throw std::runtime_error(zip_strerror(archive.get()));
    // A successful `zip_close` has freed the archive, so the deleter must not run as well. After a
    // failed one it still has to.
    static_cast<void>(archive.release());

    zip_stat_t made{};
    if (zip_source_stat(memory.get(), &made) != 0 || zip_source_open(memory.get()) != 0) return {};
    std::string bytes(made.size, '\0');
    zip_source_read(memory.get(), bytes.data(), bytes.size());
    zip_source_close(memory.get());
    return bytes;
}

Status unpackZip(const Path& archive, const Path& folder, std::stop_token stop) {
    // Behind a trailing slash the file name is empty: "data/" must give "data.unpacking", not
    // "data/.unpacking" inside the folder.
    const Path beside = (folder.has_filename() ? folder : folder.parent_path()).string() + ".unpacking";
    Status result = Done{};
    try {
        fs::remove_all(beside);
        moveAll(extractAll(openArchive(archive).get(), beside, stop), beside, folder);
    } catch (const std::runtime_error& error) {
        result = Failure{archive.filename().string() + ": " + error.what()};
    }
    std::error_code ignored;
    // This overload reports through the error code instead of throwing, so a failed cleanup
    // doesn't replace the result.
    fs::remove_all(beside, ignored);
    return result;
}
