#pragma once

#include "tools/content/Output.h"
#include "tools/content/pictures/Painter.h"

// What a step works with: it reads below `content` and adds files to `output`.
struct Workshop {
    Path content;
    Path code;  // this tool's own sources
    Output& output;
    Painter painter{content, output, codeDigest("pictures/Raster.cpp")};  // for a step that needs some drawn

    // For recipes: differs when the tool's source file, or folder, of that name does ("sounds").
    std::string codeDigest(std::string_view name) const;
};

// The steps, one file each in steps/. They throw a DataError that names the place of wrong content.
void addLayouts(Workshop&);
void addPictures(Workshop&);
void addFigures(Workshop&);
void addTables(Workshop&);
void addServerFiles(Workshop&);
void addTexts(Workshop&);
void addParticles(Workshop&);
void addSounds(Workshop&);

void runSteps(Workshop&);
