#include "tools/content/Steps.h"

void addTexts(Workshop& workshop) {
    workshop.output.copyFolder("texts", workshop.content / "texts");
}
