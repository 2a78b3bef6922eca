#include "tools/content/Steps.h"

#include "tools/content/Work.h"

std::string Workshop::codeDigest(std::string_view name) const {
    const Path path = code / name;
    std::string sources = readFile(path).value_or("");
    for (const std::string& file : filesBelow(path)) sources += readSource(path / file);
    return digestOf(sources);
}

void runSteps(Workshop& workshop) {
    addLayouts(workshop);
    addPictures(workshop);
    addFigures(workshop);
    addTables(workshop);
    addServerFiles(workshop);
    addTexts(workshop);
    addParticles(workshop);
    addSounds(workshop);
}
