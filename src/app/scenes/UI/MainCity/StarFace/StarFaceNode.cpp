/*
 * Runs the boss page of a star room: the constellations with their bonuses, the boss with its
 * drops, today's heroes, and the fights left. updateUI redraws the first three from the shared
 * StarFaceData, while a timer keeps the fights and their countdown current. Taps send requests,
 * and cbRequest decides whether a reply redraws the page, shows a message or opens the spoils. The
 * constellation rows are sorted before the guide runs, because it looks at the first row alone.
 */
#include "app/scenes/UI/MainCity/StarFace/StarFaceNode.h"

#include "app/Common/Figures/ComHeroArmature.h"
#include "app/Common/Icons/ComHeroHead.h"
#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Prompts/PaidAction.h"
#include "app/Common/Screens/AfterMerge.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Heroes/CardModule.h"
#include "app/Data/Module/Catalogue.h"
#include "app/Data/Rules/Timers.h"
#include "app/Data/StarSigns/StarFaceData.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/UI/MainCity/StarFace/StarFaceBattleWin.h"
#include "app/scenes/UI/MainCity/StarFace/StarFaceHeroInfo.h"
#include "app/scenes/UI/MainCity/StarFace/StarRooms.h"
#include "rules/heroes/StarSignRules.h"

namespace {

constexpr char guide[] = "4_4";
// A constellation has room for four pieces. Boss stages are counted from 3 when a picture is
// chosen.
constexpr int mostPieces = 4, firstStage = 3;
constexpr Color fullColor{162, 255, 0};

const StarInfo& stars() {
    return the<StarFaceData>().UserFaceStarInfo.star_info;
}

bool isHeld(const std::string& starId) {
    return the<StarFaceData>().returnStarHeroNumById(starId) > 0;
}

}  // namespace

void StarFaceNode::initUI() {
    ui_.text("heroAddText", getLanText("StarFace"));
    ui_.text("timeLabel", getLanText("StarFaceTip7"));
    ui_.picture("starTitleType",
                formatText("IMGUI/MainCityRes/StarFaceRes/newStarRes/faceTitle%d.png", StarRooms::numberOf(roomId_)));
    changeBoss_ =
        &ui_.button("btnChangeBoss", {"IMGUI/MainCityRes/StarFaceRes/changeBoss.png"}, [this] { changeBoss(); });
    ui_.button("btnFight", {anniu(3), getLanText("StarFaceTip9")}, [this] { fight(); });
    ui_.button("btnStamina", {"IMGUI/MainCityRes/City/addBtn.png"},
               [this] { StarRooms::buyFight(*this, "Text_PvpLayer12"); });
    ui_.button("instructionNode", {"IMGUI/Common/helpIcon.png"}, [] { CommonRules::showDlg("starFace"); });
    list_ = &ui_.grid("list", {460, 146}, "CSB/MainCity/StarFace/StarFaceRelationCell.csb", relations_,
                      [this](const Ui& cell, const Relation& relation) { fill(cell, relation); });
    // Called once by hand, so the labels are right before the timer first fires.
    updateFights();
    every(0.2, [this] { updateFights(); });
    whenOutdated(*this, [this] { updateUI(); });
}

void StarFaceNode::onEnter() {
    // The exchange returns the old value: the first entry only sets the flag, as StarFaceLayer
    // updates a new page itself. Later entries redraw.
    if (std::exchange(entered_, true)) updateUI();
}

void StarFaceNode::updateUI() {
    updateGroupNode();
    updateUserInfo();
    updateBossInfo();
    updateTodayInfo();
}

// Gives null when the store has no such room, so callers check it.
const StarFaceModule* StarFaceNode::room() const {
    return findIn(the<StarFaceData>().getAllUserStarFace(), roomId_);
}

void StarFaceNode::updateUserInfo() {
    const MainStats* bonus = findIn(the<StarFaceData>().UserFaceStarInfo.star_attr, roomId_);
    // A room without a bonus entry shows +0 for both values.
    ui_.text("hpNum", formatText("+%d", bonus ? bonus->hp : 0));
    ui_.text("attackNum", formatText("+%d", bonus ? bonus->attack : 0));
}

// ---- The constellations

std::vector<StarFaceNode::Relation> StarFaceNode::getGroupListData() const {
    std::vector<Relation> rows;
    if (!room()) return rows;
    // The rows keep pointers to these elements. The loop must therefore go by reference: the
    // address of a copy would be dead after each round.
    for (const StarRelation& relation : room()->facescom_) {
        const auto held = std::ranges::count_if(relation.stars, isHeld);
        const bool isLit = the<StarFaceData>().getAllUserStarFaceActive(roomId_, relation.relation_id);
        // Being lit outranks the count of pieces. Otherwise, of three pieces, three held make it
        // complete, one or two partial, and none empty.
        rows.push_back({&relation, isLit                                ? Relation::lit
                                   : held == std::ssize(relation.stars) ? Relation::complete
                                   : held > 0                           ? Relation::partial
                                                                        : Relation::empty});
    }
    // Within a rank the constellations keep the order they have in the room.
    std::ranges::stable_sort(rows, {}, &Relation::rank);
    return rows;
}

void StarFaceNode::updateGroupNode() {
    // The grid draws from `relations_`, so the rows must be replaced before the refresh.
    relations_ = getGroupListData();
    list_->refresh();
    const StarRoomState state = the<StarFaceData>().getSomeData(roomId_);
    ColorLabel& line = ui_.keep<ColorLabel>("groupNode");
    line.cleanUp();
    line.addString(getLanText("StarFaceTip3"), {}, 22);
    line.addString(std::to_string(state.active), QualityColor::yellow, 24);
    line.addString("/" + std::to_string(state.relations), {}, 22);
    line.setCenter();
    // Comes last, since the guide reads the new rows and points at a button in the first cell.
    myNewBie();
}

void StarFaceNode::fill(const Ui& cell, const Relation& row) {
    const StarRelation& relation = *row.relation;
    cell.text("name", relation.row["name"]);
    const Json bonus = relation.row["provide"];
    // A constellation gives health or attack. The field that exists picks both the icon and the
    // number, and health is looked for first.
    const bool isHp = bonus["hp_add"].exists();
    cell.picture("bonusIcon", isHp ? "IMGUI/Common/c_hpIcon.png" : "IMGUI/Common/c_attackIcon.png");
    cell.text("bonus", formatText("+%d", bonus[isHp ? "hp_add" : "attack_add"].toInt()));
    for (int place = 1; place <= mostPieces; ++place) {
        const std::string holder = formatText("star%d", place);
        // Places count from 1, the pieces from 0: with three pieces star1 to star3 are filled and
        // star4 is hidden.
        const bool there = size_t(place) <= relation.stars.size();
        cell.show(holder, there);
        if (!there) continue;
        const std::string& id = relation.stars[size_t(place - 1)];
        auto& head = cell.keep<ComStuffHead>(holder);
        head.updateUI(ComFunc::getStuffInfoById(id));
        // A lit constellation keeps all its pieces bright, even those the player no longer holds.
        head.setDarkEx(row.rank != Relation::lit && !isHeld(id));
        head.onClick = [this, id] { openPiece(id); };
    }
    cell.show("lit", row.rank == Relation::lit);
    cell.show("btnCall", row.rank != Relation::lit);
    // The button has another look while pieces are missing, but it still takes taps; light()
    // answers them with a message.
    cell.button("btnCall",
                {.picture = anniu(row.rank == Relation::complete ? 2 : 6),
                 .text = getLanText("Text_StarFaceNode6"),
                 .scale = 0.52f},
                [this, row] { light(row); });
}

void StarFaceNode::openPiece(const std::string& starId) {
    open<StarFaceHeroInfo>(*this, starId, StarFaceHeroInfo::Mode::display);
}

void StarFaceNode::light(const Relation& row) {
    if (row.rank != Relation::complete) return showToast(getLanText("Text_StarFaceNode5"));
    // A second tap while the request is on its way sends nothing.
    if (!isSending(Req::StarCallFace))
        send(Req::StarCallFace, {{"relation_id", row.relation->relation_id}, {"sroom_type", roomId_}});
}

// ---- The boss

void StarFaceNode::updateBossInfo() {
    const StarBoss* boss = findIn(the<StarFaceData>().UserFaceStarInfo.boss, roomId_);
    if (!boss) return;
    // The figure is built again only when the boss or its weapon differs from the one shown. Other
    // updates leave it standing.
    if (std::exchange(shownBoss_, boss->card_id + boss->wid) != boss->card_id + boss->wid) {
        auto& figure = ui_.put<ComHeroArmature>("boss", boss->card_id);
        figure.scaleX = -1;
        figure.changeWeapon(boss->wid);
    }
    showDrops(boss->boss_drop);

    // With 3 free changes and 1 used, 2 are left and the price is 0. With all 3 used, the diamond
    // appears beside the price.
    const int64_t freeLeft = stars().total_times - stars().refresh_boss_times;
    // changeBoss() pays this same value, so the price shown and the price charged agree.
    bossPrice_ = freeLeft > 0 ? 0 : stars().refresh_boss_coin;
    ui_.show("diamond", freeLeft <= 0);
    ui_.text("freeTimes",
             freeLeft > 0 ? formatText("%s: %d", getLanText("isFree"), freeLeft) : std::to_string(bossPrice_));
    std::string name = the<DICT>().getBaseCardByCid(boss->card_id)["name"].toText();
    // Puts each word of the name on its own line.
    std::ranges::replace(name, ' ', '\n');
    ui_.text("bossName", name);
    ui_.show("angrySp", boss->hard);
    // Stage 3 takes faceMode1, stage 4 faceMode2.
    ui_.picture("bossType",
                formatText("IMGUI/MainCityRes/StarFaceRes/newStarRes/faceMode%d.png", boss->stage - firstStage + 1));
}

void StarFaceNode::showDrops(const std::vector<std::string>& pieces) {
    std::vector<StuffInfo> drops;
    for (const std::string& id : pieces)
        if (const auto* piece = the<StarFaceData>().getAllUserStarFaceHeroById(id)) drops.push_back(*piece);
    std::ranges::stable_sort(drops, std::greater{}, &StuffInfo::quality_);
    // Added after the sort, so essence stays in front whatever its quality.
    drops.insert(drops.begin(), ComFunc::getStuffInfoById(StarSignRules::essence));
    // The bound is included, which makes five places: essence and up to four pieces. Further drops
    // are not shown.
    for (int place = 0; place <= mostPieces; ++place) {
        const std::string holder = formatText("drop%d", place + 1), label = formatText("dropName%d", place + 1);
        const bool there = size_t(place) < drops.size();
        ui_.show(holder, there);
        ui_.show(label, there);
        if (!there) continue;
        const StuffInfo& drop = drops[size_t(place)];
        auto& head = ui_.keep<ComStuffHead>(holder);
        head.updateUI(drop);
        ui_.text(label, drop.name_, StageColor[drop.quality_]);
        // The first place holds essence, not a star piece, so it has no piece window to open.
        if (place == 0)
            head.addLongCall();
        else
            head.onClick = [this, id = drop.id_] { openPiece(id); };
    }
}

void StarFaceNode::updateTodayInfo() {
    const auto& heroes = stars().today_card_up;
    // Three places are set on each update. Those without a hero are hidden and their labels
    // emptied, so nothing stays from an earlier day.
    for (int place = 0; place < 3; ++place) {
        const bool there = size_t(place) < heroes.size();
        const std::string label = formatText("bonus%d", place + 1);
        ui_.show(formatText("today%d", place + 1), there);
        // The bonus depends on the place in the list, counted from 0, and not on the hero.
        ui_.text(label, there ? getLanText("StarFaceTip1", StarSignRules::bonusOf(place)) : "");
        if (!there) continue;
        const auto hero = HeroPortrait::of(heroes[size_t(place)], 1, 1, 1);
        ui_.keep<ComHeroHead>(formatText("today%d", place + 1), hero, ComHeroHead::Look::isNothing)
            .updateUI(hero)
            .addLongCall();
    }
}

void StarFaceNode::changeBoss() {
    pay(*this, {.price = bossPrice_, .request = Req::StarRefreshBoss, .data = {{"sroom_type", roomId_}}});
}

void StarFaceNode::fight() {
    // Without a fight left, the tap leads to buying one and ends there. The boss has to be tapped
    // for again.
    if (stars().left_star_cnt < 1) return StarRooms::buyFight(*this, "Text_PvpLayer12");
    if (!isSending(Req::StarDungeonEnd)) send(Req::StarDungeonEnd, {{"sroom_type", roomId_}, {"res", 1}});
}

// ---- The fights that are left

void StarFaceNode::updateFights() {
    // The wait is in seconds: 125 gives "02" and "05". When nothing is being restored, the text is
    // empty.
    const int64_t wait = ComFunc::updateStarTime();
    // More fights than the maximum count as full too: 12 of 10 has the full colour.
    const bool full = stars().left_star_cnt >= stars().max_star_cnt;
    ui_.text("staminaLabel", stars().left_star_cnt, full ? fullColor : Color::white);
    ui_.text("staminaMaxLabel", formatText("/%d", stars().max_star_cnt));
    ui_.text("time_Text", wait == Regrowth::idle ? ""
                                                 : getLanText("StarFaceRestored", formatText("%02d", wait / 60),
                                                              formatText("%02d", wait % 60)));
}

void StarFaceNode::cbRequest(Request request, const Json& reply) {
    switch (request) {
    // No redraw is needed here: the timer shows the new number of fights within 0.2 seconds.
    case Req::StarBuyStarCnt: return showToast(getLanText("Text_PvpLayer5"));
    case Req::StarRefreshBoss:  // the next may cost diamonds: a second tap must not hit it
        changeBoss_->setBtnDisable(true);
        after(0.6, [this] { changeBoss_->setBtnDisable(false); });
        return updateUI();
    // The page is redrawn when the spoils window closes, which also takes in fights repeated from
    // there.
    case Req::StarDungeonEnd: open<StarFaceBattleWin>(*this, reply).onClose = [this](Changed) { updateUI(); }; return;
    default: return updateUI();
    }
}

// ---- The guide

void StarFaceNode::myNewBie() {
    if (NewbieDialog::getOpenStep() != guide) return;
    NewbieDialog::offer(*this, [this] {
        // Checking the first row is enough only as long as the sort puts complete constellations
        // in front.
        const bool canLight = !relations_.empty() && relations_[0].rank == Relation::complete;
        GuideSteps steps;
        // The guide had reached step 4 or beyond, but nothing can be lit now, so its open state is
        // dropped before the steps are offered.
        if (!canLight && NewbieDialog::getMyOpenStep() >= 4) NewbieDialog::forceRemoveOpen();
        // The list may have no cell to give; then only the step for the fight button is offered.
        if (auto* first = canLight ? static_cast<UiNode*>(list_->cellAt(0)) : nullptr)
            steps.push_back({.serverStep = guide,
                             .myStep = 5,
                             .touchNode = first->ui().get("btnCall"),
                             .text = getLanText("StarFaceTip4"),
                             .myEnd = true,
                             .deleteTime = 3});
        // Added in either case: after the lighting step if there is one, else as the only step.
        steps.push_back({.serverStep = guide,
                         .myStep = 4,
                         .touchNode = ui_.get("btnFight"),
                         .text = getLanText("StarFaceTip5"),
                         .myPotEnd = true});
        return steps;
    });
}
