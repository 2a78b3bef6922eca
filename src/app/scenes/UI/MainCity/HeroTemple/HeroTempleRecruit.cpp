/*
 * Two dialogs for gods the player does not own yet. The first shows the price, sends the call if
 * the gold suffices, and closes with Changed::yes on the reply. The second shows a locked god's
 * skill at level 1 in a frame fitted to its texts.
 */
#include "app/scenes/UI/MainCity/HeroTemple/HeroTempleRecruit.h"

#include "app/Common/Prompts/Shortfalls.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/DisplayTexts.h"
#include "app/scenes/UI/MainCity/HeroTemple/TempleViews.h"

using namespace TempleViews;

void HeroTempleRecruit::initUI() {
    loadDialog("CSB/HeroSys/HeroRecruit.csb", Outside::press);
    Sprite& figure = ui_.keep<Sprite>("figure", picture(godId_ + ".png"));
    figure.pos = {0, 94};
    figure.setScale(0.55f);
    ui_.get("rays").run(forever(rotateBy(16, 360)));
    ui_.text("recruitText", getLanText("Text_HeroTempleRecruit2", god(godId_).name_));
    ui_.amount("userGold", "gold", ComFunc::setWan(the<UserData>().getUserInfo().gold_));
    ui_.amount("needGold", "gold", std::to_string(god(godId_).call_cost_gold_));
    ui_.button("btnRecruit", {anniu(1), getLanText("Text_HeroTempleRecruit1"), 35}, [this] { recruit(); });
}

void HeroTempleRecruit::recruit() {
    // The request goes out only when checkRes answers false; otherwise the dialog stays open
    // without sending.
    if (!ComFunc::checkRes(*this, {{"gold", god(godId_).call_cost_gold_}}, closeTemple))
        send(Req::GodCallGod, {{"god_id", godId_}});
}

void HeroTempleRecruit::cbRequest(Request, const Json&) {
    showToast(getLanText("Text_HeroTempleRecruit4"));
    deleteMe(Changed::yes);
}

void HeroSkillInfoDlg::initUI() {
    loadCsbFile("CSB/MainCity/HeroTemple/HeroSkillInfoDlg.csb");
    // The texts must be in place before their boxes are measured. An effect 100 high and a range
    // 40 high put the range 106 below the effect's position and make the frame 280 high.
    showSkill(ui_, god(godId_), 1);
    Node& frame = ui_.get("frame");
    Node& effect = ui_.get("skillDesc");
    Node& range = ui_.get("skillRangeEffect");
    range.pos.y = effect.pos.y - effect.box().size.height - 6;
    frame.size.height = 140 + effect.box().size.height + range.box().size.height;
    ui_.get("top").pos.y = frame.size.height;
    closeOnTouchOutside(frame);
}
