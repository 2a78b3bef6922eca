// What the diligent player does with others: his guild, his friends, the warlords' arena, and caravans by night.

#include <ranges>

#include "Diligent.h"
#include "app/Data/Arena/WarlordsData.h"
#include "app/Data/Campaign/AcheronData.h"
#include "app/Data/Guild/GuanGongData.h"
#include "app/Data/Guild/LoongData.h"
#include "app/Data/Guild/MoneyTreeData.h"
#include "app/Data/Guild/MonsTowerData.h"
#include "app/Data/Guild/RedBagData.h"
#include "app/Data/Guild/TripodData.h"
#include "app/Data/Heroes/CardModule.h"
#include "app/Data/Rules/Unlocks.h"
#include "app/Data/Social/FriendData.h"
#include "app/scenes/UI/Arena/ArenaViews.h"
#include "app/scenes/UI/Arena/WarlordsSelectLayer.h"
#include "app/scenes/UI/MainCity/LaborUnion/Tower/MonsTowerFight.h"
#include "rules/battles/NightStrikeRules.h"

namespace {

constexpr size_t enoughFriends = 10;
constexpr int64_t flower = 1, flowerPrice = 1000, donationPrice = 10'000;

bool isOpen(Feature feature) {
    return ComFunc::checkOpen(feature, Quiet::yes);
}

}  // namespace

// Guild work needs three things in turn: a guild, the unlocked feature and a granted
// GuildEnterGuild. Of the calls here only the warlords wait on isTired; the tower checks it in its
// own loop.
void Diligent::meetOthers() {
    if (isOpen(Feature::friend_)) greetFriends();
    if (!user().guild_id_.empty() && isOpen(Feature::union_) && ask(Req::GuildEnterGuild)) serveTheGuild();
    if (!isTired()) fightTheWarlords();
    if (user().lv_ >= NightStrikeRules::lowestLv && isOpen(Feature::corwAttack)) sendCaravans();
}

// A flower for each, which gives stamina back. New friends come two at a time.
void Diligent::greetFriends() {
    const FriendData& friends = the<FriendData>();
    if (!ask(Req::FriendGetFriendList)) return;
    // Strangers are asked only below ten friends, so nine can become eleven. Both loops here walk
    // copies, because ask runs the stage until a reply is in, and that reply may change the
    // store's list.
    if (friends.getFriendList().size() < enoughFriends && ask(Req::FriendGetRecommendFriends))
        for (const Json& stranger : std::vector(friends.getFriendRecommendList()) | std::views::take(2))
            ask(Req::FriendAddFriend, {{"fid", stranger["uid"]}});
    if (!isOpen(Feature::gift)) return;
    // has_send comes from the copy and so tells what was true before the first flower, while the
    // gifts left and the gold are read afresh each time.
    for (const Json& one : std::vector(friends.getFriendList()))
        if (!one["has_send"].toBool() && user().left_gift_times_ > 0 && user().gold_ >= flowerPrice)
            ask(Req::GiftGiveGift, {{"other_uid", one["uid"]}, {"gift_id", flower}});
}

void Diligent::serveTheGuild() {
    // A refusal ends the loop even while prayers are left. The empty object counts as fields
    // given, so ask charges the time of an act and not of a look.
    while (the<TripodData>().getMyDingInfo().pray_times > 0 && ask(Req::GuildPray, Json::object())) {
    }
    // Bound before the request is sent but read after it: the checks below rely on the store
    // filling this same tree in place.
    const MoneyTreeData::Tree& tree = the<MoneyTreeData>().getMyMoneyTreeInfo();
    if (ask(Req::GuildMyGuildTree) && !tree.tree_got) {
        while (tree.tree_times > 0 && tree.cost_coin == 0 && ask(Req::GuildShakeTree, {{"shake_type", "tap"}})) {
        }
        ask(Req::GuildPickTreeGold, Json::object());
    }
    // If a stone takes donationPrice from the spare gold, 45,000 allow two: 45,000 and 35,000 pass
    // the test, 25,000 doesn't. Exactly 30,000 is too little as well.
    while (the<GuanGongData>().getGuanGongInfo().left() > 0 && spareGold() > 3 * donationPrice &&
           ask(Req::GuildMyDonate, {{"donate_type", "stone"}})) {
    }
    if (ask(Req::GuildMyRedEnvelope))
        for (const RedBagData::Envelope& packet : std::vector(the<RedBagData>().getRedEnvelope()))
            if (packet.canGrab(user().uid_)) ask(Req::GuildGetRedEnvelope, {{"red_id", packet.redId}});
    defendThePulse();
    climbTheTower();
}

// The most valuable of the monsters that nobody fights.
void Diligent::defendThePulse() {
    const LoongData& dragon = the<LoongData>();
    if (!LoongData::isLoongOpen().open || !ask(Req::GuildMyLoongSystem)) return;
    while (dragon.fightsLeft() > 0) {
        const auto& field = dragon.getLoongInfo().current_monster;
        std::optional<size_t> best;
        // State 1 marks a free monster, and a lower type is worth more. Types 3, 1 and 1, all
        // free, give position 1, as a tie keeps the earlier one; the request counts from one and
        // so sends index 2.
        for (size_t i = 0; i < field.size(); ++i)
            if (field[i].state == 1 && (!best || field[i].loong_monster_type < field[*best].loong_monster_type))
                best = i;
        if (!best || !ask(Req::GuildLoongClear, {{"index", *best + 1}, {"mon_type", field[*best].loong_monster_type}}))
            return;
        if (dragon.getHasLoongBox() && dragon.getLoongInfo().box_coin == 0) ask(Req::GuildGetLoongBox, Json::object());
    }
}

// In the room whose guard is closest to his end. Boxes unlock one after the other.
void Diligent::climbTheTower() {
    MonsTowerData& tower = the<MonsTowerData>();
    const auto now = [&] { return int64_t(stage_.clock().now()); };
    if (!ask(Req::GuildMonsTowerInfo) || !tower.isKnown()) return;
    const auto openBoxes = [&] {
        if (const auto time = tower.getTowerBoxOpenTime(0); time && *time <= now())
            ask(Req::GuildOpenMonBox, {{"box_type", "free"}});
        for (int slot = 1; slot <= MonsTowerData::slots; ++slot) {
            if (tower.getTowerBoxState(slot) == TowerBoxState::openable)
                ask(Req::GuildOpenMonBox, {{"box_type", "normal"}, {"idx", slot}, {"speed_up", 0}});
            if (tower.getTowerBoxState(slot) == TowerBoxState::ready) ask(Req::GuildUnlockMonBox, {{"idx", slot}});
        }
    };
    // Done before the loop as well as after each fight, because a full row of boxes stops the
    // climbing.
    openBoxes();
    while (tower.getTowerInfo().left_cnt > 0 && !isTired() && !tower.checkTowerBoxFull() &&
           now() >= tower.getTowerInfo().start_time && now() < tower.getTowerInfo().end_time) {
        const MonsTowerData::Room* best = nullptr;
        // Of rooms at 0.4, 0.9 and 1 with no limit on them he picks the one at 0.9; at 1 the guard
        // is already down.
        for (const MonsTowerData::Room& room : tower.getTowerInfo().monster_info)
            if (room.limit.empty() && room.progress < 1 && (!best || room.progress > best->progress)) best = &room;
        if (!best) return;
        // best points into the store, which may change while the map opens and frames run, so he
        // keeps a copy. It also carries his deck to the layer.
        MonsTowerData::Room room = *best;
        room.deck = room.effect == TowerRules::heroesOnly ? lineUp(strongest(placesInTheTeam() + 1))
                                                          : lineUp(strongest(placesInTheTeam()), withTheLeader());
        openTheMap();
        // Kept only to compare addresses: if the same scene is still on show once the server has
        // replied, no battle has begun.
        const Node& map = stage_.scene();
        open<MonsTowerFightChooseLayer>(stage_.scene(), room);
        setOut();
        while (stage_.waitsForServer()) stage_.frame();
        stage_.frames(2);
        if (&stage_.scene() == &map) {  // meanwhile another member has brought the guard down
            // Without fresh data the fallen guard could still look like the best choice, and the
            // loop would pick him again.
            if (!ask(Req::GuildMonsTowerInfo)) return;
            continue;
        }
        noteChallenge("tower", fightOut("tower " + room.wow));
        openBoxes();
    }
}

// He bans the strongest on either side, and goes on with who is left.
void Diligent::fightTheWarlords() {
    WarlordsData& arena = the<WarlordsData>();
    if (!arena.isOpen() || !ask(arena.traits().info)) return;
    const std::vector<const CardModule*> heroes = strongest(Deck::slots);
    const Deck defence = lineUp(heroes);
    if (arena.getMyDefendDeck() != defence) ask(Req::WarlordsSetDefendDeck, {{"defend_deck", defence.toJson()}});
    while (!isTired() && arena.challengesLeft() > 0 &&
           arena.getBaseInfo().next_fight_time <= int64_t(stage_.clock().now()) && dares("warlords")) {
        // A copy, so that weakest stays a valid iterator through the requests and frames until the
        // layer opens.
        const std::vector<Json> offer = arena.getOpponentList().items();
        if (offer.empty()) return;
        const auto weakest = std::ranges::min_element(
            offer, {}, [&](const Json& other) { return other[arena.traits().offerPower].toInt(); });
        if (!ask(Req::MainUserDeckMessage, ArenaViews::cardRequest(Arena::warlords, *weakest))) return;
        // Copied at once, for the next granted request overwrites reply_.
        const Json card = reply_, team = card["war_fight_info"];
        // He gives up for this visit rather than going round again, since nothing here would
        // change the offer before the next pick.
        if (!Bans(team, arena.getMyDefendDeck(), arena.getBaseInfo().pos_strength).canComplete()) return;
        openTheMap();
        open<WarlordsSelectLayer>(stage_.scene(), int(weakest - offer.begin()) + 1, card);
        for (int place = 1; place <= Deck::slots; ++place)
            if (team[Deck::keyOf(place)]["cid"].exists())
                stage_.settle().tap("enemy/hero" + std::to_string(place)).settle();
        stage_.tap("btnStart");
        noteChallenge("warlords", fightOut("warlords"));
    }
}

void Diligent::sendCaravans() {
    AcheronData& road = the<AcheronData>();
    if (!ask(Req::NightStrikeInfo)) return;
    ask(Req::ViewRecords);
    const auto& caravans = road.getNightInfo().opponents;
    // His own uid among the caravans on the road means that one is still under way, so he sends no
    // second.
    if (!road.getCanSend() || std::ranges::count(caravans, user().uid_, &Caravan::uid) > 0) return;
    if (!ask(Req::RefreshEscortChest) || !ask(Req::GetEscortCandidates)) return;
    if (ask(Req::StartEscort, {{"guard", ""}})) noteChallenge("caravans", true);
}
