#pragma once

#include "engine/base/Files.h"

// A fresh folder that is deleted with all it holds.
class TempFolder {
public:
    TempFolder();
    TempFolder(const TempFolder&) = delete;
    ~TempFolder();

    const Path& path() const { return path_; }
    Path operator/(std::string_view name) const { return path_ / name; }
    Path write(std::string_view name, std::string_view bytes) const;

private:
    Path path_;
};
