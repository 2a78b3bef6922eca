/*
 * Lays out the places and keeps them, the counters and the icons in step with the store through
 * updateData(), which runs on entry, on news from the poll and after replies. A tap on an enemy
 * goes through monsterCb(), which sends the fight; its reply opens the victory window, and closing
 * that one offers a box if one was found. The poll is switched on in onEnter() and off in
 * onExit(). Buying fights and calling the hidden wave check their conditions here and leave the
 * payment to a prompt or popup.
 */
#include "app/scenes/UI/MainCity/LaborUnion/Loong/LoongScene.h"

#include "app/Common/Prompts/PaidAction.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Campaign/AcheronData.h"
#include "app/Data/Guild/LaborUnionData.h"
#include "app/Data/Guild/LoongData.h"
#include "app/Data/Player/User.h"
#include "app/Network/TeamHttpComm.h"
#include "app/Openers/GuildHall.h"
#include "app/scenes/Fight/Result/TimeComeBattleWin.h"
#include "app/scenes/UI/MainCity/LaborUnion/Loong/LoongArmature.h"
#include "app/scenes/UI/MainCity/LaborUnion/Loong/LoongPopups.h"
#include "app/scenes/UI/MainCity/LaborUnion/Loong/LoongScoreLayer.h"
#include "rules/guild/DragonPulse.h"

namespace {

constexpr int columns = 9;

// Places count from 1, nine to a row. Place 1 lies at (107, 175); place 12 is column 3 of row 2
// and lies at (387, 305).
Point placeOf(int pos) {
    const int column = (pos - 1) % columns + 1, row = (pos - 1) / columns + 1;
    return {140.f * float(column) - 33, 130.f * float(row) + 45};
}

int guildLevel() {
    return the<LaborUnionData>().getMyUnInfo().lv;
}

}  // namespace

Owned<Scene> FromHall::dragonPulse(WeakCallback<> onBack) {
    return make<LoongScene>(std::move(onBack));
}

void LoongScene::init() {
    ui_ = Ui::load(content(), "CSB/MainCity/LaborUnion/Loong/LoongScene.csb");
    for (int pos = 1; pos <= DragonPulse::places; ++pos) {
        auto& place = ui_.get("field").add<LoongArmature>(pos);
        place.name = formatText("place%d", pos);
        place.pos = placeOf(pos);
        // The smaller y is drawn in front: place 1 gets 1825 and place 12 gets 1695, so a figure
        // covers those in the rows behind it.
        place.z = 2000 - int(place.pos.y);
        place.onTap = [this](int tapped) { monsterCb(tapped); };
        places_.push_back(&place);
    }
    ui_.button("btnBack", {.picture = "IMGUI/BattleField/Mission/back.png", .sound = Click::close}, [this] {
        // The opener hears of it only if leaveScene() yields true.
        if (leaveScene()) onBack_();
    });
    leavesBy("btnBack");
    ui_.button("btnHelp", {"IMGUI/Common/helpIcon.png"}, [] { CommonRules::showDlgScroll("loong"); });
    ui_.button("btnScore", {"IMGUI/MainCityRes/LaborUnionRes/Loong/scoreBtn.png"},
               [this] { send(Req::GuildsLoongTop); });
    ui_.button("btnSee", {"IMGUI/MainCityRes/LaborUnionRes/Loong/seeBtn.png"}, [this] { seeThrough(); });
    ui_.button("btnBuy", {.picture = "IMGUI/MainCityRes/City/addBtn.png"}, [this] { cbBuyTimes(); });
    ui_.text("hours", getLanText("UnLoongTip6", DragonPulse::openingHour(guildLevel())));
}

void LoongScene::onEnter() {
    BaseScene::onEnter();
    the<TeamHttpComm>().setIsGetLoongData(true, {*this, [this] { updateData(); }});
    openFoundBox();
    updateData();
    MusicDirector::playMusic(MusicDirector::getMainCityMuisc());
}

void LoongScene::onExit() {
    the<TeamHttpComm>().setIsGetLoongData(false);
    BaseScene::onExit();
}

void LoongScene::fit(Size visibleSize) {
    BaseScene::fit(visibleSize);
    // Shrinks the board on a screen lower than the design, but never enlarges it: nine tenths of
    // the height give a scale of 0.9.
    ui_.get("board").setScale(std::min(1.f, visibleSize.height / designSize.height));
}

void LoongScene::updateData() {
    const char* state = LoongData::isRaidHour() ? "open" : "close";
    ui_.picture("openIcon", formatText("IMGUI/MainCityRes/LaborUnionRes/Loong/%sIcon.png", state));
    ui_.amount("gold", "gold", user().gold_);
    ui_.amount("diamonds", "coin", user().coin_);
    ui_.show("btnSee", user().viplv_ >= DragonPulse::seeThroughVip);
    const int64_t waves = the<LoongData>().getLoongInfo().left_jiangjun_times;
    ui_.text("waves", waves > 0 ? getLanText("UnLoongTip4", waves) : "");
    // The count can't show below zero, whatever the store works out.
    ui_.text("fights", std::max<int64_t>(the<LoongData>().fightsLeft(), 0));
    for (LoongArmature* place : places_) place->updateData();
}

void LoongScene::monsterCb(int pos) {
    const auto& field = the<LoongData>().getLoongInfo().current_monster;
    const auto monster = std::ranges::find(field, pos, &LoongData::Monster::pos);
    // The store may have lost this enemy since he was drawn, and a tap during a running fight is
    // dropped, so two requests never overlap.
    if (monster == field.end() || isSending(Req::GuildLoongClear)) return;
    if (monster->state != 1) return showToast(getLanText("UnLoongTip7"));
    if (the<LoongData>().fightsLeft() <= 0) return cbBuyTimes();
    // The index is the enemy's position in the store's list, counted from 1, and not his place:
    // one at place 14 who is third in the list goes out as 3.
    send(Req::GuildLoongClear, {{"index", monster - field.begin() + 1}, {"mon_type", monster->loong_monster_type}});
}

void LoongScene::cbRequest(Request request, const Json&) {
    // Comes first, so that the field is already up to date beneath a window opened below.
    updateData();
    if (request == Req::GuildLoongClear) cleared();
    if (request == Req::GuildsLoongTop) open<LoongScoreLayer>(*this);
}

// One whom another guard has beaten meanwhile brings nothing.
void LoongScene::cleared() {
    if (the<AcheronData>().getAwardInfo().empty()) return;
    open<TimeComeBattleWin>(*this, AwardWindow::Of::sweep).onClose = [this](Changed) { openFoundBox(); };
}

void LoongScene::openFoundBox() {
    if (!the<LoongData>().getHasLoongBox()) return;
    // Cleared before the popup opens, so the same find isn't offered again on the next entry or
    // after the next victory.
    the<LoongData>().setHasLoongBox(false);
    open<LoongBoxLayer>(*this).onOpened = [this] { updateData(); };
}

void LoongScene::cbBuyTimes() {
    // Both checks come before the payment, so nobody is asked to buy fights that he couldn't use.
    // monsterCb() also ends up here when no fights are left.
    if (!LoongData::isRaidHour()) return showToast(getLanText("UnLoongTip8"));
    if (!the<LoongData>().hasEnemiesLeft()) return showToast(getLanText("LoongAllBeaten"));
    pay(*this, {.kind = "loong",
                .question = getLanText("Text_PvpLayer11"),
                .plainPrompt = true,
                .request = Req::BuyLoongTimes});
}

void LoongScene::seeThrough() {
    if (!LoongData::isRaidHour()) return showToast(getLanText("UnLoongTip8"));
    const GuildMember* self = the<LaborUnionData>().getMyself();
    // A player without a member record of his own is refused like one whose post is too low.
    if (!self || !self->isAtLeast(GuildPost::tiger)) return showToast(getLanText("UnLoongTip9"));
    // The hidden wave needs free places: with all 27 taken the popup doesn't open.
    if (std::ssize(the<LoongData>().getLoongInfo().current_monster) >= DragonPulse::places)
        return showToast(getLanText("LoongRanksFull"));
    open<SeeThroughLayer>(*this).onClose = [this](Changed done) {
        if (done == Changed::no) return;
        showToast(getLanText("UnLoongSTip1"));
        updateData();
    };
}
