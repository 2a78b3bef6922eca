/*
 * Appends each award to a line of text as a bare icon followed by its count.
 */
#include "app/Common/Awards/AwardLine.h"

#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Labels/ColorLabel.h"

void addAwards(ColorLabel& line, const std::vector<StuffInfo>& awards, Color color, float size) {
    for (const StuffInfo& award : awards) {
        Owned<ComStuffHead> icon = make<ComStuffHead>(award);
        icon->setBgVisible(false);
        // The icon follows the text size: 24 gives 24 / 66, about 0.36.
        icon->setScale(size / 66);
        line.addSpriteWithComStuff(std::move(icon));
        line.addString("x" + std::to_string(award.num_) + "  ", color, size);
    }
}
