/*
 * Draws a cell for each difficulty of the cycle, with its stars, its lock and a sweep button. A
 * tap on an open door passes the room to the callback and closes the layer, while a sweep sends a
 * request and leaves the closing to the answer. Stars are read from TimeCome::course(), and the
 * sweep reads them anew at the tap.
 */
#include "app/scenes/UI/MainCity/TimeCome/TimeComeDifficulty.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Campaign/AcheronData.h"
#include "app/Data/Player/User.h"
#include "rules/battles/DailyTrials.h"

void TimeComeDifficulty::initUI() {
    loadDialog("CSB/MainCity/TimeCome/TimeComeDifficulty.csb");
    ui_.text("title", cycle_.row["desc"]);
    ui_.text("desc", getLanText("WAct3"));
    ui_.text("leftTimes", cycle_.triesLeft());
    for (int difficulty = 1; difficulty <= TimeCome::difficulties; ++difficulty) show(difficulty);
}

void TimeComeDifficulty::show(int difficulty) {
    const Json room = cycle_.room(difficulty);
    const std::string id = room["room_id"].toText();
    const bool open = user().lv_ >= room["need_lv"].toInt();
    const Ui cell = ui_.part(formatText("difficulty%d", difficulty));
    cell.text("name", room["name"]);
    cell.picture("badge", formatText("IMGUI/MainCityRes/ActivityDungeonRes/difficulty%d.png", difficulty));
    cell.show("coverBox", !open);
    cell.text("openLb", open ? "" : getLanText("TimeComeTip2", room["need_lv"].toInt()));
    cell.show("stars", open);
    cell.marks("bigStar", TimeCome::course().has_play[id].toInt(), "IMGUI/Common/bigStar.png",
               "IMGUI/Common/bigStar2.png");
    // The handler keeps its own copy of the room and of the lock as drawn, since both locals end
    // with this method. A closed door takes the tap and does nothing.
    cell.button("door", {"IMGUI/MainCityRes/ActivityDungeonRes/boxBg.png"},
                [this, room, open] {
                    if (open) pick(room);
                })
        .setSelectSacle(1);
    const std::string holder = formatText("btnClear%d", difficulty);
    ui_.show(holder, open);
    ui_.button(holder, {"IMGUI/MainCityRes/TimeCome/timeClear.png"}, [this, id] { sweep(id); });
}

void TimeComeDifficulty::pick(const Json& room) {
    if (closing()) return;
    // The room belongs to the door's handler, so it is passed on before the layer is deleted.
    onPick_(room);
    deleteMe();
}

void TimeComeDifficulty::sweep(const std::string& roomId) {
    // A room must have been won with all its stars before it can be swept. With fewer, a toast is
    // shown and nothing is sent.
    if (TimeCome::course().has_play[roomId].toInt() < DailyTrials::allStars)
        return showToast(getLanText("DungeonInfoTip9"));
    if (!isSending(Req::DungeonTimeClear)) send(Req::DungeonTimeClear, {{"room_id", roomId}});
}
