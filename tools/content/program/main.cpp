/*
 * Runs one command of the content tool and turns its outcome into the exit code. main() hands the
 * words to run(), which picks a command by its name and the number of words, and answers false
 * when none fits, so that the usage is printed. Failures below arrive as exceptions, whose message
 * goes to stderr. Both cases end with 1. The source folders are relative to the working folder,
 * while built resources are looked up beside the program.
 */
#include <cstdio>
#include <cstdlib>

#include "tools/content/Steps.h"
#include "tools/content/Work.h"
#include "tools/content/check/Missing.h"
#include "tools/content/pictures/Sheet.h"
#include "tools/content/texts/Converter.h"

// The drawing libraries keep caches until the process ends, and allocate far too often to record where.
extern "C" const char* __asan_default_options() {
    // The address sanitizer's runtime finds this hook by its name, hence the C linkage; in a build
    // without the sanitizer nothing calls it. A small quarantine limits how much freed memory is
    // held back.
    return "detect_leaks=0:malloc_context_size=0:quarantine_size_mb=8";
}

namespace {

constexpr const char* usage = R"(Usage, in the project's folder:
  make_content build RES_FOLDER [REAL_FOLDER...]   brings the resource folder up to date
  make_content missing                             lists what is named and not built, and fails if there is any
  make_content sheet SHEET.png PATTERN...          shows built pictures side by side: 'IMGUI/Common/*'
  make_content texts-out LANGUAGE language.json    writes a language's texts as one flat object, for translators
  make_content texts-in language.json TABLE.json   turns such an object into a file for content/texts/LANGUAGE/
)";

// XDG_CACHE_HOME goes before HOME. With neither set the path is empty.
Path cacheFolder() {
    if (const char* cache = std::getenv("XDG_CACHE_HOME")) return Path(cache) / "three-kingdoms/content";
    if (const char* home = std::getenv("HOME")) return Path(home) / ".cache/three-kingdoms/content";
    return {};
}

// Results are kept under the digest of the tool's sources, so those of an older program would pass for current.
void refuseIfOlder(const Path& program, const Path& code) {
    // One source newer than the program is enough to refuse, and the message names it.
    const auto built = last_write_time(program);
    for (const std::string& source : filesBelow(code, ".cpp"))
        if (last_write_time(code / source) > built)
            throw DataError((code / source).string() + " is newer than this program: build it first");
}

void build(const Path& res, std::span<const std::string> realFolders) {
    const Path content = "content", code = "tools/content", program = programFolder() / "make_content";
    // This comes first, so that an outdated program stops before it touches any output.
    refuseIfOlder(program, code);
    std::vector<Path> real{content / "real"};
    for (const Path folder : realFolders) {
        // A mistyped folder ends the build here, before the steps run.
        if (!is_directory(folder)) throw DataError(folder.string() + ": no such folder");
        real.push_back(folder);
    }
    Output output({res, real, cacheFolder()});
    Workshop workshop(content, code, output);
    runSteps(workshop, stampOf({program}));
    // Reached only when all steps have succeeded, as an exception from runSteps() skips it.
    const auto [files, written, deleted] = output.write();
    // A build that changes nothing prints nothing.
    if (written + deleted > 0) std::printf("Content: %zu files, %zu written, %zu deleted\n", files, written, deleted);
}

void writeTexts(const Path& file, const std::string& text) {
    *writeFile(file, text);
    std::printf("Wrote %s\n", file.c_str());
}

bool run(std::span<const std::string> words) {
    // Without a content folder here, the words count as no command and the usage appears, which
    // names the folder to start from.
    if (words.size() >= 2 && words[0] == "build" && is_directory(Path("content"))) {
        build(words[1], words.subspan(2));
        return true;
    }
    if (words.size() == 1 && words[0] == "missing") {
        refuseIfAny(missingContent(".", programFolder() / "res"));
        return true;
    }
    // At least one pattern must follow the picture's name.
    if (words.size() >= 3 && words[0] == "sheet") {
        *writeFile(words[1], contactSheet(programFolder() / "res", words.subspan(2)));
        return true;
    }
    if (words.size() == 3 && words[0] == "texts-out") {
        writeTexts(words[2], flattenTexts(textsOf("content", words[1])).dump());
        return true;
    }
    if (words.size() == 3 && words[0] == "texts-in") {
        writeTexts(words[2], textsFile(rebuildTexts(*readJsonFile(words[1]))));
        return true;
    }
    return false;
}

}  // namespace

int main(int argc, char** argv) {
    try {
        if (run(std::vector<std::string>(argv + 1, argv + argc))) return 0;
        std::fputs(usage, stderr);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
    }
    return 1;
}
