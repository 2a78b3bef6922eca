/*
 * Runs the build's steps in the order of the table below, each under a stamp of the files it
 * depends on. The stamp goes to the output together with the function that adds the step's files,
 * and the output decides whether to call it. Steps that paint share the one painter of the
 * workshop, so their stamps also cover what the painter reads.
 */
#include "tools/content/Steps.h"

#include "tools/content/Work.h"
#include "tools/content/texts/Converter.h"

namespace {

// `textsOf` is called only for what it throws; the files are then copied as they are.
void addTexts(Workshop& workshop) {
    // What the game would pass over stops the build.
    if (is_directory(workshop.content / "texts/en")) textsOf(workshop.content, "en");
    workshop.output.copyFolder("texts", workshop.content / "texts");
}

enum class Paints { no, yes };

// A step reads the folder of its name, and no other but those of the painter.
struct Step {
    const char* folder;
    void (*addFiles)(Workshop&);
    Paints paints = Paints::no;
};

constexpr Step steps[] = {
    {"layouts", [](Workshop& workshop) { workshop.output.copyFolder("CSB", workshop.content / "layouts/CSB"); }},
    {"server", [](Workshop& workshop) { workshop.output.copyFolder("server", workshop.content / "server"); }},
    {"texts", addTexts},
    {"tables", addTables},
    {"sounds", addSounds},
    {"pictures", [](Workshop& workshop) { workshop.painter().addListed(); }, Paints::yes},
    {"figures", addFigures, Paints::yes},
    {"particles", addParticles, Paints::yes},
};

}  // namespace

Painter& Workshop::painter() {
    // Later calls get the same painter, with all that earlier steps did to it.
    if (painter_) return *painter_;
    const std::string colors =
        codeDigest("../../src/engine/base/Color.h") + codeDigest("../../src/engine/base/Color.cpp");
    const Painter::Versions versions{.language = codeDigest("pictures") + colors,
                                     .raster = codeDigest("pictures/Raster.cpp")};
    return painter_.emplace(content, output, versions);
}

std::string Workshop::codeDigest(std::string_view name) const {
    const Path path = code_ / name;
    // A single file has nothing below it, and a folder adds its files in sorted order. A name that
    // doesn't exist gives the digest of an empty text, not an error.
    std::string sources = readFile(path).value_or("");
    for (const std::string& file : filesBelow(path)) sources += readSource(path / file);
    return digestOf(sources);
}

void runSteps(Workshop& workshop, const std::string& programStamp) {
    const Path& content = workshop.content;
    const std::string painterStamp = stampOf({content / "palette.json", content / "templates", content / "pictures"});
    for (const auto& step : steps) {
        // A change in palette.json thus reruns pictures, figures and particles, but not sounds.
        const std::string stamp = stampOf({content / step.folder}) + (step.paints == Paints::yes ? painterStamp : "");
        workshop.output.step(step.folder, programStamp + stamp, [&] { step.addFiles(workshop); });
    }
}
