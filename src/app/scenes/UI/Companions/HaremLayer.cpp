/*
 * Runs the court around one selected companion, held by id and looked up in the store when needed.
 * The column of faces reports her to select(), which keeps the id and redraws picture, foods and
 * growth. The buttons send requests; a reply redraws either this screen alone or, by way of the
 * column, both. The guide is offered at the end of the set-up and again after each reply that
 * arrives here.
 */
#include "app/scenes/UI/Companions/HaremLayer.h"

#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Prompts/Shortfalls.h"
#include "app/Common/Screens/AfterMerge.h"
#include "app/Data/Companions/HaremData.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/ResIcons.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/UI/Companions/HaremBitNode.h"
#include "app/scenes/UI/Companions/HaremNameChangeNode.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"

namespace {

constexpr char guide[] = "4_Harme_2";

// Appends to the line and doesn't clear it. A price of 50 of one thing and 3 of another gives the
// text before, icon, 50, icon, 3, and the text after; an empty price leaves just the two texts.
void writePrice(ColorLabel& line, std::string_view before, const Cost& price, std::string_view after) {
    line.addString(before);
    for (const auto& [id, count] : price) {
        line.addSprite(ComFunc::getResSmallIcon(id));
        line.addString(std::to_string(count), QualityColor::yellow);
    }
    line.addString("  " + std::string(after));
}

}  // namespace

CLayerBase* FromCity::companions(Node& city) {
    return &open<HaremLayer>(city);
}

void HaremLayer::initUI() {
    loadCsbFile("CSB/MainCity/Harem/HaremLayer.csb");
    ComFunc::shrinkInFlatWindow(ui_.get("front"));
    addCloseButton(ui_.get("closeBtnNode"));
    ui_.button("btnRules", {"IMGUI/Common/helpIcon.png"}, [] { CommonRules::showDlg("haremRule"); });
    ui_.button("btnUnlock", {anniu(5), getLanText("HaremTip8")}, [this] { askToUnlock(); });
    ui_.onTap("btnRename", [this] { open<HaremNameChangeNode>(*this, selectedId_); });
    // The rename is sent by the dialog on top, so this screen listens for that request to show the
    // new name.
    afterMerge(*this, {Req::ChangeName}, [this] { updateUI(); });
    for (int zone = 1; zone <= 3; ++zone) {
        const auto answer = [this, zone] {
            if (selected() && selected()->setGetOpenLv()) MusicDirector::playBeautyTouchMuisc(selectedId_, zone);
        };
        ui_.onTap("touch" + std::to_string(zone), answer, Click::silent);
    }
    // One loop lasts 2.5 seconds: up 5 in 0.9 while growing to full size, then down 5 in 1.6 while
    // shrinking by a hundredth. The moves cancel out, so the body doesn't drift.
    ui_.get("body").run(forever(
        seq(together(moveBy(0.9, {0, 5}), scaleTo(0.8, 1)), together(moveBy(1.6, {0, -5}), scaleTo(1, 0.99f)))));
    // Must come before the column's updateUI(): that reports the selection at once, and select()
    // refreshes and scrolls this list.
    addFoodList();
    faces_ = &ui_.keep<HaremBitNode>("companions", [this](const HaremModule& companion) { select(companion); });
    faces_->updateUI();
    offerGuide();
}

const HaremModule* HaremLayer::selected() const {
    return the<HaremData>().getAllUserHaremsById(selectedId_);
}

// The food stays where it is for the same companion: the next tap at that place serves the same dish.
void HaremLayer::select(const HaremModule& companion) {
    // She also speaks when the same companion is reported again, as after a reply that refreshes
    // the column.
    if (companion.setGetOpenLv()) MusicDirector::playBeautySayMuisc(companion.harem_);
    const bool isAnother = std::exchange(selectedId_, companion.harem_) != companion.harem_;
    updateUI();
    if (isAnother) foodList_->scrollTo({});
}

void HaremLayer::updateUI() {
    // A batch belongs to the companion and the cells shown until now, so a redraw throws it away
    // unsent.
    dropBatch();
    const HaremModule* companion = selected();
    ui_.show("companion", companion);
    if (!companion) return;
    showCompanion(*companion);
    showFoods(*companion);
    showGrowth(*companion);
}

void HaremLayer::showCompanion(const HaremModule& companion) {
    const bool unlocked = companion.setGetOpenLv();
    // Decides what a locked companion shows. With an open_lv_ of 30, a player at level 29 reads
    // the level he needs; from level 30 on he gets the unlock button and the price instead.
    const bool isDue = companion.open_lv_ <= the<UserData>().getUserInfo().lv_;
    ui_.picture("body", "IMGUI/Stuff/HaremBit/" + companion.bodyPic_);
    ui_.get("body").grey = unlocked ? Grey::none : Grey::stone;
    ui_.text("companionName", companion.myName_);
    ui_.show("btnRename", unlocked);

    const bool follows = companion.status_ != 0;
    ui_.button("btnFollow", {anniu(follows ? 3 : 1), follows ? getLanText("HaremTip7") : getLanText("HaremTip6")},
               [this] { toggleFollowing(); });
    ui_.show("btnFollow", unlocked);

    ui_.show("levelStrip", !unlocked);
    ui_.show("openLv", !isDue);
    ui_.text("openLv", getLanText("HeroLv") + std::to_string(companion.open_lv_) + getLanText("TLvOpen"));
    ui_.show("btnUnlock", !unlocked && isDue);
    ui_.show("price", isDue);
    auto& price = ui_.put<ColorLabel>("price");
    writePrice(price, getLanText("ChangeNameTip2") + " ", companion.unlock_cost_, getLanText("HaremTip9"));
    price.setCenter();

    ui_.keep<ComStuffHead>("petIcon").updateUI(companion.petData_);
}

// Draws the companion it is given and not selected(), because tickBatch() passes a copy with
// experience that the server hasn't granted yet.
void HaremLayer::showGrowth(const HaremModule& companion) {
    const std::string level = "Lv." + std::to_string(companion.lv_);
    ui_.text("lv", level);
    ui_.bar("expBar", companion.nowExp_, companion.lvNeedExp_);
    // At the top level the numbers give way to MAX; the bar still gets the plain values.
    ui_.text("exp",
             companion.lv_ >= companion.maxlv_ ? "MAX" : formatText("%d/%d", companion.nowExp_, companion.lvNeedExp_));

    std::string effects;
    for (const HaremEffect& effect : companion.buffData_.buffInfo)
        effects += (effects.empty() ? "" : "\n") + effect.myDesc;
    ui_.text("skillName", companion.buffData_.name, StageColor[companion.stage_]);
    ui_.text("skillLv", level);
    ui_.text("skillText", effects);

    const HaremPetModule& pet = companion.petData_;
    ui_.text("petSkillName", pet.petSkillData_.name, StageColor[pet.stage_]);
    ui_.text("petLv", "Lv." + std::to_string(pet.lv_));
    ui_.text("petSkillText", pet.petSkillData_.myDesc);
}

void HaremLayer::toggleFollowing() {
    // The new status is worked out from the stored one, which changes only with the answer. A
    // second tap before that would ask for the same status again.
    if (!isSending(Req::ChangeStatus))
        send(Req::ChangeStatus, {{"beauty_id", selectedId_}, {"status", selected()->status_ == 0 ? 1 : 0}});
}

void HaremLayer::askToUnlock() {
    if (isSending(Req::BeautyUnlock)) return;
    const Json cost = the<DICT>().getBaseHaremById(selectedId_)["unlock_cost"];
    // When checkRes() answers true, the attempt ends here without a question; the callback it gets
    // closes this screen. The request itself goes out only from the OK of the question below.
    if (ComFunc::checkRes(*this, cost, [this] { deleteMe(); })) return;

    TipNode::Params question = TipNode::okCancel({}, [this] { send(Req::BeautyUnlock, {{"beauty_id", selectedId_}}); });
    question.colorLabel = make<ColorLabel>();
    writePrice(*question.colorLabel, getLanText("HeroSkNodeTip7"), selected()->unlock_cost_,
               getLanText("HaremTip9") + "?");
    open<TipNode>(*this, std::move(question));
}

void HaremLayer::cbRequest(Request request, const Json&) {
    // Following shows on this screen alone. Other replies can change a face or its mark, so the
    // column is refreshed, and its report comes back through select() to redraw this screen too.
    if (request == Req::ChangeStatus)
        updateUI();
    else
        faces_->updateUI();
    if (request == Req::BeautyUnlock) showToast(getLanText("HaremTip10"));
    offerGuide();
}

// It begins only when its first step can be taken: else it would hold the player before a dish that nobody eats.
void HaremLayer::offerGuide() {
    const HaremModule* companion = selected();
    if (the<HaremData>().getCanNew() && companion && companion->setGetOpenLv() && firstOwnedFood())
        NewbieDialog::setOpenStep(guide);
    // The conditions above only govern the beginning. Once the open step is this guide, it is
    // offered again without them, so that it can go on after a reply.
    if (NewbieDialog::getOpenStep() != guide) return;
    // Passed as a function, so the nodes are looked up when the steps are asked for and not
    // before: a redraw may have changed the food cells. The steps are listed backwards, the dish
    // being 1, following 2 and closing 3.
    const auto steps = [this] {
        return GuideSteps{{.serverStep = guide,
                           .myStep = 3,
                           .touchNode = ui_.get("closeBtnNode"),
                           .text = getLanText("HaremTip3"),
                           .myEnd = true},
                          {guide, 2, ui_.get("btnFollow"), getLanText("HaremTip4")},
                          {.serverStep = guide,
                           .myStep = 1,
                           .touchNode = firstOwnedFood(),
                           .text = getLanText("HaremTip5"),
                           .tableView = foodList_}};
    };
    NewbieDialog::offer(*this, steps, 0.3);
}
