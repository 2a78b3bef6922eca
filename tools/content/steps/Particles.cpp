#include "engine/figure/ParticleStyle.h"
#include "tools/content/Steps.h"
#include "tools/content/Work.h"

// Each file is read as the game will read it, so that a mistake stops the build.
void addParticles(Workshop& workshop) {
    for (const Row& row : withTemplates(readRows(workshop.content, "particles")))
        for (const Painter::Member& effect : workshop.painter().family(row)) {
            std::string name, text;
            withOrigin(row.origin, [&] {
                name = effect.need("name").text();
                text = effect.filledFields().dump();
                *ParticleStyle::read(text, name);
            });
            workshop.output.add(name, row.origin, text);
        }
}
