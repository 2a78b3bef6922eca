/*
 * Shows a place either as a medal or as a number and paints the ground to match.
 */
#include "app/Common/Lists/RankRow.h"

#include "app/Common/Toolkit.h"

void showRank(const Ui& row, int64_t place, const RankArt& art) {
    const bool medal = place >= 1 && place <= 3;
    row.show("medal", medal);
    if (medal) row.picture("medal", formatText(art.medal, place));
    row.show("place", place > 3);
    row.text("place", place);

    auto* ground = row.find<Sprite>("ground");
    if (!ground) return;
    // Place 2 takes ground 2; place 7 takes ground 4.
    row.picture("ground", formatText(art.ground, medal ? place : 4));
    ground->size = row.root().size;
}
