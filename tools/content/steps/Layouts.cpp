/*
 * Hands the content folder's layouts/CSB to the output under the name CSB.
 */
#include "tools/content/Steps.h"

void addLayouts(Workshop& workshop) {
    workshop.output.copyFolder("CSB", workshop.content / "layouts/CSB");
}
