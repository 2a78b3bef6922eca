#include "engine/figure/ParticleStyle.h"
#include "tools/content/Steps.h"
#include "tools/content/Work.h"

namespace {

// What is left of a row without the tool's own members, with its formulas filled in.
Json styleOf(const Painter::Member& effect) {
    std::vector<Json::Member> style = effect.fields.with("name", {}).with("each", {}).members();
    for (auto& [key, value] : style)
        if (value.isText()) value = effect.need(key).text();
    return Json::object(style);
}

}  // namespace

// Each file is read as the game will read it, so that a mistake stops the build.
void addParticles(Workshop& workshop) {
    for (const Row& row : withTemplates(readRows(workshop.content, "particles")))
        for (const Painter::Member& effect : workshop.painter().family(row)) {
            std::string name, text;
            withOrigin(row.origin, [&] {
                name = effect.need("name").text();
                text = styleOf(effect).dump();
                *ParticleStyle::read(text, name);
            });
            workshop.output.add(name, row.origin, text);
        }
}
