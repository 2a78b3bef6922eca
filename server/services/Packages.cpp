/*
 * Serves zips of resource folders, and tells an edition where its zip is and how big. answer()
 * finds the path's folders in the content's rules and leaves the packing to the answer's work,
 * whose result stays in zips_ for later requests. offerFor() goes by the same rules and lists
 * files the same way.
 */
#include "server/services/Packages.h"

#include "engine/base/Zip.h"

namespace {

constexpr std::string_view zipsPath = "/cdn/game_zip/", versionsPath = "/package_version";

std::set<Path> filesOf(const Json& folders, const Content& content) {
    // A set, so that a file under two of the folders goes in once. A folder that doesn't exist
    // adds nothing.
    std::set<Path> files;
    std::error_code missing;
    for (const Json& folder : folders.items())
        for (const auto& entry :
             std::filesystem::recursive_directory_iterator(content.resources() / folder.toText(), missing))
            if (entry.is_regular_file()) files.insert(entry.path());
    return files;
}

std::vector<ZipEntry> entriesFor(const std::set<Path>& files, const Path& resources) {
    std::vector<ZipEntry> entries;
    for (const Path& file : files)
        entries.push_back({("res" / file.lexically_relative(resources)).generic_string(), readFile(file).value()});
    return entries;
}

}  // namespace

bool Packages::serves(std::string_view path) {
    return path.starts_with(zipsPath) || path.starts_with(versionsPath);
}

HttpServer::Answer Packages::answer(std::string_view path, const Content& content) {
    if (path.starts_with(versionsPath)) return {.body = "1"};
    const Json folders = content.own("packages").need("packages")[path.substr(1)];
    if (!folders.exists()) return {.status = 404};
    std::shared_ptr<std::string>& zip = zips_[std::string(path)];
    // An empty text stands for a zip yet to be made. Requests that come meanwhile share it, and
    // the first work to run fills it.
    if (!zip) zip = std::make_shared<std::string>();
    return {.work =
                [zip, files = filesOf(folders, content), resources = content.resources()] {
                    if (zip->empty()) *zip = zipOf(entriesFor(files, resources));
                },
            .then = [zip] { return HttpServer::Answer{.body = *zip}; }};
}

Json Packages::offerFor(const Json& edition, const std::string& address, const Content& content) {
    const Json rules = content.own("packages");
    if (std::ranges::count(rules.need("split_editions").items(), edition) == 0) return {};
    const std::string path = rules.need("split").needText();
    uintmax_t bytes = 0;
    for (const Path& file : filesOf(rules.need("packages").need(path), content)) bytes += file_size(file);
    // The size is that of the files before packing, in millions of bytes rounded up to tenths:
    // 12340000 gives 123.4, then 124, then 12.4.
    return {{"package_b_url", address + path}, {"package_b_size", std::ceil(double(bytes) / 1e5) / 10}};
}
