/*
 * Shows the leader's decorations and drives their growth. Each redraw starts from the store:
 * `updateUI` fills the slots and then the details of the selected position, and a tap on another
 * slot, a reply or a closed gem screen leads back to it. Strengthening and breaking through end in
 * the same request, sent by `sendUp`, which notes beforehand which of the two it is so that the
 * reply can be announced rightly. Raising all decorations has its own request, and neither is sent
 * while the other is under way.
 */
#include "app/scenes/UI/Leader/Looks/MainHeroDecorationNode.h"

#include "app/Common/Dialogs/QuickAlert.h"
#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Prompts/PaidAction.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Leader/LeaderData.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/Unlocks.h"
#include "app/Openers/Gems.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/UI/HeroSys/Growth/CostRow.h"
#include "app/scenes/UI/Leader/Gems/GemHoleIcon.h"
#include "app/scenes/UI/Leader/MainHeroLayer.h"
#include "engine/base/Files.h"
#include "engine/figure/Particles.h"
#include "rules/leader/LeaderLooks.h"

namespace {

const std::map<int, DecorationModule>& decorations() {
    return the<LeaderData>().getLeaderInfo().decorations_;
}

const DecorationModule* decorationAt(int64_t position) {
    const auto found = decorations().find(int(position));
    return found == decorations().end() ? nullptr : &found->second;
}

std::string slotName(int64_t position) {
    return "decoration" + std::to_string(position);
}

// Any property other than the three named here gets the magic icon.
std::string_view iconOfStat(std::string_view property) {
    if (property == "hp_add") return "IMGUI/Common/c_hpIcon.png";
    if (property == "attack_add") return "IMGUI/Common/c_attackIcon.png";
    return property == "defence_add" ? "IMGUI/Common/c_physicalIcon.png" : "IMGUI/Common/c_magicIcon.png";
}

// The user level that the position's first hole asks for. Both the look of the gem button and the
// refusal in `openGems` go by it, so they agree.
int64_t gemLevelOf(int position) {
    return the<DICT>().serverDecorationsHoleCfg[std::to_string(position)]["1"]["user_lv"].toInt();
}

std::vector<CostRow::Cell> materialsOf(const DecorationModule& decoration) {
    std::vector<CostRow::Cell> cells;
    for (const auto& [id, needed] : decoration.costBreak_) cells.push_back({ComFunc::getStuffInfoById(id), needed, id});
    return cells;
}

}  // namespace

std::string bigPictureOf(const DecorationModule& decoration) {
    return the<Files>().exists(decoration.picture()) ? decoration.picture() : "IMGUI/Stuff/HeroDecoration/dec_1_1.png";
}

Owned<LeaderPage> makeDecorationPage(MainHeroLayer& screen) {
    return make<MainHeroDecorationNode>(screen);
}

void MainHeroDecorationNode::initUI() {
    ui_.keep<Particles>("sparks", "Particle/shipin.plist").removesWhenFinished = true;
    ui_.keep<Particles>("glow", "Particle/stage5BgShow.plist").setScale(1.3f);
    // Up 30 and down 30 again, so that the picture ends each round where it began and doesn't
    // drift.
    ui_.get("bigPicture").run(forever(seq(moveBy(1, {0, 30}), moveBy(0.5, {0, -30}))));
    ui_.keep<CostRow>("materials", [this] { screen_.deleteMe(); });

    ui_.button("btnStrengthen", {anniu(1), getLanText("gwdStrengthen")}, [this] { strengthen(Steps::one); });
    ui_.button("btnOneKey", {anniu(5), getLanText("Text_MainHeroDecorationNode2")}, [this] { strengthen(Steps::all); });
    ui_.button("btnAllUp", {anniu(5), getLanText("DecorationAllUp")}, [this] {
        if (!isBusy()) send(Req::LeaderAllDecorationUp);
    });
    ui_.get("btnAllUp").run(forever(seq(scaleTo(0.5, 0.8f), scaleTo(0.3, 1))));
    if (ComFunc::checkOpen(Feature::gemDig, Quiet::yes))
        ui_.button("btnGem", {.picture = "IMGUI/MainCityRes/MainHeroRes/gemBtn.png", .scale = 0.7f},
                   [this] { openGems(); });

    // Needs the glow made above. It also runs the first `updateUI`, which settles whether the
    // strengthen button is shown before the guide below asks for it.
    select(selected_);
    if (NewbieDialog::getOpenStep() != "2_9") return;
    NewbieDialog::offer(*this, [this] {
        const bool offered = ui_.get("btnStrengthen").shown();
        return GuideSteps{{.serverStep = "2_9",
                           .myStep = 4,
                           .touchNode = offered ? &ui_.get("btnStrengthen") : nullptr,
                           .myEnd = true}};
    });
}

void MainHeroDecorationNode::select(int position) {
    selected_ = position;
    ui_.get("glow").pos = ui_.get(slotName(position)).pos;
    ui_.made<Particles>("glow").restart();
    updateUI();
}

void MainHeroDecorationNode::updateUI() {
    for (const auto& [position, decoration] : decorations())
        if (ui_.find(slotName(position))) showSlot(position, decoration);
    ui_.show("btnAllUp", user().viplv_ >= LeaderLooks::allUpVip && the<LeaderData>().checkDecAllUp());
    // Comes before the early return, so the screen is also updated when the selected place is
    // empty.
    screen_.updateUI();

    const DecorationModule* decoration = decorationAt(selected_);
    ui_.show("selected", decoration);
    if (!decoration) return;
    // The cast passes over children that are not buttons. With no gem button put there, as when
    // the feature was closed in `initUI`, nothing is darkened.
    for (Node* gems : ui_.get("btnGem").children())
        if (auto* button = dynamic_cast<QVButton*>(gems))
            user().lv_ < gemLevelOf(selected_) ? button->DarkBtn() : button->unDarkBtn();
    showBonus(*decoration);
    // Just one of the three is shown: the mark at the top level, otherwise the break-through when
    // one is due, otherwise the strengthening. The top level wins even if `need_break_` is set.
    ui_.show("maxMark", decoration->isLvMax());
    ui_.show("strengthening", !decoration->isLvMax() && !decoration->need_break_);
    ui_.show("breaking", !decoration->isLvMax() && decoration->need_break_);
    ui_.amount("gold", "gold", decoration->costGold_,
               decoration->costGold_ > user().gold_ ? Palette::bad : Color::white, 28);
    showBreakThrough(*decoration);
}

void MainHeroDecorationNode::showSlot(int position, const DecorationModule& decoration) {
    const Ui slot = ui_.part(slotName(position));
    ComStuffHead& icon =
        slot.keep<ComStuffHead>("icon").updateUI(decoration).showLv("Lv." + std::to_string(decoration.lv_));
    icon.onClick = [this, position] {
        // Keeps a second tap on the same slot from restarting the glow.
        if (position != selected_) select(position);
    };
    UIRedTipEx::extend(slot.get("icon"), {52, 52}, the<LeaderData>().checkRedTipDecById(position));
    UIRedTipEx::extendGreen(slot.get("icon"), {52, 52}, the<LeaderData>().checkGreenTipDecById(position));

    // Centres the row on its node: three holes stand at -35, 0 and 35, two at -17.5 and 17.5.
    constexpr float pitch = 35;
    showGemHoles(slot.get("holes"), decoration.hole, {-pitch * (float(decoration.hole.size()) - 1) / 2, 0}, {pitch, 0},
                 0.25f);
}

void MainHeroDecorationNode::showBonus(const DecorationModule& decoration) {
    ui_.picture("bigPicture", bigPictureOf(decoration));
    ui_.text("decName", decoration.name_, StageColor[decoration.stage_]);
    ui_.text("decLv", "Lv." + std::to_string(decoration.lv_));
    ui_.picture("statIcon", iconOfStat(decoration.property_));
    ui_.text("add", decoration.add_);
    ui_.text("addNext", "+" + Json(decoration.addNext_).toText());
    ui_.show("addNext", !decoration.isLvMax());
    // The width is that of the text set above, so this must follow it.
    ui_.get("addNext").pos.x = ui_.get("add").pos.x + ui_.get("add").size.width + 10;
}

void MainHeroDecorationNode::showBreakThrough(const DecorationModule& decoration) {
    ui_.made<CostRow>("materials").show(materialsOf(decoration));
    const bool isDue = user().lv_ >= decoration.lead_lv_;
    auto& line = ui_.put<ColorLabel>("breakText");
    line.addString(isDue ? getLanText("Text_MainHeroDecorationNode6") : getLanText("Text_MainHeroDecorationNode4"),
                   Palette::aside, 22);
    if (!isDue) {
        line.addString(formatText(" Lv.%d ", decoration.lead_lv_), QualityColor::yellow, 22);
        line.addString(getLanText("Text_MainHeroDecorationNode5"), Palette::aside, 22);
    }
    line.setCenter();
    ui_.button("btnBreak", {anniu(isDue ? 1 : 6), getLanText("upJie")},
               [this, isDue] { isDue ? breakThrough() : showToast(getLanText("HeroLvShort")); });
}

// One request at a time: behind one that reaches a break level, another would break through unasked.
bool MainHeroDecorationNode::isBusy() const {
    return isSending(Req::LeaderDecorationUp) || isSending(Req::LeaderAllDecorationUp);
}

void MainHeroDecorationNode::strengthen(Steps steps) {
    if (QuickAlert::showDlgGold(decorationAt(selected_)->costGold_)) sendUp(steps);
}

// Materials that are short can be paid for with coins. Each material counts by itself, so a
// surplus of one makes up for no other: needing 10 with 7 owned and 5 with 9 owned gives 3 + 0 = 3
// missing, at `coinPerMissingMaterial` each. With none missing the request goes out without a
// question.
void MainHeroDecorationNode::breakThrough() {
    if (isBusy()) return;
    int64_t missing = 0;
    for (const CostRow::Cell& cell : materialsOf(*decorationAt(selected_)))
        missing += std::max<int64_t>(cell.needed - cell.stuff.num_, 0);
    if (missing == 0) return sendUp(Steps::all);

    const auto ask = [this](int64_t price, Callback<> yes) {
        TipNode::Params question =
            TipNode::okCancel(getLanText("HeroStageNodeTip1") + std::to_string(price) + getLanText("coinHelp"), yes);
        question.btnTextTwo = getLanText("T_sureEX");
        open<TipNode>(*this, std::move(question));
    };
    pay(*this, {.price = missing * LeaderLooks::coinPerMissingMaterial, .ask = ask, .then = [this](Shown shown) {
                    sendUp(Steps::all, shown);
                }});
}

// Asks `isBusy` again, as another request may have started while the question was open.
// `brokeThrough_` is set only after that, so a dropped call can't change it for the request under
// way, and before the reply renews `need_break_`.
void MainHeroDecorationNode::sendUp(Steps steps, Shown shown) {
    if (isBusy()) return;
    brokeThrough_ = decorationAt(selected_)->need_break_;
    send(Req::LeaderDecorationUp, {{"decoration", selected_}, {"all", steps == Steps::all}}, shown);
}

void MainHeroDecorationNode::openGems() {
    if (!ComFunc::checkOpen(Feature::gemDig)) return;
    if (const int64_t level = gemLevelOf(selected_); user().lv_ < level)
        return showToast(getLanText("ComFuncHeroLvOpen", level));
    // `GemLayer` takes 1 off its tab to get the bearer, hence the 1 added here: decoration 3 goes
    // in as 4.
    openGemLayer(*this, selected_ + 1).onClose = [this](Changed) { updateUI(); };
}

void MainHeroDecorationNode::cbRequest(Request request, const Json& reply) {
    if (request == Req::LeaderAllDecorationUp) {
        for (const auto& [position, levels] : reply.members())
            if (const std::string slot = slotName(Json(position).toInt()); ui_.find(slot))
                ui_.part(slot).keep<Particles>("risen", "Particle/shenji.plist").restart();
    } else if (const DecorationModule* raised = decorationAt(sent()["decoration"].toInt())) {
        // The decoration comes from the request and not from `selected_`, which may have changed
        // since. `need_break_` now tells of the new level: a break-through is named first, then
        // the arrival at a break level, then a plain rise with its level.
        showToast(brokeThrough_         ? getLanText("MHDNodeTip1", raised->name_)
                  : raised->need_break_ ? getLanText("MHDNodeTip2", raised->name_)
                                        : getLanText("MHDNodeTip3", raised->name_, raised->lv_));
    }
    updateUI();
}
