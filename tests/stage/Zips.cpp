/*
 * Builds an archive in a temporary folder with libzip and gives back the file's bytes.
 */
#include "stage/Zips.h"

#include <zip.h>

#include "stage/TempFolder.h"

std::string zipOf(const std::vector<std::pair<std::string, std::string>>& files) {
    constexpr time_t fixedTime = 1'700'000'000;  // the same files give the same bytes
    const TempFolder folder;
    const Path path = folder / "made.zip";
    zip_t* archive = zip_open(path.c_str(), ZIP_CREATE, nullptr);
    for (const auto& [name, bytes] : files) {
        // The bytes aren't copied, and libzip reads them only in `zip_close`, so `files` must stay
        // unchanged until then.
        zip_source_t* source = zip_source_buffer(archive, bytes.data(), bytes.size(), 0);
        const int64_t index = zip_file_add(archive, name.c_str(), source, 0);
        if (index < 0) throw std::runtime_error(name + ": " + zip_strerror(archive));
        zip_file_set_mtime(archive, uint64_t(index), fixedTime, 0);
    }
    zip_close(archive);
    return readFile(path).value();
}
