/*
 * Keeps what the server tells about the special dungeons and answers questions from it. The
 * constructor subscribes to the replies: a "special_dungeon" block rebuilds the records, the open
 * worlds and the saved teams, while replies that end a battle or sweep also fill the spoils. The
 * red tips weigh these records against limits in the DICT configuration, and one of them also
 * against the server clock. The OtherModes functions at the end forward to the same store, so a
 * team changed through them is the one read here.
 */
#include "app/Data/Campaign/AcheronData.h"

#include "app/Data/Campaign/OtherModes.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Module/Fields.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/Awards.h"
#include "app/Network/Replies.h"
#include "app/Network/ServerClock.h"

namespace {

constexpr std::string_view who = "who", mon = "mon";

Json configOf(std::string_view world) {
    return the<DICT>().sepcialDungeonWorldConfig[world];
}

}  // namespace

void SpecialDungeon::update(const Json& told) {
    take(today_times, told["today_times"]);
    take(last_win_times, told["last_win_times"]);
    take(max_cross_step, told["max_cross_step"]);
    has_play = told["has_play"];
    record = told;
}

void StaminaBonus::update(const Json& bonus) {
    take(leader_exp, bonus["leader_exp"]);
    take(card_exp, bonus["card_exp"]);
    take(gold, bonus["gold"]);
}

AcheronData::AcheronData() {
    Replies& replies = the<Replies>();
    replies.on(*this,
               {Req::DungeonInfo, Req::BuyResetRoom, Req::NewDayInfo, Req::DungeonSpecialDungeonInfo,
                Req::TimeDungeonStart, Req::DungeonSpecialStart, Req::TimeDungeonEnd, Req::DungeonSpecialEnd,
                Req::DungeonSpecialClear, Req::DungeonTimeClear, Req::DungeonClearExpeditionMon},
               [this](const Json& data) { setAllInfo(data["special_dungeon"]); });
    replies.on(*this,
               {Req::TimeDungeonEnd, Req::DungeonSpecialEnd, Req::DungeonSpecialClear, Req::DungeonTimeClear,
                Req::DungeonClearExpeditionMon},
               [this](const Json& data) { setAwardInfo(data["api_return"]); });
    replies.on(*this, {Req::GuildLoongClear, Req::GuildLoongFightEnd}, [this](const Json& data) {
        // The empty object brings the factor, stars and stamina bonus of an earlier battle back to
        // their defaults. It has to come first, because setAwardInfo also overwrites awardList_.
        setAwardInfo(Json::object());
        awardList_ = ComFunc::getAwardData(data["award_show"], AwardOrder::bestFirst);
    });
    replies.onRedPoint(*this, "who", [this](const Json& on) { redWho_ = on.toBool(); });
    takeNightReplies();
}

void AcheronData::setAllInfo(const Json& block) {
    decks_.clear();
    if (!block.exists()) return;
    canJoin_.clear();
    for (const Json& world : block["can_join"].items()) canJoin_.insert(world.toText());
    worlds_.clear();
    for (const auto& [world, record] : block.members()) {
        if (!record.isObject()) continue;
        worlds_[world].update(record);
        if (record["deck"].exists()) decks_[world] = Deck::of(record["deck"]);
    }
    // Warcraft edits this copy slot by slot, and those edits don't reach decks_. Without a "mon"
    // record the copy stays as it was; with a record but no deck it becomes empty.
    if (worlds_.contains(mon)) warcraftDeck_ = getMyDeck(mon);
}

const SpecialDungeon& AcheronData::getInfoById(std::string_view world) const {
    // One shared default lets a reference be returned for an unknown world. A reference to a real
    // record dies at the next setAllInfo that brings a block, since worlds_ is cleared.
    static const SpecialDungeon untouched;
    const auto found = worlds_.find(world);
    return found == worlds_.end() ? untouched : found->second;
}

Deck AcheronData::getMyDeck(std::string_view world) const {
    const auto found = decks_.find(world);
    return found == decks_.end() ? Deck() : found->second;
}

void AcheronData::setAwardInfo(const Json& end) {
    if (!end.exists()) return;
    awardList_ = ComFunc::TidyAwardData(end["extra"], AwardOrder::bestFirst);
    vipExtra_ = end["vip_extra"].toReal(1);
    timeStar_ = int(end["star"].toInt());
    staminaBonus_ = taken<std::optional<StaminaBonus>>(end["stamina_bonus"]);
}

bool AcheronData::getActivityRedTip() const {
    // After a win at clock 1000 the tip can return at 1300 without VIP, and at 1060 from VIP level
    // 1 on.
    const int64_t rest = user().viplv_ < 1 ? 300 : 60;
    return std::ranges::any_of(std::array{"fly", "food", "party", "sky"}, [&](std::string_view world) {
        // An unknown world would read as the untouched record, with no tries used and no win to
        // rest from, and could raise the tip wrongly.
        if (!canJoinById(world) || !worlds_.contains(world)) return false;
        const SpecialDungeon& course = getInfoById(world);
        return course.today_times < configOf(world)["max_times"].toInt() &&
               the<ServerClock>().getTimeStamp() >= course.last_win_times + rest;
    });
}

bool AcheronData::getHTRedTip() const {
    return redWho_ && UserData::getShowFeaturesEN(3) && user().lv_ >= configOf(who)["need_lv"].toInt();
}

bool AcheronData::getWarcraftRed() const {
    const Json config = configOf(mon);
    // The limit comes from the "mon" row, but the tries are counted in the record of the world
    // that the row names.
    const std::string world = config["word_id"].toText();
    return UserData::getShowFeaturesEN(4) && worlds_.contains(world) &&
           getInfoById(world).today_times < config["max_times"].toInt();
}

void OtherModes::setAcheronDeck(const Deck& deck) {
    the<AcheronData>().setMyDeck(who, deck);
}

Deck OtherModes::getAcheronDeck() {
    return the<AcheronData>().getMyDeck(who);
}

Deck OtherModes::getWarcraftDeck() {
    return the<AcheronData>().getWarcraftDeck();
}

void OtherModes::setWarcraftDeck(const std::string& unit, int slot) {
    the<AcheronData>().setWarcraftDeck(unit, slot);
}

void OtherModes::clearWarcraftDeck() {
    the<AcheronData>().clearWarcraftDeck();
}

bool OtherModes::isWeakenedInTimeDungeon(std::string_view cid) {
    return the<AcheronData>().getTimeComeLimitDic().contains(cid);
}
