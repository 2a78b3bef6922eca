/*
 * Lists a trial's difficulties and reports the chosen one to whoever opened the dialog. initUI()
 * fills one cell for each and fixes then whether it is open; a tap on an open one goes through
 * pick(), which calls `onPick_` and closes the dialog.
 */
#include "app/scenes/UI/MainCity/ActivityDungeon/ActivityDungeonDifficulty.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Campaign/AcheronData.h"
#include "app/Data/Player/User.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/UI/MainCity/ActivityDungeon/ActivityDungeonLayer.h"
#include "rules/battles/DailyTrials.h"

void ActivityDungeonDifficulty::initUI() {
    const DailyTrial& trial = DailyTrial::at(trialIndex_);
    loadDialog("CSB/MainCity/ActivityDungeon/ActivityDungeonDifficulty.csb");
    ui_.text("title", trial.config()["name"]);
    ui_.text("desc", getLanText("WAct3"));
    ui_.text("leftTimes", trial.triesLeft());
    for (int number = 1; number <= DailyTrials::difficulties; ++number) {
        const Json room = trial.difficulty(number);
        const int64_t needLv = room["need_lv"].toInt();
        const Ui cell = ui_.part(formatText("difficulty%d", number));
        // Reaching the level is enough: if 30 is needed, a player of level 30 gets the stars, and
        // one of level 29 gets the cover and a line that names 30.
        const bool open = user().lv_ >= needLv;
        cell.text("name", room["name"]);
        cell.picture("badge", formatText("IMGUI/MainCityRes/ActivityDungeonRes/difficulty%d.png", number));
        cell.show("coverBox", !open);
        cell.text("openLb", open ? "" : getLanText("ActivityDungeonDifficultyTip1", needLv));
        cell.show("stars", open);
        cell.marks("bigStar", trial.course().has_play[room["room_id"].toText()].toInt(), "IMGUI/Common/bigStar.png",
                   "IMGUI/Common/bigStar2.png");
        cell.button("door", {"IMGUI/MainCityRes/ActivityDungeonRes/boxBg.png"},
                    [this, number, open] {
                        // The door of a locked difficulty is still a button, but its tap ends
                        // here. `open` is a copy from when the cell was filled.
                        if (open) pick(number);
                    })
            .setSelectSacle(1);
    }
    // Goes on from the trials' screen, which offers step 3 under the same guide name, and points
    // at the first difficulty.
    NewbieDialog::offer(*this, [this] {
        return GuideSteps{{.serverStep = std::string(DailyTrial::at(trialIndex_).guide),
                           .myStep = 4,
                           .touchNode = ui_.get("difficulty1/door"),
                           .myEnd = true}};
    });
}

void ActivityDungeonDifficulty::pick(int number) {
    // A dialog that is already closing ignores further taps, so one opening can't report two
    // choices.
    if (closing()) return;
    onPick_(number);
    deleteMe();
}
