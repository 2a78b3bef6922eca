/*
 * Orders an output file for each sound: one for a plain row, one for each member of the family for
 * a row with "each". The samples are computed only when `make` runs.
 */
#include "tools/content/Steps.h"
#include "tools/content/Work.h"
#include "tools/content/sounds/Score.h"

// Each is a WAV file, whatever its name ends in: the player goes by what a file holds.
void addSounds(Workshop& workshop) {
    // Stands before the score in each recipe, so a recipe changes with either of them.
    const std::string version = workshop.codeDigest("sounds");
    for (const Row& row : withTemplates(readRows(workshop.content, "sounds"))) {
        const auto add = [&](const std::string& name, const Json& score) {
            workshop.output.add({
                .name = name,
                .origin = row.origin,
                .recipe = [=] { return Output::Recipe{version + score.dump()}; },
                .make = [=](const std::string&) { return waveFile(perform(score)); },
            });
        };
        if (!row.fields["each"].exists()) {
            // The name has to go, because perform refuses fields it doesn't know.
            add(row.fields["name"].toText(), row.fields.with("name", {}));
            continue;
        }
        for (const Painter::Member& sound : workshop.painter().family(row))
            add(sound.need("name").text(), sound.filledFields());
    }
}
