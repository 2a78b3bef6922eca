/*
 * Reads whole files, replaces files by way of a draft, and checks names before they are joined to
 * a folder. A lookup in Files passes staysInside first and then tries the search path in order;
 * reading and JSON parsing build on its answer. A file that can't be read gives an empty optional,
 * which the JSON functions turn into a Failure with the name in it.
 */
#include "engine/base/Files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <cerrno>

namespace fs = std::filesystem;

namespace {

bool writeAll(int file, std::string_view bytes) {
    while (!bytes.empty()) {
        const ssize_t written = ::write(file, bytes.data(), bytes.size());
        // A signal may interrupt the call, and a write may take just part of the bytes; in both
        // cases the loop goes on with the rest.
        if (written < 0 && errno != EINTR) return false;
        if (written > 0) bytes.remove_prefix(size_t(written));
    }
    return true;
}

bool readAll(int file, std::string& bytes) {
    for (size_t at = 0; at < bytes.size();) {
        const ssize_t count = ::read(file, &bytes[at], bytes.size() - at);
        // Zero means the file ended early, having shrunk since its size was taken. That fails, as
        // the tail would otherwise be zero bytes.
        if (count == 0 || (count < 0 && errno != EINTR)) return false;
        if (count > 0) at += size_t(count);
    }
    return true;
}

Result<Json> jsonOf(const std::optional<std::string>& text, std::string_view name) {
    if (!text) return Failure{std::string(name) + ": no such file"};
    return Json::read(*text, name);
}

}  // namespace

// The size is that of the opened file: by now its name may stand for another.
std::optional<std::string> readFile(const Path& path) {
    const int file = ::open(path.c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK);  // waits for no pipe
    if (file < 0) return {};
    struct stat status {};
    const bool regular = ::fstat(file, &status) == 0 && S_ISREG(status.st_mode);
    // An empty regular file gives an empty string, while a folder or a pipe gives nothing.
    std::string bytes(regular ? size_t(status.st_size) : 0, '\0');
    const bool whole = regular && readAll(file, bytes);
    ::close(file);
    return whole ? std::optional(std::move(bytes)) : std::nullopt;
}

Status writeFile(const Path& path, std::string_view bytes, Readers readers) {
    static std::atomic<unsigned> serial;
    const auto failure = [&] { return Failure{path.string() + ": " + std::generic_category().message(errno)}; };
    std::error_code ignored;  // opening the file says what is wrong
    fs::create_directories(path.parent_path(), ignored);

    // The process id and the serial keep drafts of other processes and threads apart. The draft
    // lies beside its target because rename can't cross file systems.
    const std::string draft = path.string() + "." + std::to_string(getpid()) + "-" + std::to_string(serial++) + ".tmp";
    const int file = ::open(draft.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC | O_NOFOLLOW,
                            readers == Readers::ownerOnly ? 0600 : 0666);
    if (file < 0) return failure();
    // The bytes must reach the disk before the rename, or a power cut could leave the new name on
    // an incomplete file.
    const bool written = writeAll(file, bytes) && ::fsync(file) == 0;
    // Closing comes first in the condition, so the file is closed even after a failed write.
    if (::close(file) == 0 && written && ::rename(draft.c_str(), path.c_str()) == 0) return Done{};
    // Built before unlink, which may change errno.
    Failure why = failure();
    ::unlink(draft.c_str());
    return why;
}

Result<Json> readJsonFile(const Path& path) {
    return jsonOf(readFile(path), path.filename().string());
}

bool isPlainName(std::string_view name) {
    // Stricter than staysInside: ".." is refused even within a name, as in "a..b".
    return staysInside(name) && name != "." && name.find('/') == name.npos && name.find("..") == name.npos;
}

bool staysInside(std::string_view name) {
    // The length of 3 is given because the zero byte would otherwise end the set.
    if (name.empty() || name.front() == '/' || name.find_first_of(std::string_view("\\:\0", 3)) != name.npos)
        return false;
    // Compares whole parts: "a..b/c" passes, "a/../b" does not, although it would lead back
    // inside.
    return std::ranges::none_of(Path(name), [](const Path& part) { return part == ".."; });
}

Path programFolder() {
    std::error_code error;
    const Path program = fs::read_symlink("/proc/self/exe", error);
    return error ? Path(".") : program.parent_path();
}

std::optional<Path> Files::find(std::string_view name) const {
    if (!staysInside(name)) return {};
    std::error_code error;
    // The first folder that has the file wins. With the error code, a folder that can't be looked
    // into counts as a miss and throws nothing.
    for (const Path& folder : searchPath_)
        if (Path path = folder / name; fs::is_regular_file(path, error)) return path;
    return {};
}

std::optional<std::string> Files::read(std::string_view name) const {
    const auto path = find(name);
    return path ? readFile(*path) : std::nullopt;
}

Result<Json> Files::readJson(std::string_view name) const {
    return jsonOf(read(name), name);
}
