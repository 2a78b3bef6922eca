#include "tools/content/Steps.h"
#include "tools/content/texts/Converter.h"

void addTexts(Workshop& workshop) {
    // What the game would pass over stops the build.
    if (is_directory(workshop.content / "texts/en")) textsOf(workshop.content, "en");
    workshop.output.copyFolder("texts", workshop.content / "texts");
}
