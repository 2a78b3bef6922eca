#include "tools/content/Steps.h"
#include "tools/content/Work.h"
#include "tools/content/sounds/Score.h"

// Each is a WAV file, whatever its name ends in: the player goes by what a file holds.
void addSounds(Workshop& workshop) {
    const std::string version = workshop.codeDigest("sounds");
    for (const Row& row : withTemplates(readRows(workshop.content, "sounds"))) {
        const Json score = row.fields.with("name", {});
        workshop.output.add({
            .name = row.fields["name"].toText(),
            .origin = row.origin,
            .recipe = [=] { return Output::Recipe{version + score.dump()}; },
            .make = [=](const std::string&) { return waveFile(perform(score)); },
        });
    }
}
