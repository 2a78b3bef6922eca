#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Json.h"
#include "engine/base/Result.h"

using Path = std::filesystem::path;

// The bytes of a file, or nothing when it can't be read.
std::optional<std::string> readFile(const Path&);
// Makes the missing folders and replaces the file in one step: readers see the old bytes or the new, never a part.
enum class Readers { anyone, ownerOnly };
Status writeFile(const Path&, std::string_view bytes, Readers = Readers::anyone);
Result<Json> readJsonFile(const Path&);

// Text from a server may name a file only when this holds: not empty, no separator, no "..".
bool isPlainName(std::string_view);
// A relative name that stays inside the folder it is joined to: "a/b.png", not "/a" or "a/../../b".
bool staysInside(std::string_view);

// The folder of the running program.
Path programFolder();

// Finds resources by name ("IMGUI/Common/close.png") along the search path, and knows the folder that the game may
// write to. A missing file raises no fuss; a name that would leave its folder is missing.
class Files {
public:
    explicit Files(Path writable) : writable_(std::move(writable)) {}

    const Path& writable() const { return writable_; }
    void addSearchPath(Path folder) { searchPath_.push_back(std::move(folder)); }
    const std::vector<Path>& searchPath() const { return searchPath_; }

    std::optional<Path> find(std::string_view name) const;
    bool exists(std::string_view name) const { return find(name).has_value(); }
    std::optional<std::string> read(std::string_view name) const;
    Result<Json> readJson(std::string_view name) const;  // errors and places start with `name`

private:
    Path writable_;
    std::vector<Path> searchPath_;
};
