/*
 * Stores files under their keys in one folder and uses their modification times as the record of
 * last use, by which trimTo() chooses what to delete.
 */
#include "tools/content/Cache.h"

namespace fs = std::filesystem;

std::optional<std::string> Cache::find(const std::string& key) const {
    if (folder.empty()) return {};
    std::error_code ignored;
    // Marks the file as used just now; if there is none, only the ignored error is set.
    fs::last_write_time(folder / key, fs::file_time_type::clock::now(), ignored);
    return readFile(folder / key);
}

void Cache::keep(const std::string& key, std::string_view bytes) const {
    if (!folder.empty()) std::ignore = writeFile(folder / key, bytes);
}

void Cache::trimTo(uintmax_t bytes) const {
    std::error_code gone;
    std::vector<std::pair<fs::directory_entry, uintmax_t>> files;
    uintmax_t total = 0;
    for (const fs::directory_entry& file : fs::directory_iterator(folder, gone))
        if (const uintmax_t size = file.file_size(gone); !gone) total += files.emplace_back(file, size).second;
    if (total <= bytes) return;

    std::multimap<fs::file_time_type, size_t> byAge;
    for (size_t i = 0; i < files.size(); ++i) byAge.emplace(files[i].first.last_write_time(gone), i);
    // Stops before byAge runs out, since a total of 0 exceeds no limit.
    for (auto oldest = byAge.begin(); total > bytes; ++oldest) {
        const auto& [file, size] = files[oldest->second];
        fs::remove(file, gone);
        total -= size;
    }
}
