/*
 * Keeps the formation of the team setup: who stands in which slot, and how heroes join, leave and
 * change places. `deckArr` is the one record of the team, and lineUp() turns it into a Deck. Taps
 * on the list and drops beside the formation both end in setOneHeroChosen(), which adds or removes
 * a hero; drags within the formation only change the members' slots. placeMembers() then puts the
 * figures where their slots say. During the set-up `bInit` makes the same path restore the saved
 * deck quietly.
 */
#include "app/scenes/Fight/TeamSetup/FightChooseLayer.h"

#include "app/Common/Figures/ComHeroArmature.h"
#include "app/Common/Icons/ComHeroHead.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Companions/HaremData.h"
#include "app/Data/Dict/ConfigFunc.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/HFunc.h"
#include "app/Data/Rules/Unlocks.h"
#include "app/scenes/Fight/FightCommon/BattleModes.h"
#include "app/scenes/Fight/FightCommon/FightData.h"
#include "app/scenes/Newbie/NewbieDialog.h"

namespace {

constexpr int leadersSlot = 6;
// The order in which free slots are offered to new heroes.
constexpr int slotsToFill[]{5, 4, 7, 1, 6, 8, 2, 9, 3};
constexpr float leftOfTheList = 520;
constexpr int lastStepWithAFixedTeam = 11;
constexpr std::string_view lentHero = "19_card", secondHero = "20_card";

Cell cellOf(int slot) {
    return FightData::cellOf(slot, SoldierGroupType::Army);
}

// 0 beside the formation.
int slotAt(Point point) {
    // Only columns up to 3 belong to the player's formation. Slots count from 1, so 0 is free to
    // mean none, and memberAt(0) finds nobody.
    const std::optional<Cell> cell = FightData::getFTPos(point);
    return cell && cell->x <= 3 ? FightData::slotOf(*cell) : 0;
}

int slotIn(const Deck& deck, std::string_view unit, int otherwise) {
    const auto place = std::ranges::find(deck, unit);
    return place == deck.end() ? otherwise : int(place - deck.begin()) + 1;
}

}  // namespace

void FightChooseLayer::initUI() {
    the<DungeonData>().setDungeonType(params_.dungeonType);
    loadCsbFile("CSB/BattleField/TeamConfirm.csb");
    initDeck();
    initBottomDeck();
    // While this is set, choosing a hero plays no sound, shows no toast about a full team, doesn't
    // refresh the strip, and prefers his saved slot. The leader goes in before the list, so that
    // no hero can take his slot; the strip is then filled once, after the flag is cleared.
    bInit = true;
    if (params_.hasLeader) setLeader();
    if (params_.hasSkills) setSkills();
    initCardList();
    bInit = false;
    setBottomDeck();
    initBtns();
    initSideBtns();
    checkFirst31();
}

void FightChooseLayer::initDeck() {
    for (int slot = 1; slot <= Deck::slots; ++slot)
        ui_.get("formation").add<Sprite>("IMGUI/BattleField/TeamConfirm/place.png").pos =
            FightData::getRealPos(cellOf(slot));
}

void FightChooseLayer::setLeader() {
    auto& figure = ui_.get("formation").add<ComHeroArmature>(HFunc::getMyLeaderAnimIdByFashion());
    figure.changeWeapon(HFunc::getMyLeaderWeaponId());
    figure.setPet(the<HaremData>().getMyPetId().value_or(""));
    deckArr.push_back({std::string(Deck::leader), slotIn(getMyDeck(), Deck::leader, leadersSlot), &figure});
    placeMembers();
}

Deck FightChooseLayer::lineUp() const {
    Deck deck;
    for (const Member& member : deckArr) deck[member.slot] = member.id;
    return deck;
}

// The pointer leads into `deckArr`, so it is good only until a member is added or removed.
FightChooseLayer::Member* FightChooseLayer::memberAt(int slot) {
    const auto member = std::ranges::find(deckArr, slot, &Member::slot);
    return member == deckArr.end() ? nullptr : &*member;
}

std::vector<const CardModule*> FightChooseLayer::ownedMembers() const {
    std::vector<const CardModule*> heroes;
    for (const Member& member : deckArr)
        if (const CardModule* hero = the<CardData>().getAllUserCardsByUcid(member.id)) heroes.push_back(hero);
    return heroes;
}

int FightChooseLayer::curCnt() const {
    return int(std::ssize(deckArr) - std::ranges::count(deckArr, Deck::leader, &Member::id));
}

// Answers 0 when no slot is free, which addHero() takes as a refusal.
int FightChooseLayer::getDefaultVPos() const {
    const Deck taken = lineUp();
    const auto slot = std::ranges::find_if(slotsToFill, [&](int one) { return taken[one].empty(); });
    return slot == std::end(slotsToFill) ? 0 : *slot;
}

int FightChooseLayer::getOpenDeck() const {
    if (params_.openPlaces) return *params_.openPlaces;
    const UserModule& user = the<UserData>().getUserInfo();
    // The tests run from the highest allowance down, and the first that passes decides. A player
    // of level 9 with neither feature open and a `viplv_` below 4 gets 2 heroes beside the leader,
    // or 3 where there is no leader, because his place is added below.
    const int besideTheLeader = ComFunc::checkOpen(Feature::heroPos2, Quiet::yes) || user.viplv_ >= 4 ? 4
                                : ComFunc::checkOpen(Feature::heroPos1, Quiet::yes)                   ? 3
                                : user.lv_ >= 9                                                       ? 2
                                : user.lv_ >= 3                                                       ? 1
                                                                                                      : 0;
    return besideTheLeader + !params_.hasLeader;
}

void FightChooseLayer::showOpenTips() const {
    if (curCnt() >= params_.heroCnt && !params_.fullTip.empty()) return showToast(getLanText(params_.fullTip));
    // These sizes include the leader: three members are he and two heroes, so what is lacking is
    // the place that heroPos1 opens.
    if (deckArr.size() == 3) ComFunc::checkOpen(Feature::heroPos1);
    if (deckArr.size() == 4) ComFunc::checkOpen(Feature::heroPos2);
}

void FightChooseLayer::cbComHeroHead(const std::string& ucid) {
    if (!bInit) MusicDirector::playUISure();
    setOneHeroChosen(ucid);
}

void FightChooseLayer::setOneHeroChosen(const std::string& ucid) {
    ComHeroHead* head = getHeroHeadByUcid(ucid);
    if (!head) return;
    const auto member = std::ranges::find(deckArr, ucid, &Member::id);
    const bool joins = member == deckArr.end();
    if (joins) {
        if (getBShowOpenTips()) return bInit ? void() : showOpenTips();
        addHero(ucid);
    } else {
        // Up to this tutorial step members can't be sent away, whether by a tap or by a drag.
        if (NewbieDialog::getServerStep() <= lastStepWithAFixedTeam) return showToast(getLanText("FUChLayerTip3"));
        member->figure->remove();
        deckArr.erase(member);
    }
    markChosen(*head, joins);
    if (!bInit) setBottomDeck();
}

void FightChooseLayer::addHero(const std::string& id) {
    // A hero returns to his saved slot only during the set-up and only if it is still free;
    // otherwise he takes the first free one of `slotsToFill`.
    const int saved = bInit ? slotIn(getMyDeck(), id, 0) : 0;
    const int slot = saved > 0 && !memberAt(saved) ? saved : getDefaultVPos();
    if (slot == 0 || curCnt() >= params_.heroCnt) return;
    const bool owned = the<CardData>().getAllUserCardsByUcid(id);
    deckArr.push_back(
        {id, slot, &ui_.get("formation").add<ComHeroArmature>(id, ComHeroArmature::Options{.bUser = owned})});
    placeMembers();
}

void FightChooseLayer::placeMembers() {
    for (const Member& member : deckArr) {
        const Cell cell = cellOf(member.slot);
        member.figure->pos = FightData::getRealPos(cell);
        // Lower rows are drawn over higher ones, and within a row the one further right is in
        // front: cell (1, 2) gets 81 and cell (3, 1) gets 93.
        member.figure->z = 100 - 10 * cell.y + cell.x;
    }
}

bool FightChooseLayer::touchBegan(const Touch& touch) {
    Member* picked = starting() ? nullptr : memberAt(slotAt(ui_.get("formation").fromWorld(touch.point)));
    draggedSlot_ = picked ? picked->slot : 0;
    // Above all the others while dragged, as their z comes from placeMembers() and stays far
    // lower.
    if (picked) picked->figure->z = 1000;
    return CLayerBase::touchBegan(touch);
}

void FightChooseLayer::touchMoved(const Touch& touch) {
    if (Member* dragged = memberAt(draggedSlot_)) dragged->figure->pos = ui_.get("formation").fromWorld(touch.point);
}

void FightChooseLayer::touchEnded(const Touch& touch) {
    // The slot is reset before the drop is handled, since the member may be removed by it.
    // Whatever the drop did, placeMembers() follows, so a refused one sends the figure back to its
    // place.
    if (Member* dragged = memberAt(std::exchange(draggedSlot_, 0)))
        switchPos(*dragged, ui_.get("formation").fromWorld(touch.point));
    placeMembers();
}

void FightChooseLayer::switchPos(Member& dragged, Point dropped) {
    if (dropped.x > leftOfTheList) {
        if (dragged.id == Deck::leader) return showToast(getLanText("FightChooseLayerTip1"));
        // setOneHeroChosen() erases the member that owns this id, hence the copy.
        return setOneHeroChosen(std::string(dragged.id));
    }
    const int slot = slotAt(dropped);
    if (slot == 0) return;
    // The other member gets the old slot before it is overwritten, which makes this an exchange.
    // Dropping a member on his own slot changes nothing.
    if (Member* other = memberAt(slot)) other->slot = dragged.slot;
    dragged.slot = slot;
}

bool FightChooseLayer::getBFirst31() const {
    return BattleMode::of(params_.dungeonType).isCampaign && roomId() == "3_2" &&
           the<DungeonData>().getMaxRoomId() == "3_1" && the<UserData>().getUserInfo().viplv_ < 1 &&
           !the<CardData>().getAllUserCardsByUcid(lentHero);
}

// Works `secondHero` into the campaign's deck, unless he is there already. With exactly three
// members he replaces the first hero in the order of `slotsToFill` and the other heroes are taken
// out: the leader in 6 with heroes in 5 and 4 becomes the leader and "20_card" in 5. Otherwise he
// takes the first empty slot but the leader's usual one: with the leader in 6 and one hero in 5,
// that is slot 4.
Deck FightChooseLayer::getFist31Deck() const {
    Deck deck = the<DungeonData>().getMyDeck();
    if (deck.contains(secondHero)) return deck;
    const bool three = std::ranges::count(deck, "") == Deck::slots - 3;
    bool placed = false;
    for (const int slot : slotsToFill) {
        // With three members this passes over the empty slots, otherwise over the filled ones; the
        // leader is passed over in both cases.
        if (deck[slot] == Deck::leader || deck[slot].empty() == three || (slot == leadersSlot && !three)) continue;
        if (three || !placed) deck[slot] = std::exchange(placed, true) ? "" : secondHero;
    }
    return deck;
}

void FightChooseLayer::checkFirst31() {
    const Json row = the<ConfigFunc>().getConfig("chargeheroconfig")[lentHero];
    if (!getBFirst31() || !row.exists() || lineUp().contains(lentHero)) return;
    auto& head = ui_.get("strip").add<ComHeroHead>(
        HeroPortrait::of(lentHero, int(row["lv"].toInt()), int(row["stage"].toInt()), int(row["star"].toInt())));
    head.pos = {params_.deckPrePos + 4 * stripPitch, 0};
    auto& badge = head.add<Sprite>("IMGUI/Common/asistFight.png");
    badge.pos = {0, 56};
    badge.run(forever(seq(scaleTo(0.8, 1.2f), scaleTo(0.8, 0.8f))));
    // Called directly, not through setOneHeroChosen(), which needs a head in the list. The player
    // doesn't own this hero, so the figure is made with `bUser` false.
    addHero(std::string(lentHero));
}
