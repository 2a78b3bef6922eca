/*
 * Turns the server's blocks on the night strike into records, and binds the replies that bring
 * them to AcheronData. The road, the chest, the candidates, the caravan he looks at and the past
 * strikes have handlers that update one field apiece. A start reply does more: setNightStartInfo
 * opens the battle in DungeonData and builds three teams through teamOf, and then the road is
 * updated from the same reply.
 */
#include "app/Data/Campaign/NightStrike.h"

#include <algorithm>

#include "app/Data/Campaign/AcheronData.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Items/ItemData.h"
#include "app/Data/Module/Fields.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/Awards.h"
#include "app/Data/Rules/Colors.h"
#include "app/Data/Rules/GameTime.h"
#include "app/Data/Rules/HFunc.h"
#include "app/Network/Replies.h"
#include "app/Network/ServerClock.h"

namespace {

enum class Stands { mirrored, asDrawnUp };

// Opponents stand mirrored. The accomplice's team fights on the player's side, and stands as it was drawn up.
StrikeTeam teamOf(const Json& told, Stands stands) {
    const Json team = told["pvp_fight_info"];
    // No team gives an empty list, and DungeonData isn't told of one.
    if (!team.exists()) return {};
    StrikeTeam records;
    if (stands == Stands::mirrored) {
        const auto mirrored = Deck::mirrored(team);
        records.assign(mirrored.begin(), mirrored.end());
    } else {
        // A free slot still gets a blank record, so slot 5 is at index 4 whoever else is missing.
        for (int slot = 1; slot <= Deck::slots; ++slot) records.push_back(team[Deck::keyOf(slot)].orElse(Json()));
    }
    // A leader goes by his own name, then by the team's, and by the fixed word when neither was
    // sent. This comes before meetTeam, which gets the finished records.
    for (Json& unit : records)
        if (unit["leader_id"].exists())
            unit = unit.with("name", unit["name"].orElse(team["name"]).orElse("Reinforcements"));
    the<DungeonData>().meetTeam(records);
    return records;
}

}  // namespace

void Caravan::update(const Json& record) {
    take(name, record["name"]);
    take(end_stamp, record["end_stamp"]);
    take(chest, record["chest"]);
    take(chest_cnt, record["chest_cnt"]);
    anim = HFunc::getLeaderAnimIdByFashion(record["leader_id"].toText(), record["leader_fashion"].toText(),
                                           record["shaper"].toText());
    // Needs `chest` from above. A chest that ItemData doesn't find, or one without a picture,
    // shows the default.
    const ItemModule* box = the<ItemData>().getAllUserItemsByItemId(chest);
    pic = box && !box->boxpic_.empty() ? box->boxpic_ : "60_boxpic";
}

void NightRoad::update(const Json& block) {
    opponents.clear();
    resData.clear();
    for (const auto& [uid, record] : block["opponents"].members()) {
        // The reference holds until the next emplace_back, which may move the elements. The uid
        // comes from the member's key.
        Caravan& caravan = opponents.emplace_back();
        caravan.uid = uid;
        caravan.update(record);
        if (std::ranges::count(resData, caravan.anim) == 0) resData.push_back(caravan.anim);
    }
    period = block["period"].toInt();
    left_escort_cnt = block["left_escort_cnt"].toInt();
    full_escort_cnt = block["full_escort_cnt"].toInt();
    left_strike_cnt = block["left_strike_cnt"].toInt();
    full_strike_cnt = block["full_strike_cnt"].toInt();
}

void StrikePlayer::update(const Json& player) {
    record = player;
    cardsData.clear();
    // Each pair is a card's id and its record. Without cards the list stays empty, and `chosen` is
    // false.
    for (const Json& pair : player["cards"].items()) cardsData.push_back(CardModule(pair[0].toText()).update(pair[1]));
}

void EscortChest::update(const Json& block) {
    chest = block["chest"].toText();
    refresh_gold = block["refresh_gold"].toInt();
    supreme_coin = block["supreme_coin"].toInt();
    guard = taken<StrikePlayer>(block["guard"]);
}

void EscortDetails::update(const Json& block) {
    escort_id = block["escort_id"].toText();
    chest = block["chest"].toText();
    attacked = block["attacked"].toBool();
    target_info = taken<StrikePlayer>(block["target_info"]);
    guard_info = taken<StrikePlayer>(block["guard_info"]);
    accomplice_info = taken<StrikePlayer>(block["accomplice_info"]);
}

void GrabRecord::update(const Json& entry) {
    record = entry;
    time = entry["time"].toInt();
    timeText = ComFunc::getDateWithZone("%H:%M:%S", time);
    // With several awards the last one gives the text and the colour; with none the text isn't set
    // here.
    for (const StuffInfo& chest : ComFunc::TidyAwardData(entry["award"])) {
        msgText = chest.exText();
        msgColor = StageColor[chest.quality_];
    }
}

void AcheronData::takeNightReplies() {
    Replies& replies = the<Replies>();
    replies.on(*this, {Req::NightStrikeInfo, Req::StartEscort, Req::ForceEndEscort},
               [this](const Json& data) { take(nightInfo_, data["night_strike_info"]); });
    replies.on(*this, {Req::RefreshEscortChest},
               [this](const Json& data) { take(escortChest_, data["escort_chest_info"]); });
    replies.on(*this, {Req::GetEscortCandidates},
               [this](const Json& data) { take(candidates_, data["escort_candidates"]["candidates"]); });
    replies.on(*this, {Req::EscortInfo}, [this](const Json& data) { take(escortInfo_, data["escort_info"]); });
    replies.on(*this, {Req::ViewRecords}, [this](const Json& data) {
        take(records_, data["strike_records"]["records"]);
        // Newest first; records of the same second keep their order.
        std::ranges::stable_sort(records_, std::greater{}, &GrabRecord::time);
    });
    replies.on(*this, {Req::StrikeStart}, [this](const Json& data) {
        setNightStartInfo(data);
        take(nightInfo_, data["night_strike_info"]);
    });
    replies.on(*this, {Req::StrikeEnd},
               [this](const Json& data) { grabbed_ = ComFunc::getAwardData(data["award_show"]); });
    replies.onRedPoint(*this, "night_strike_msg", [this](const Json& on) { redMessages_ = on.toBool(); });
    replies.onRedPoint(*this, "night_strike_cnt", [this](const Json& on) { redCount_ = on.toBool(); });
}

bool AcheronData::getIsSendIng() const {
    return std::ranges::any_of(nightInfo_.opponents, [](const Caravan& caravan) {
        // A caravan is still on the road in the very second of `end_stamp`: with 1000 there and
        // the clock at 1000 this is true, at 1001 false.
        return caravan.uid == user().uid_ && caravan.end_stamp >= the<ServerClock>().getTimeStamp();
    });
}

void AcheronData::setNightStartInfo(const Json& start) {
    the<DungeonData>().setStartInit(start);
    const Json teams = start["strike_fight_info"];
    // teamOf also makes each team that was sent known to DungeonData, so they have all been met by
    // the time the gem offer is set.
    owner_ = teamOf(teams["opp_info"], Stands::mirrored);
    guard_ = teamOf(teams["opp_guard_info"], Stands::mirrored);
    accomplice_ = teamOf(teams["accomplice_info"], Stands::asDrawnUp);
    the<DungeonData>().setEnemyGemOffer();
}
