/*
 * Hands the content folder's server folder to the output under the same name.
 */
#include "tools/content/Steps.h"

void addServerFiles(Workshop& workshop) {
    workshop.output.copyFolder("server", workshop.content / "server");
}
