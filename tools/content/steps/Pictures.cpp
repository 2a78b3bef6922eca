/*
 * Leaves the work to the workshop's painter, through its addListed.
 */
#include "tools/content/Steps.h"

void addPictures(Workshop& workshop) {
    workshop.painter.addListed();
}
