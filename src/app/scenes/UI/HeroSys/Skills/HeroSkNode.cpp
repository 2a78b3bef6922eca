/*
 * Shows a hero's skills and talents and raises skills by tap or by holding a button. A tap sends
 * one level at once. A hold creates batch_, a timer adds steps to it, and letting go sends them in
 * one request; the reply or refusal clears it. While batch_ is set, updateSkill and update add its
 * steps to the stored values, so the screen runs ahead of the server without the stores being
 * touched.
 */
#include "app/scenes/UI/HeroSys/Skills/HeroSkNode.h"

#include "app/Common/Figures/ComArmature.h"
#include "app/Common/Prompts/PaidAction.h"
#include "app/Common/Prompts/Shortfalls.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/Purchases.h"
#include "app/Data/Rules/Timers.h"
#include "app/Data/Rules/Unlocks.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/UI/HeroSys/Skills/HeroSkillInfoNode.h"
#include "rules/heroes/HeroGrowth.h"

namespace {

using Of = HeroSkillInfoNode::Of;

constexpr int slots = 4, jointSkill = 4;
// Sets the pace both of the refreshed skill point text and of a held button, which counts up to
// five levels a second.
constexpr double tickSeconds = 0.2;
constexpr char plusPicture[] = "IMGUI/HeroSys/newHeroRes/skillAddNew.png";

// Of raising that skill from that level; nothing where it can't be raised.
Json goldOf(int slot, int level) {
    return the<DICT>().serverCardLvGoldCfg[std::to_string(level)][std::to_string(slot)];
}

// Pays for one level after another out of a copy of the player's gold and stops at the first that
// is missing or too dear, without counting it. With 1000 gold, enough points and prices of 300,
// 400 and 500, the budget goes 700, 300, -200, and the result is 2. The hero's own level is no
// limit here; longPressCallback applies that.
int affordableSteps(int slot, int level) {
    int steps = 0;
    for (int64_t budget = user().gold_; steps < user().skill_point_ && level <= user().lv_; ++steps, ++level) {
        const Json price = goldOf(slot, level);
        budget -= price.toInt();
        if (!price.exists() || budget < 0) break;
    }
    return steps;
}

std::string skillRow(int slot) {
    return "skill" + std::to_string(slot);
}

std::string talentRow(int number) {
    return "talent" + std::to_string(number);
}

}  // namespace

void HeroSkNode::initUI() {
    for (int n = 1; n <= slots; ++n) {
        // hero() is read at the tap, so the dialog describes the hero shown then, not the one
        // shown when the tab was built.
        ui_.onTap(skillRow(n), [this, n] { open<HeroSkillInfoNode>(*this, hero(), Of::skill, n, hero().stage_); });
        ui_.onTap(talentRow(n), [this, n] { open<HeroSkillInfoNode>(*this, hero(), Of::talent, n, hero().stage_); });
        // The joint skill can be opened for its description but has no button to raise it.
        if (n == jointSkill) continue;
        auto& button = ui_.part(skillRow(n)).button("btnLvUp", {plusPicture}, [this, n] { menuCallback(n); });
        button.zoomRect(1.5f);
        button.onLongPress = [this, n] { longPressCallback(n); };
        button.onLongPressEnd = [this] { longEndCallBack(); };
    }
    ui_.button("btnPoint", {plusPicture}, [this] { showTipNode(); }).zoomRect(1.4f);
    redraw();
    every(tickSeconds, [this] { update(); });
    NewbieDialog::offer(*this, [this] {
        return GuideSteps{{.serverStep = "2_3", .myStep = 5, .touchNode = ui_.get("skill3/btnLvUp"), .myEnd = true}};
    });
}

void HeroSkNode::redraw() {
    ui_.amount("userGold", "gold", user().gold_);
    for (int n = 1; n <= slots; ++n) {
        updateSkill(n);
        updateTalent(n);
    }
    update();
}

void HeroSkNode::updateSkill(int slot) {
    const Ui row = ui_.part(skillRow(slot));
    const SkillModule* skill = hero().skill(slot);
    row.root().visible = skill;
    // A hero without this skill has its row hidden, and the rest would dereference null.
    if (!skill) return;
    const int unlockStage = CardData::getSkillUnlockStage(slot);
    const bool locked = hero().stage_ < unlockStage;
    row.picture("skillHead", skillPicture(skill->skid_));
    UISpriteEx::setDimmed(row.get("skillHead"), locked);
    row.text("skillNameLb", skill->name_);
    row.show("descNode", !locked);
    row.show("skillLockNode", locked);
    row.text("skillLockLb", getLanText("HeroSkillOpensAt", CardModule::stageDesc(unlockStage)));

    // The screen may have moved on to another hero while a batch is counted or sent, so the steps
    // are added just to the hero and slot they belong to.
    const bool counted = batch_ && batch_->slot == slot && batch_->ucid == screen_.ucid();
    // With a stored level of 12 and three counted steps the row shows 15, and the cost below is
    // that of going from 15 to 16.
    const int level = skill->lv_ + (counted ? batch_->steps : 0);
    row.text("skillLv", locked ? "" : std::to_string(level));
    // Tests the stored level, not the counted one, so the button doesn't vanish from under the
    // finger when the count reaches the maximum.
    row.show("raise", slot != jointSkill && skill->lv_ < the<DICT>().serverMainCfg["max_leader_lv"].toInt());
    row.text("costNum", goldOf(slot, level).toInt());
    if (slot == jointSkill) row.text("togetherName", getLanText("NeedActive", partnersText(hero(), "\n")));
}

void HeroSkNode::updateTalent(int number) {
    const Ui row = ui_.part(talentRow(number));
    // Talent numbers start at 1, while this list and talentStars are indexed from 0.
    const std::optional<Talent>& talent = hero().talent_skill_[number - 1];
    row.root().visible = talent.has_value();
    if (!talent) return;
    const int unlockStar = HeroGrowth::talentStars[number - 1];
    const bool locked = hero().star_ < unlockStar;
    row.picture("talentHead", talentPicture(talent->talent_id));
    UISpriteEx::setDimmed(row.get("talentHead"), locked);
    row.text("talentNameLb", talent->name);
    row.text("talentDesc", talent->desc);
    row.show("talentDesc", !locked);
    row.show("talentLockNode", locked);
    row.text("talentLockLb", getLanText("HeroTalentOpensAt", unlockStar));
}

void HeroSkNode::update() {
    // The wait is in seconds, so 125 is shown as 02 and 05. A negative wait selects a text without
    // a countdown.
    const int64_t wait = ComFunc::updateSkPointTime(), points = user().skill_point_;
    const std::string minutes = formatText("%02d", wait / 60), seconds = formatText("%02d", wait % 60);
    // A batch takes precedence over the countdown: with 8 points and 3 counted steps the text says
    // 5, although no point has been spent yet.
    ui_.text("skPointText", batch_       ? getLanText("HeroSkNodeTip3", points - batch_->steps)
                            : wait < 0   ? getLanText("HeroSkNodeTip6", points)
                            : points > 0 ? getLanText("HeroSkNodeTip4", points, minutes, seconds)
                                         : getLanText("HeroSkNodeTip5", minutes, seconds));
}

void HeroSkNode::sparkle(int slot) {
    ui_.put<ComArmature>(skillRow(slot) + "/effect", "Img/UiSpine/heroExp/heroExp.ExportJson").playAnim("Jnsj");
}

// Checks run from the feature lock and a request still under way to the hero's level, the price,
// the gold and last the skill points, whose lack leads to the offer to buy some. The first
// obstacle ends the call, so the player gets one message at a time.
void HeroSkNode::menuCallback(int slot) {
    if (!ComFunc::checkOpen(Feature::skillUp) || isSending(Req::CardSkillUp)) return;
    const int level = hero().skill(slot)->lv_;
    // A skill may rise as far as its hero's level: at hero level 20 a skill of 19 can be raised
    // and one of 20 can't.
    if (hero().lv_ <= level) return showToast(getLanText("Text_HeroSkillNode6"));
    const Json price = goldOf(slot, level);
    if (!price.exists()) return showToast(getLanText("lvFull"));
    if (ComFunc::checkRes(*this, {{"gold", price}}, closeHeroList)) return;
    if (user().skill_point_ <= 0) return showTipNode();
    send(Req::CardSkillUp, {{"ucid", screen_.ucid()}, {"skill", slot}, {"num", 1}});
}

void HeroSkNode::longPressCallback(int slot) {
    MusicDirector::playUISure();
    if (!ComFunc::checkOpen(Feature::skillUp) || isSending(Req::CardSkillUp)) return;
    const int level = hero().skill(slot)->lv_;
    if (!goldOf(slot, level).exists()) return showToast(getLanText("lvFull"));

    // The limit is fixed at the start of the press. For a hero of level 30 with a skill at 26,
    // room is 4; with 3 points and plenty of gold the limit is 3, and the toast blames the points.
    // A tie between points and room also goes to the points. A limit of 0 is allowed: the ticks
    // then just show the toast.
    const int room = std::max(hero().lv_ - level, 0), limit = std::min(room, affordableSteps(slot, level));
    batch_ = {.ucid = screen_.ucid(),
              .slot = slot,
              .limit = limit,
              .limitToast = limit == user().skill_point_ ? getLanText("HeroSkNodeTip2")
                            : limit == room              ? getLanText("Text_HeroSkillNode6")
                                                         : getLanText("T_noGold")};
    ticks_ = every(tickSeconds, [this] { longPress(); });
}

void HeroSkNode::longPress() {
    // The timer keeps running at the limit, so this is reached on each further tick until the
    // finger lifts.
    if (batch_->steps >= batch_->limit) return QuickAlert::showDlg(batch_->limitToast, QuickAlert::Turn::oneAtATime);
    ++batch_->steps;
    updateSkill(batch_->slot);
    update();
    sparkle(batch_->slot);
}

void HeroSkNode::longEndCallBack() {
    // A press that longPressCallback turned down started no timer. batch_ may then be empty, or
    // may belong to a request still under way, which would otherwise be sent a second time.
    if (!ticks_.running()) return;
    ticks_.stop();
    // After sending, batch_ stays, so that the counted levels remain on screen until the reply.
    // Its own ucid is sent because the screen may show another hero by now.
    if (batch_->steps > 0 && running())
        send(Req::CardSkillUp, {{"ucid", batch_->ucid}, {"skill", batch_->slot}, {"num", batch_->steps}});
    else
        batch_.reset();
}

void HeroSkNode::showTipNode() {
    // pay is given this as a callback: it gets the price and the action to run on a yes, and
    // builds the question from coloured pieces of text and a diamond.
    const auto ask = [this](int64_t price, Callback<> yes) {
        constexpr float size = 28;
        TipNode::Params question = TipNode::okCancel({}, std::move(yes));
        ColorLabel& line = *(question.colorLabel = make<ColorLabel>());
        line.addString(getLanText("HeroSkNodeTip7"), Color::white, size);
        line.addSprite("IMGUI/Common/diamond.png");
        line.addString(std::to_string(price), StageColor[5], size);
        line.addString(getLanText("HeroSkNodeTip8", HeroGrowth::skillPointsOfAPurchase), Color::white, size);
        line.addString(getLanText("HeroSkNodeTip9", ComFunc::getNeedCoinByVip("skill").left()), Color::white, size);
        open<TipNode>(*this, std::move(question));
    };
    pay(*this, {.kind = "skill", .ask = ask, .request = Req::BuyBuySkillPoint});
}

void HeroSkNode::cbRequest(Request request, const Json&) {
    if (request == Req::CardSkillUp) {
        // Must go before redraw: once the store holds the new level 15, three leftover steps would
        // show it as 18.
        batch_.reset();
        // The effect plays just when the raised hero is still the one on screen.
        if (sent()["ucid"].toText() == screen_.ucid()) sparkle(int(sent()["skill"].toInt()));
        MusicDirector::playUIEffect("ui_jineng_shengji");
    } else {
        showToast(getLanText("HeroSkNodeTip1"));
    }
    redraw();
    screen_.updateHeroLayerNew();
}

void HeroSkNode::cbRefused(Request request) {
    // Dropping the batch makes the redraw fall back to the stored levels and points.
    if (request == Req::CardSkillUp) batch_.reset();
    redraw();
}
