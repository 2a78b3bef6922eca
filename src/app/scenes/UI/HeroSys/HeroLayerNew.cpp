/*
 * Shows one hero out of `cardArray`, with a picture view to turn through them, a header of numbers
 * and one open tab. `curIndex` decides which hero `ucid` and `hero` mean. Swipes, arrows and
 * `turnTo` move the picture view first; `heroChanged` then takes over its index and redraws the
 * header, the tab and a popup that follows along. Changes in the stores go through `redrawAll`
 * instead, which keeps the hero. `page_` points into the open tab, so it has to be renewed
 * whenever the tab is replaced.
 */
#include "app/scenes/UI/HeroSys/HeroLayerNew.h"

#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Icons/ComHeroHead.h"
#include "app/Common/Lists/ComPageView.h"
#include "app/Common/Screens/AfterMerge.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Data/Player/PowerChange.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/HFunc.h"
#include "app/Data/Rules/Unlocks.h"
#include "app/Session.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/UI/HeroSys/Bonds/HeroKarmaNode.h"
#include "app/scenes/UI/HeroSys/Growth/HeroUpNode.h"
#include "app/scenes/UI/HeroSys/HeroFeatures.h"
#include "app/scenes/UI/HeroSys/HeroTipNode.h"
#include "app/scenes/UI/HeroSys/HeroTips.h"
#include "app/scenes/UI/HeroSys/Skills/HeroSkNode.h"
#include "engine/figure/Particles.h"
#include "rules/StuffId.h"

namespace {

// One row for each tab button: its tag, its place in the layout, and its pictures when closed and
// open.
struct TabLook {
    HeroLayerNew::Tag tag;
    std::string_view holder, off, on;
};

constexpr TabLook tabLooks[] = {
    {HeroLayerNew::growth, "btnGrowth", "IMGUI/HeroSys/newHeroRes/up_off.png", "IMGUI/HeroSys/newHeroRes/up_on.png"},
    {HeroLayerNew::skills, "btnSkill", "IMGUI/HeroSys/newHeroRes/skill_off.png",
     "IMGUI/HeroSys/newHeroRes/skill_on.png"},
    {HeroLayerNew::position, "btnPos", "IMGUI/SLGRes/PosRes/posoff.png", "IMGUI/SLGRes/PosRes/poson.png"},
    {HeroLayerNew::bonds, "btnKarma", "IMGUI/HeroSys/newHeroRes/karma_off.png",
     "IMGUI/HeroSys/newHeroRes/karma_on.png"},
    {HeroLayerNew::armor, "btnArmor", "IMGUI/HeroSys/newHeroRes/armor_off.png",
     "IMGUI/HeroSys/newHeroRes/armor_on.png"},
};

constexpr Size pictureArea{700, 751};
constexpr int firstAwakenedStar = 6;

}  // namespace

void playHeroVoice(std::string_view cid) {
    // The file name is the hero's number, a 0 and the take: number 12 with take 2 gives
    // "sound/hero/1202.mp3".
    MusicDirector::playEffectCV(formatText("sound/hero/%d0%d.mp3", HFunc::checkCidInt(cid), HFunc::random(1, 2)));
}

const CardModule& HeroLayerNew::hero() const {
    // The reference points into the store, and `at` throws if the player has no hero with this id.
    return the<CardData>().getAllUserCards().at(ucid());
}

// The order matters: the tab buttons and their lock must exist before `menuCallback` opens the
// first tab, since `updateBtn` uses both. That call also sets `page_`, which `redrawAll` needs.
void HeroLayerNew::initUI() {
    loadCsbFile("CSB/HeroSysNew/HeroLayerNew.csb");
    ComFunc::shrinkInFlatWindow(ui_.get("front"));
    ui_.get("awakened").add<Particles>("Particle/wujiang.plist");
    NewbieDialog::newBieBtn(NewbieDialog::Parked::HeroLayerBack) =
        ui_.button("btnBack", {.picture = "IMGUI/BattleField/Mission/back.png", .sound = Click::silent},
                   [this] { menuCallback(back); });
    leavesBy(ui_.get("btnBack"));
    ui_.button("btnMore", {"IMGUI/HeroSys/newHeroRes/arrowUp.png"}, [this] { menuCallback(secondaryStats); });
    addHeroView();
    addTabs();
    addArrows();
    showSwipeHint();
    menuCallback(growth);
    updateHeroLayerNew(Voice::yes);
    myNewBie();

    afterMerge(*this, Merge::heroPower, [this] {
        // A step's animation holds the cover. It redraws when it ends, so a merge that arrives
        // meanwhile doesn't show the new numbers early.
        if (!cover.held()) redrawAll();
    });
}

void HeroLayerNew::redrawAll() {
    updateHeroLayerNew();
    page_->storesChanged();
}

void HeroLayerNew::onEnter() {
    the<Session>().HASHEROSYS = true;
    // The stores may have changed while the screen was off the stage, so it catches up on
    // entering.
    redrawAll();
}

void HeroLayerNew::onExit() {
    the<Session>().HASHEROSYS = false;
}

void HeroLayerNew::addHeroView() {
    // Fills a page of the view with the picture of the hero at its index, standing centred on the
    // lower edge: x is 350 in an area 700 wide.
    const auto fill = [this](const ComPageView::Page& page) {
        page.node.removeChildren();
        auto& body = page.node.add<Sprite>(ImgGet::getStuffImg(cardArray[page.index]));
        body.anchor = {0.5, 0};
        body.pos = {pictureArea.width / 2, 0};
        body.setScale(1.336f);
        // The short delay lets this callback return before `heroChanged` asks the view for its
        // index.
        if (page.isChanged) after(0.05, [this] { heroChanged(); });
    };
    Node& holder = ui_.get("heroView");
    // `turnTo` calls this again after adding a hero, so the old view is cleared away first.
    holder.removeChildren();
    heroView = &holder.add<ComPageView>(ComPageView::Params{.rect = {{}, pictureArea},
                                                            .maxCnt = int(cardArray.size()),
                                                            .curIndex = curIndex,
                                                            .bLoop = true,
                                                            .bSwallow = false,
                                                            .fncb = fill});
}

void HeroLayerNew::addTabs() {
    for (const TabLook& look : tabLooks) {
        auto& button = ui_.keep<QVButton>(look.holder, look.off, look.on);
        button.onClick = [this, tag = look.tag] { menuCallback(tag); };
        tabs_[look.tag] = &button;
    }
    if (!ComFunc::getIsOpen(Feature::SLG, Quiet::yes)) ui_.show("posLock");
}

void HeroLayerNew::addArrows() {
    const Ui arrows = Ui::load(*this, "CSB/HeroSysNew/HeroArrows.csb");
    btnNode = &arrows.root();
    arrows.button("btnLeft", {"IMGUI/Common/arrow1.png"}, [this] { cbSlide(-1); }).zoomRect(1.4f);
    arrows.button("btnRight", {"IMGUI/Common/arrow1.png"}, [this] { cbSlide(1); }).zoomRect(1.4f);
}

void HeroLayerNew::showSwipeHint() {
    const int level = the<UserData>().getUserInfo().lv_;
    Node& hint = ui_.get("switchHero");
    // Shown from level 10 to 30, both included; it blinks for 3.5 seconds in all and then hides.
    hint.visible = level >= 10 && level <= 30;
    if (hint.visible) hint.run(seq(delay(1), fadeOut(0.5), fadeIn(0.5), delay(1), fadeOut(0.5), hide()));
}

void HeroLayerNew::myNewBie() {
    const auto step = [this](const char* guide, int myStep, Tag tab, std::string text) {
        return GuideStepParams{.serverStep = guide,
                               .myStep = myStep,
                               .touchNode = *tabs_[tab],
                               .text = std::move(text),
                               .deltaPt = {50, 0}};
    };
    NewbieDialog::offer(*this, [step] {
        return GuideSteps{step("2_3", 4, skills, getLanText("Text_NewTip241")),
                          step("8_2_2", 2, position, getLanText("SLGSevenTop3"))};
    });
}

void HeroLayerNew::menuCallback(Tag tag) {
    // `back` and `secondaryStats` are buttons rather than tabs, and return before any tab is
    // touched.
    if (tag == back) return closeWithSound();
    if (tag == secondaryStats) return openSecondaryStats();
    MusicDirector::playUISure();
    if (tag != position || ComFunc::getIsOpen(Feature::SLG)) openTab(tag);
}

// The new tab is made before the old one goes, so a null from `makeTab` leaves the screen as it
// was. An open popup is removed while the old tab still stands.
void HeroLayerNew::openTab(Tag tag) {
    if (awaitsAnswer(ui_.get("myNode"))) return;
    Owned<Node> tab = makeTab(tag);
    if (!tab) return;
    if (popup_) popup_->remove();
    Node& holder = ui_.get("myNode");
    holder.removeChildren();
    // Whatever `makeTab` returns must also be a `HeroPage`; otherwise this cast throws.
    page_ = &dynamic_cast<HeroPage&>(holder.add(std::move(tab)));
    updateBtn(tag);
}

Owned<Node> HeroLayerNew::makeTab(Tag tag) {
    switch (tag) {
    case growth: return make<HeroUpNode>(*this);
    case skills: return make<HeroSkNode>(*this);
    case position: return FromHero::positionTab(*this);
    case bonds: return make<HeroKarmaNode>(*this);
    // This is `armor`: `menuCallback` has dealt with `back` and `secondaryStats` before a tab is
    // made.
    default: return FromHero::armorTab(*this);
    }
}

void HeroLayerNew::updateBtn(Tag chosen) {
    for (const TabLook& look : tabLooks) {
        tabs_[look.tag]->setNormalImage(look.tag == chosen ? look.on : look.off);
        tabs_[look.tag]->setBtnDisable(look.tag == chosen);
    }
    // Comes after the loop, which has just given the locked tab its picture again.
    if (ui_.get("posLock").visible) UISpriteEx::darkNode(tabs_[position]->btnSp());
}

void HeroLayerNew::openSecondaryStats() {
    // Turns the arrow upside down while the popup is open; its `onClose` turns it back.
    ui_.get("btnMore").scaleY = -1;
    open<HeroTipNode>(*this, ucid()).onClose = [this](Changed) { ui_.get("btnMore").scaleY = 1; };
}

void HeroLayerNew::turnTo(const std::string& other) {
    if (other == ucid()) return;
    // For a hero that isn't in the list this is the list's size, which becomes its index once it
    // is added: with three heroes, 3.
    const int index = int(std::ranges::find(cardArray, other) - cardArray.begin());
    if (index < std::ssize(cardArray)) {
        heroView->setIndexAndRefresh(index);
    } else {
        // Recruited since the screen opened.
        cardArray.push_back(other);
        // Set before the view is rebuilt, because `addHeroView` opens it at `curIndex`.
        curIndex = index;
        addHeroView();
    }
    after(0.05, [this] { heroChanged(); });
}

// Only now does the hero change, so that a tap always goes to the one whose numbers are shown.
void HeroLayerNew::heroChanged() {
    curIndex = heroView->curIndex();
    updateHeroLayerNew(Voice::yes);
    page_->showHero(ucid());
    // A popup with its own arrow handler is not told, as its arrows don't turn the hero.
    if (auto* page = dynamic_cast<HeroPage*>(popup_.get()); page && !onArrow_) page->showHero(ucid());
}

void HeroLayerNew::showArrowsOver(CLayerBase& popup, Callback<int> onArrow) {
    popup_ = popup;
    // Replaced even when empty, so that an earlier popup's handler doesn't answer the arrows of
    // this one.
    onArrow_ = std::move(onArrow);
    btnNode->visible = true;
    // One above the popup, so that the arrows are not hidden behind it.
    btnNode->z = popup.z + 1;
    // Ends the watch of an earlier popup, so that watches don't pile up. The new one hides the
    // arrows on the first frame after the popup is gone.
    btnNode->stopAllActions();
    btnNode->everyFrame([this](double) {
        if (!popup_) hideArrows();
    });
}

void HeroLayerNew::hideArrows() {
    btnNode->visible = false;
    btnNode->stopAllActions();
}

void HeroLayerNew::cbSlide(int way) {
    // The weak handle is empty once the popup is gone, and a late tap then does nothing.
    if (!popup_) return;
    if (onArrow_)
        onArrow_(way);
    else
        heroView->setPosRightOrLeft(way < 0);
}

// A plain redraw stays silent; the voice is asked for when the screen opens or turns to a hero,
// not after every reply.
void HeroLayerNew::updateHeroLayerNew(Voice voice) {
    const CardModule& shown = hero();
    the<PowerChange>().watchHero(shown.cid_);
    if (voice == Voice::yes) playHeroVoice(shown.cid_);
    showNumbers(shown);
    ui_.picture("skType", crystalBadge(shown.super_skill_type_));
    ui_.picture("ctypeImg", formatText("IMGUI/HeroSys/WeaponTypeImg/ctypeImg%d.png", shown.ctype_));
    ui_.picture("belong", formatText("IMGUI/HeroSys/newHeroRes/belong%d.png", shown.belong_));
    ui_.text("heroName", shown.newname_, HeroStageColor[shown.stage_]);
    ui_.text("heroDesc", shown.card_desc2_);
    ui_.text("qualification", getLanText("ZiZHi") + std::to_string(shown.qualification_));
    ComFunc::showStarNoParticle(ui_.part("stars").family<Sprite>("star", 5), shown.star_, false, 0);
    ui_.show("awakened", shown.star_ >= firstAwakenedStar);
    showBackground(shown.stageNew_);
    setRedTips();
}

// Health, attack and both defences have the matching `baby` part added through `wholeOf`;
// `fightPower` is shown as it stands. Taking the card as an argument allows numbers that are not
// in the store.
void HeroLayerNew::showNumbers(const CardModule& shown) {
    const HeroAttributes& stats = shown.attributes_;
    ui_.text("heroLv", shown.lv_);
    ui_.text("fightPower", stats.fightPower);
    ui_.text("hp", stats.hp + wholeOf(stats.baby.hp));
    ui_.text("attack", stats.attack + wholeOf(stats.baby.attack));
    ui_.text("defence", stats.defence + wholeOf(stats.baby.defence));
    ui_.text("mdefence", stats.mdefence + wholeOf(stats.baby.mdefence));
}

void HeroLayerNew::showBackground(int tier) {
    const std::string file = formatText("IMGUI/BG/belong%d.jpg", tier);
    // Most redraws keep the tier, and without this check each would start the fade again.
    if (background_ && background_->file() == file) return;
    Node& holder = ui_.get("background");
    // A copy taken before the new picture is added, so `older` holds just the earlier ones.
    const std::vector<Node*> older = holder.children();
    background_ = &holder.add<Sprite>(file);
    background_->size = holder.size;
    background_->pos = holder.size.center();
    if (older.empty()) return;
    background_->opacity = 0;
    background_->run(fadeIn(0.5));
    // The fade takes 0.5 seconds and the old picture stays for 0.55, so no gap shows between them.
    older.back()->run(seq(delay(0.55), removeSelf()));
}

void HeroLayerNew::setRedTips() {
    const CardData& heroes = the<CardData>();
    // The mark is set for true and false alike, so a redraw also takes away one that no longer
    // applies. The bonds tab has none here.
    const auto tip = [this](Tag tab, bool red) { UIRedTipEx::extend(*tabs_[tab], {32, 40}, red); };
    tip(growth, HeroTips::growthTab(hero()));
    tip(skills, heroes.checkRedTipSkillById(ucid()));
    tip(position, FromHero::positionRedTip(ucid()));
    tip(armor, heroes.getArmorRedTip(ucid()));
}
