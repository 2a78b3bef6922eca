#include "tools/content/Steps.h"
#include "tools/content/texts/Converter.h"

void addTexts(Workshop& workshop) {
    // What would stop the game at its start stops the build instead.
    if (is_directory(workshop.content / "texts/en")) textsOf(workshop.content, "en");
    workshop.output.copyFolder("texts", workshop.content / "texts");
}
