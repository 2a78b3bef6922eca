/*
 * Builds the parts of the team setup screen and redraws them when the team changes. initCardList()
 * fills the scrolling list, and a tap on a head there or in the bottom strip goes to
 * cbComHeroHead() with the hero's ucid; heroes of the saved deck are put in by the same call.
 * setBottomDeck() redraws the strip, the totals and the marks from ownedMembers(), while the place
 * frames and the leader's head come once from initBottomDeck(). Heads are found again by ucid or
 * by node name, so the "strip_" names must match in both places that use them.
 */
#include "app/Common/Buttons/ArmatureBtn.h"
#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Icons/ComHeroHead.h"
#include "app/Common/Icons/ComLeaderHead.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Gear/EquipData.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Data/Leader/LeaderData.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/LeaderLook.h"
#include "app/scenes/Fight/FightCommon/BattleModes.h"
#include "app/scenes/Fight/TeamSetup/EnemyPreview.h"
#include "app/scenes/Fight/TeamSetup/FightChooseLayer.h"
#include "engine/figure/Particles.h"

namespace {

constexpr int headsInARow = 5;
constexpr Size roomOfAHead{132, 166};
enum SideTab { heroTab = 111, enemyTab = 222 };

// A few words in a box, until the next touch.
class LineLayer final : public CLayerBase {
public:
    LineLayer(std::string_view layout, Json text) : layout_(layout), text_(std::move(text)) {}

private:
    void initUI() override {
        loadCsbFile(layout_).text("line", text_);
        Node &box = ui_.get("box"), &line = ui_.get("line");
        box.size.height = std::max(box.size.height, line.size.height + 30);
        line.pos = box.size.center();
    }
    bool touchBegan(const Touch&) override {
        deleteMe();
        return true;
    }

    std::string layout_;
    Json text_;
};

// True if a team mate's cid_ is in the hero's together_list_, or if the equipment found for this
// very hero, by ucid_, is related to his cid_. The team must hold no null pointers, unlike the
// list showStripHeads() accepts.
bool hasAoSkill(const CardModule& hero, const std::vector<const CardModule*>& team) {
    for (const CardModule* mate : team)
        if (std::ranges::count(hero.together_list_, mate->cid_) > 0) return true;
    const EquipModule* weapon = the<EquipData>().getAllUserEquipsByUcid(hero.ucid_);
    return weapon && weapon->related_hero_ == hero.cid_;
}

}  // namespace

void FightChooseLayer::showLine(CLayerBase& opener, std::string_view layout, const Json& text) {
    MusicDirector::playUISure();
    open<LineLayer>(opener, layout, text);
}

void FightChooseLayer::initCardList() {
    const bool pinned = the<UserData>().getUserInfo().newbie_;
    std::vector<CardModule> userCards =
        params_.heroes ? params_.heroes() : the<CardData>().getAllUserCardsSort({pinned, pinned});
    // Filtered before anything is counted, so the empty-list tip and the height below see only
    // admitted heroes.
    if (params_.admits) std::erase_if(userCards, std::not_fn(params_.admits));
    ui_.text("listHint", params_.hint);
    ui_.show("hintBox", !params_.hint.empty());
    auto& list = ui_.get<ScrollView>("listView");
    ComFunc::shwNoTip(list, list.size.center(), userCards.size());
    // Adding headsInARow - 1 rounds up to whole rows: 11 heroes give 15 / 5 = 3 rows and a height
    // of 3 * 166 + 14 = 512.
    const float height = roomOfAHead.height * float((userCards.size() + headsInARow - 1) / headsInARow) + 14;
    list.setContentSize({list.size.width, height});

    for (const CardModule& hero : userCards) {
        const size_t place = listHeadArr.size();
        auto& head = list.content().add<ComHeroHead>(hero);
        head.name = "list_" + hero.ucid_;
        // Rows run downwards from the top edge. In that list of 512, the head at place 7 is in
        // column 2 of row 1, so x is 132 * 2.5 = 330 and y is 512 - 76 - 166 = 270.
        head.pos = {roomOfAHead.width * (float(place % headsInARow) + 0.5f),
                    height - 76 - roomOfAHead.height * float(place / headsInARow)};
        head.showSkProp().addLongCall();
        // The ucid is captured by value because userCards, and hero with it, is gone when this
        // method returns.
        head.onClick = [this, ucid = hero.ucid_] { cbComHeroHead(ucid); };
        head.isSwitch = true;
        // Must precede initCardHeadState(), which may choose the hero at once: getHeroHeadByUcid()
        // finds only heads that are already in this array.
        listHeadArr.push_back(&head);
        initCardHeadState(head, hero);
    }
}

void FightChooseLayer::initCardHeadState(ComHeroHead& head, const CardModule& hero) {
    const Mark mark = params_.markOf ? params_.markOf(hero) : Mark{};
    head.showNameAndSkPropEx();
    // Tests for a value, not for its size, so a health of 0 still gets its bar.
    if (mark.health) head.showBlood(*mark.health);
    if (!mark.badge.empty()) {
        auto& badge = head.add<Sprite>(mark.badge);
        badge.name = "mark";
        badge.pos = mark.badgeAt;
        // The two moves cancel out, so the badge ends each one-second round where it began and
        // does not drift.
        if (mark.badgeBobs) badge.run(forever(seq(moveBy(0.5, {0, 3}), moveBy(0.5, {0, -3}))));
    }
    // Blocking goes first: a blocked hero loses his tap and is left out of the team even if the
    // saved deck has him.
    if (mark.blocked) {
        head.setDark(true);
        head.onClick = {};
    } else if (getBInSavedDeck(hero.ucid_)) {
        cbComHeroHead(hero.ucid_);
    }
}

// Gives null for a hero who is not in the list, such as one turned away by params_.admits, so
// callers have to test the result.
ComHeroHead* FightChooseLayer::getHeroHeadByUcid(std::string_view ucid) const {
    const auto head = std::ranges::find(listHeadArr, ucid, &ComHeroHead::getUcid);
    return head == listHeadArr.end() ? nullptr : *head;
}

void FightChooseLayer::markChosen(ComHeroHead& head, bool chosen) {
    // A type of its own lets the dynamic_cast below tell this sprite from the head's other
    // children. It is added the first time a head is chosen, and after that only shown or hidden.
    struct Mark final : Sprite {
        Mark() : Sprite("IMGUI/Common/use.png") {}
    };
    head.setDark(chosen);
    for (const auto& child : head.drawOrder())
        if (dynamic_cast<Mark*>(child.get())) return void(child->visible = chosen);
    if (chosen) head.add<Mark>().pos = {40, -30};
}

void FightChooseLayer::initBottomDeck() {
    Node& strip = ui_.get("strip");
    // Places count from 1, because the leader's head sits at deckPrePos itself, one pitch to the
    // left of place 1.
    for (int place = 1; place <= params_.heroCnt; ++place) {
        auto& frame = strip.add<Sprite>("IMGUI/BattleField/TeamConfirm/default.png");
        frame.pos = {params_.deckPrePos + stripPitch * float(place), 0};
        frame.z = -1;
        if (place <= getOpenDeck() || getBFirst31()) continue;
        auto& lock = frame.add<Sprite>("IMGUI/BattleField/TeamConfirm/headLock.png");
        lock.name = formatText("lock%d", place);
        lock.pos = {60, 72};
        // With heroCnt 4, place 3 gives 3 + 4 - 4 = 3. With heroCnt 5 the same place gives 2, and
        // place 1 would give 0, which the clamp lifts to 1.
        const int unlock = std::clamp(place + 4 - params_.heroCnt, 1, 4);  // a team of five has a hero for its leader
        frame.add<Sprite>(formatText("IMGUI/BattleField/TeamConfirm/%dOpen.png", unlock)).pos = {60, 22};
    }
    const UserModule& user = the<UserData>().getUserInfo();
    comLeaderHead = &strip.add<ComLeaderHead>(
        PlayerHead{{ComFunc::getShowLeader(user.leader_id_, user.shaper_), user.avatar_info_.frame}, user.lv_});
    comLeaderHead->pos = {params_.deckPrePos, 0};
    comLeaderHead->setScale(1.05f);
    comLeaderHead->onClick = [] { showToast(getLanText("FightChooseLayerTip1")); };
    comLeaderHead->visible = params_.hasLeader;
}

void FightChooseLayer::setBottomDeck() {
    std::vector<const CardModule*> heroes = ownedMembers();
    // Stable, so heroes with the same super_skill_type_ keep the order ownedMembers() gave them.
    std::ranges::stable_sort(heroes, {}, &CardModule::super_skill_type_);
    showStripHeads(heroes);
    showTotals();
    if (params_.hasSkills) setSkLight();
    // Has to follow showStripHeads(), since it hangs its marks on the heads made there.
    checkHeadAoYi(heroes);
}

void FightChooseLayer::showTotals() {
    double power = 0, luck = 0;
    for (const CardModule* hero : ownedMembers()) {
        // A hero at 0.5 health adds half his power, and one without a health mark counts in full.
        // With powerByHealth set, markOf must be set too, as it is called here without a test.
        const double health = params_.powerByHealth ? params_.markOf(*hero).health.value_or(1) : 1;
        power += double(hero->attributes_.fightPower) * health;
        luck += hero->attributes_.luck + hero->attributes_.baby.luck;
    }
    // For example, 100 * 0.29 in doubles is 28.999999999999996, which the cast alone would cut to
    // 28.
    showPower(getLeaderPower() + int64_t(power + 1e-6));  // binary fractions may fall just short
    ui_.show("luckNode", showsLuck());
    ui_.text("luck", int64_t(luck));
}

bool FightChooseLayer::showsLuck() const {
    return BattleMode::of(params_.dungeonType).showsLuck;
}

void FightChooseLayer::showStripHeads(const std::vector<const CardModule*>& heroes) {
    Node& holder = ui_.get("stripHeads");
    holder.removeChildren();
    float x = params_.deckPrePos;
    for (const CardModule* hero : heroes) {
        // Moves on before the null test, so a null entry leaves a gap and the third entry stays at
        // deckPrePos + 3 * stripPitch, the x of the third frame.
        x += stripPitch;
        if (!hero) continue;
        auto& head = holder.add<ComHeroHead>(hero);
        head.name = "strip_" + hero->ucid_;
        head.pos = {x, 0};
        head.showSkProp().addLongCall();
        head.onClick = [this, ucid = hero->ucid_] { cbComHeroHead(ucid); };
    }
}

void FightChooseLayer::showPower(int64_t power) {
    totalPower = power;
    ui_.text("fightPowerLb", power);
    // Placed after the text is set, because the luck figure follows the width of the power number
    // with a gap of 25.
    ui_.get("luckNode").pos.x = ui_.get("fpLb").pos.x + ui_.get("fightPowerLb").size.width + 25;
}

int64_t FightChooseLayer::getLeaderPower() const {
    return lineUp().contains(Deck::leader) ? the<LeaderData>().getLeaderInfo().getHeroAddInfo().fightPower : 0;
}

void FightChooseLayer::checkHeadAoYi(const std::vector<const CardModule*>& heroes) {
    for (const CardModule* hero : heroes) {
        if (!hasAoSkill(*hero, heroes)) continue;
        for (Node* head : ui_.get("stripHeads").children()) {
            // Matches the name showStripHeads() gave the head. The marks are its children, so they
            // vanish when the strip is next rebuilt and do not pile up.
            if (head->name != "strip_" + hero->ucid_) continue;
            auto& mark = head->add<Sprite>("IMGUI/BattleField/TeamConfirm/aoyiActive.png");
            mark.name = "aoyi";
            mark.pos = {0, -55};
            mark.run(forever(seq(scaleTo(0.5, 0.8f), scaleTo(0.5, 1))));
        }
    }
}

void FightChooseLayer::initBtns() {
    addButtons(params_.mainButton, fight);
    if (params_.reqData["sneedCoin"].exists()) showCosts();
    myNewBie();
}

void FightChooseLayer::addButtons(std::string_view mainFigure, Button main) {
    // The buttons make no click sound of their own, because menuCallback() plays the one that fits
    // each action.
    const auto silent = [](std::string picture, float scale) {
        return ButtonLook{picture, "", 30, Click::silent, scale};
    };
    ui_.button("backBtn", silent("IMGUI/HeroSys/HeroInfo/fhbq.png", 1), [this] { menuCallback(back); });
    leavesBy(ui_.get("backBtn"));
    ui_.button("restraintBtn", silent("Img/Fight/ui/xiangke.png", 0.8f), [this] { menuCallback(restraintHelp); });
    Node& holder = ui_.get("fightBtn");
    holder.add<Particles>("Particle/skillpist.plist").setScale(1.3f);
    const std::string file = formatText("Img/UiSpine/%s/%s.ExportJson", mainFigure, mainFigure);
    holder.add<ArmatureBtn>(file, mainFigure, ArmatureBtn::TouchBox{{130, 130}}).onClick = [this, main] {
        menuCallback(main);
    };
}

void FightChooseLayer::showCosts() {
    auto& costs = ui_.put<ColorLabel>("costLine");
    for (const auto& [field, icon] : {std::pair("sneedCoin", "IMGUI/Common/diamond.png"),
                                      std::pair("sneedGood", "IMGUI/MainCityRes/StarFaceRes/staminaImg.png")}) {
        if (params_.reqData[field].toInt() <= 0) continue;
        costs.addSprite(icon);
        costs.addStringOutline({.text = params_.reqData[field].toText(), .size = 24});
    }
    costs.setCenter();
    const Json freeTimes = params_.reqData["freeTime"];
    // The label gets content only for amounts above 0, so its width tells whether anything is to
    // be paid.
    const bool isFree = freeTimes.toInt() > 0, costsAny = costs.getContentWidth() > 0;
    if (isFree) ui_.text("freeLine", getLanText("FightUIKillFree") + freeTimes.toText());
    Node& box = ui_.get("costs");
    box.visible = isFree || costsAny;
    // With only one of the two lines filled, that one moves to the middle of the box; with both,
    // each keeps its place.
    if (!isFree) ui_.get("costLine").pos.y = box.size.height / 2;
    if (!costsAny) ui_.get("freeLine").pos.y = box.size.height / 2;
}

void FightChooseLayer::initSideBtns() {
    if (!params_.roomCfg.exists() || !BattleMode::of(params_.dungeonType).isCampaign) return;
    const auto choose = [this](int tab) {
        // sideTabs is made visible at the very end of this method, so choosing the first tab while
        // it is being built plays no sound.
        if (ui_.get("sideTabs").visible) MusicDirector::playUISure();
        showEnemyPreView(tab == enemyTab);
    };
    Node& holder = ui_.get("sideTabs");
    holder
        .add<BtnListNode>(BtnListNode::Items{{.spOn = "IMGUI/BattleField/TeamConfirm/heroBtnOn.png",
                                              .spOff = "IMGUI/BattleField/TeamConfirm/heroBtnOff.png",
                                              .itag = heroTab,
                                              .fucb = choose},
                                             {.spOn = "IMGUI/BattleField/TeamConfirm/EnemyPreview/enemyBtnOn.png",
                                              .spOff = "IMGUI/BattleField/TeamConfirm/EnemyPreview/enemyBtnOff.png",
                                              .itag = enemyTab,
                                              .pt = {0, -96},
                                              .fucb = choose}})
        .setState(heroTab);
    holder.visible = true;
}

void FightChooseLayer::showEnemyPreView(bool shown) {
    // The hero box is only hidden and keeps its state, while the preview is thrown away and built
    // anew each time it is shown.
    ui_.show("commonBox1", !shown);
    ui_.get("preview").removeChildren();
    if (shown) ui_.get("preview").add<EnemyPreview>(roomId(), int(params_.roomCfg["fight_type"].toInt(1)));
}
