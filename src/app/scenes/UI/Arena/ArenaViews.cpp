/*
 * Turns the server's records of players and teams into heads on a layout, and builds the card
 * request and the step into battle that the arena screens share. Both ways of showing heroes end
 * in `fillPlaces`, which asks a callback for the record of each place; they differ only in how
 * they deal with gaps.
 */
#include "app/scenes/UI/Arena/ArenaViews.h"

#include "app/Common/Icons/ComHeroHead.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Arena/FuzionData.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/LeaderLook.h"
#include "app/Openers.h"

namespace {

// Without a "cid_" the portrait is empty. A missing level, stage or star counts as 1.
HeroPortrait portraitOf(const Json& record) {
    if (!record["cid_"].exists()) return {};
    return HeroPortrait::of(record["cid_"].toText(), int(record["lv_"].toInt(1)), int(record["stage_"].toInt(1)),
                            int(record["star_"].toInt(1)));
}

// Stops at the first number without a node, so the layout's nodes must be numbered from 1 without
// a gap.
void fillPlaces(const Ui& ui, ArenaViews::Names names, const std::function<Json(int place)>& recordAt) {
    for (int place = 1; ui.find(formatText("hero%d", place)); ++place) {
        const Json record = recordAt(place);
        auto& head = ui.keep<ComHeroHead>(formatText("hero%d", place)).updateUI(portraitOf(record));
        if (names == ArenaViews::Names::shown && head.visible) head.showName();
    }
}

}  // namespace

// Closes gaps: records of nobody, A, nobody, B put A in "hero1" and B in "hero2".
void ArenaViews::showHeroes(const Ui& ui, const Json& heroes, Names names) {
    std::vector<Json> records;
    for (const Json& record : heroes.items())
        if (record["cid_"].exists()) records.push_back(record);
    fillPlaces(ui, names, [&](int place) { return place <= std::ssize(records) ? records[place - 1] : Json(); });
}

// Keeps gaps: a deck with its only hero at place 3 fills "hero3" and leaves the places before it
// empty.
void ArenaViews::showHeroesByPosition(const Ui& ui, const Json& deck, Names names) {
    fillPlaces(ui, names, [&](int place) { return deck[Deck::keyOf(place)]; });
}

void ArenaViews::showTeams(const Ui& ui, const Json& teams) {
    for (int team = 1; team <= FuzionData::teams; ++team)
        showHeroes(ui.part(formatText("team%d", team)), teams[std::to_string(team)]);
}

PlayerHead ArenaViews::headOf(const Json& player) {
    return {AvatarInfo::of(player["avatar_info"], player["leader_id"].toText()), PlayerHead::of(player).lv};
}

// Only the avatar is replaced; the rest of the head stays as `headOf` made it.
PlayerHead ArenaViews::leaderOf(const Json& player) {
    PlayerHead head = headOf(player);
    head.avatar_info.avatar = ComFunc::getShowLeader(player["leader_id"].toText(), player["shaper"].toText());
    return head;
}

PlayerHead ArenaViews::ownLeader() {
    const UserModule& user = the<UserData>().getUserInfo();
    return {{ComFunc::getShowLeader(user.leader_id_, user.shaper_), user.avatar_info_.frame}, user.lv_};
}

Json ArenaViews::cardRequest(Arena arena, const Json& player) {
    return {{"deck_type", ArenaTraits::of(arena).word}, {"other_uid", player["uid"].toText()}};
}

// The decks and the type go into `DungeonData` before the scene is made, since `makeFightScene` is
// given no arguments. Empty places in the deck are not registered as heroes.
void ArenaViews::enterFight(DungeonType mode, const Deck& heroes) {
    DungeonData& dungeon = the<DungeonData>();
    dungeon.setAllNowDeck(heroes);
    for (const std::string& hero : heroes)
        if (!hero.empty()) dungeon.addToAllCidArr(hero);
    dungeon.setDungeonType(mode);
    the<Director>().push(makeFightScene());
}
