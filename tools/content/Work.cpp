/*
 * Lists, reads and fingerprints files, skips over comments and quoted text in source, words
 * errors, and spreads work over threads. The listing is the base of the stamps: both walk folders
 * in sorted order, so equal folders give equal results.
 */
#include "tools/content/Work.h"

#include <atomic>
#include <thread>

namespace fs = std::filesystem;

std::vector<std::string> filesBelow(const Path& folder, std::string_view extension) {
    std::vector<std::string> names;
    if (!fs::is_directory(folder)) return names;
    // Joining an empty name adds the closing separator, so the cut leaves "ui/a.png" without a
    // slash in front.
    const size_t prefix = (folder / "").native().size();
    for (const auto& entry : fs::recursive_directory_iterator(folder)) {
        const Path& path = entry.path();
        if (entry.is_regular_file() && path.native().ends_with(extension) && path.filename().native()[0] != '.')
            names.push_back(path.native().substr(prefix));
    }
    // The iterator promises no order, while stamps and binary searches need one.
    std::ranges::sort(names);
    return names;
}

std::string readSource(const Path& file) {
    auto bytes = readFile(file);
    return bytes ? std::move(*bytes) : throw DataError(file.string() + ": no such file");
}

std::string digestOf(std::string_view bytes) {
    return std::to_string(std::hash<std::string_view>{}(bytes)) + "-" + std::to_string(bytes.size());
}

std::string stampOf(const std::vector<Path>& paths) {
    std::string all;
    const auto note = [&](const Path& file) {
        // Size and time stand for the content, which is not read; touching a file is enough to
        // change the stamp.
        all += file.native() + " " + std::to_string(fs::file_size(file)) + " " +
               std::to_string(fs::last_write_time(file).time_since_epoch().count()) + "\n";
    };
    for (const Path& path : paths) {
        // A path may be a file or a folder. A missing one adds nothing, so the stamp changes once
        // it holds files.
        if (fs::is_regular_file(path)) note(path);
        for (const std::string& name : filesBelow(path)) note(path / name);
    }
    return digestOf(all);
}

size_t endOfAside(std::string_view source, size_t at) {
    const auto through = [&](std::string_view close) {
        return std::min(source.find(close, at + 2), source.size() - close.size()) + close.size() - 1;
    };
    const char sign = source[at];
    if (sign == '/' && source.substr(at, 2) == "//") return through("\n");
    if (sign == '/' && source.substr(at, 2) == "/*") return through("*/");
    if (sign == 'R' && source.substr(at, 3) == "R\"(") return through(")\"");
    // The quote in 1'000 follows a digit and opens nothing.
    const bool groupsDigits = sign == '\'' && at > 0 && std::isxdigit(uint8_t(source[at - 1]));
    if ((sign != '"' && sign != '\'') || groupsDigits) return at;
    // A backslash also skips the sign after it, so an escaped quote doesn't end the text.
    for (++at; at < source.size() && source[at] != sign; ++at) at += source[at] == '\\';
    return std::min(at, source.size() - 1);
}

void withOrigin(const std::string& origin, const std::function<void()>& work) {
    try {
        work();
    } catch (const std::exception& error) {
        // Calls may be nested; each puts its own place in front of the inner ones.
        throw DataError(origin + ": " + error.what());
    }
}

std::string givenTwice(const std::string& what, const std::string& first) {
    return what + " is given twice, first at " + first;
}

void refuseIfAny(const std::vector<std::string>& faults) {
    std::string lines;
    for (const std::string& fault : faults) lines += (lines.empty() ? "" : "\n") + fault;
    if (!faults.empty()) throw DataError(lines);
}

std::vector<std::string> onAllCores(size_t count, const std::function<void(size_t)>& work) {
    std::vector<std::string> errors(count);
    std::atomic<size_t> next = 0;
    const auto drain = [&] {
        // The shared counter hands each index to one thread, and that thread alone writes the slot
        // of the index, so no lock is needed. A failure doesn't stop the others.
        for (size_t i = next++; i < count; i = next++) {
            try {
                work(i);
            } catch (const std::exception& error) {
                errors[i] = error.what();
            }
        }
    };
    {
        // The threads join at the end of this block, before `errors` is read.
        std::vector<std::jthread> threads;
        // Counting starts at 1 because the calling thread works too. If the number of cores is
        // unknown, and so 0, it does everything alone.
        for (size_t i = 1; i < std::min<size_t>(count, std::thread::hardware_concurrency()); ++i)
            threads.emplace_back(drain);
        drain();
    }
    std::erase(errors, "");
    return errors;
}
