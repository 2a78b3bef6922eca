/*
 * Makes a folder under a unique name and removes it with the object.
 */
#include "stage/TempFolder.h"

#include <cstdlib>

TempFolder::TempFolder() {
    std::string pattern = std::filesystem::temp_directory_path() / "kingdoms-test-XXXXXX";
    if (!mkdtemp(pattern.data())) throw std::runtime_error("can't make " + pattern);
    path_ = pattern;
}

TempFolder::~TempFolder() {
    // Errors are dropped, since a destructor must not throw.
    std::error_code ignored;
    std::filesystem::remove_all(path_, ignored);
}

Path TempFolder::write(std::string_view name, std::string_view bytes) const {
    *writeFile(path_ / name, bytes);
    return path_ / name;
}
