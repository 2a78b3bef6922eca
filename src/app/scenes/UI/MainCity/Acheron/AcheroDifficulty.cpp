/*
 * Offers the two difficulties as doors and reports the chosen one to the opener. isOpen decides
 * both the cover drawn at the start and what a tap does.
 */
#include "app/scenes/UI/MainCity/Acheron/AcheroDifficulty.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Campaign/AcheronData.h"
#include "app/Data/Dict/DICT.h"

namespace {

// Used when the room's row names no need_lv.
constexpr int64_t wavesThatOpen = 40;

// The room's level counts waves.
bool isOpen(int difficulty) {
    const int64_t needed = the<DICT>().getSepcialRoomsCfgById("who_2")["need_lv"].toInt(wavesThatOpen);
    // The first is open from the start. At 40 needed waves a best of 39 keeps the second shut and
    // 40 opens it.
    return difficulty == 1 || the<AcheronData>().getInfoById("who").max_cross_step >= needed;
}

}  // namespace

void AcheroDifficulty::initUI() {
    loadDialog("CSB/MainCity/Acheron/AcheroDifficulty.csb");
    for (const int difficulty : {1, 2}) {
        const Ui cell = ui_.part(formatText("difficultyNode%d", difficulty));
        cell.button("door", {formatText("IMGUI/MainCityRes/AcheronRes/stand%d.png", difficulty)},
                    [this, difficulty] { pick(difficulty); })
            .setSelectSacle(1);
        cell.show("coverBox", !isOpen(difficulty));
    }
    ui_.text("best", getLanText("AcherBest", the<AcheronData>().getInfoById("who").max_cross_step));
}

void AcheroDifficulty::pick(int difficulty) {
    // A second tap while the window is closing would otherwise report a choice twice.
    if (closing()) return;
    if (!isOpen(difficulty)) return showToast(getLanText("AcheronTip11"));
    // Called before deleteMe, as the callback is a member of this window.
    onPick_(difficulty);
    deleteMe();
}
