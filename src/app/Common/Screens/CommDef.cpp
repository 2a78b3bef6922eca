/*
 * Gives half of what the window's height has beyond the design's, so a flatter window yields a
 * negative offset.
 */
#include "CommDef.h"

#include "engine/scene/Director.h"

float SCALEOFFSET() {
    return (the<Director>().visibleSize().height - GS_SCREEN_HEIGHT) / 2;
}
