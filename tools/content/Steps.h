#pragma once

#include "tools/content/Output.h"
#include "tools/content/pictures/Painter.h"

// What a step works with: it reads below `content` and adds files to `output`. It must live until they are written.
class Workshop {
public:
    // `code` holds this tool's own sources.
    Workshop(Path content, Path code, Output& output)
        : content(std::move(content)), output(output), code_(std::move(code)) {}

    // Reads the palette, the templates and the picture rows when it is first asked for.
    Painter& painter();
    // For recipes: differs when the tool's source file, or folder, of that name does ("sounds").
    std::string codeDigest(std::string_view name) const;

    const Path content;
    Output& output;

private:
    Path code_;
    std::optional<Painter> painter_;
};

// The larger steps, one file each in steps/. They throw a DataError that names the place of wrong content.
void addFigures(Workshop&);
void addTables(Workshop&);
void addParticles(Workshop&);
void addSounds(Workshop&);

// Runs the steps whose content changed; all of them when `programStamp` did.
void runSteps(Workshop&, const std::string& programStamp);
