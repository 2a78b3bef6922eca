/*
 * Holds the player's course on the pass and the battle last started there. Replies about the
 * course go through setKGInfo. The start reply does too, but without its deck, and then goes on to
 * setStartInfo, which prepares DungeonData and takes the health, crystals and anger with which the
 * battle begins. The two functions at the end let battles reach the deck without knowing this
 * class.
 */
#include "app/Data/Campaign/KillGeneralData.h"

#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Module/Fields.h"
#include "app/Network/Replies.h"

// Starts from nothing, so a unit missing from the new record counts as unhurt in `of` and doesn't
// keep its old share.
void KillGeneralData::Health::update(const Json& told) {
    left_.clear();
    for (const auto& [unit, share] : told.members()) left_[unit] = share.toReal();
}

double KillGeneralData::Health::of(std::string_view unit) const {
    const auto found = left_.find(unit);
    return found == left_.end() ? 1 : std::clamp(found->second, 0.0, 1.0);
}

void KillGeneralData::Box::update(const Json& record) {
    take(can_get, record["can_get"]);
    // A record without awards keeps the one told before.
    award = record["award_show"][0].orElse(award);
}

KillGeneralData::KillGeneralData() {
    Replies& replies = the<Replies>();
    replies.on(*this,
               {Req::DungeonKillGeneralInfo, Req::DungeonKillGeneralEnd, Req::DungeonOpenKillGeneralBox,
                Req::DungeonResetKillGeneral, Req::DungeonClearKillGeneral},
               [this](const Json& data) { setKGInfo(data, WithDeck::yes); });
    replies.on(*this, {Req::DungeonKillGeneralStart}, [this](const Json& data) {
        setKGInfo(data, WithDeck::no);
        // While the flag for the newly manned pass is up, a start is passed over and the previous
        // battle's data stays. setRefreshFiveAm has to clear the flag before another start is
        // taken.
        if (!refresh5am_) setStartInfo(data["api_return"]);
    });
    replies.on(*this, {Req::OpenKillGeneralGoldBox, Req::OpenBatchGeneralGoldBox},
               [this](const Json& data) { goldBoxData_ = data["award_show"]; });
    replies.onRedPoint(*this, "kill_general", [this](const Json& on) { red_ = on.toBool(); });
}

void KillGeneralData::setKGInfo(const Json& data, WithDeck withDeck) {
    if (!data.exists()) return;
    // Comes before the check for `kill_general`, so a reply without the course still replaces the
    // last awards.
    awardShow_ = data["award_show"].orElse(Json::array({}));
    const Json course = data["kill_general"];
    if (!course.exists()) return;
    if (withDeck == WithDeck::yes) myDeck_ = Deck::of(course["deck"]);
    take(boxes_, course["box"]);
    take(barrierId_, course["barrier"]);
    take(farthest_, course["farthest"]);
    enemyInfo_ = course["enemy_info"].orElse(enemyInfo_);
    take(battleCard_, course["battle_card"]);
    take(enemyCard_, course["enemy_card"]);
    take(hasReset_, course["reset"]);
    refresh5am_ = refresh5am_ || course["refresh_5am"].toBool();  // the server tells it once
    goldBox_ = course["gold_box"].toInt();
}

// With barrier 4 next and 6 the farthest, there is something to sweep; with 7 next the course has
// passed the old mark.
bool KillGeneralData::canSweep() const {
    return barrierId_ != GeneralsPass::allBeaten && barrierId_ <= farthest_;
}

const KillGeneralData::Box* KillGeneralData::getBoxData(int box) const {
    const auto found = boxes_.find(std::to_string(box));
    return found == boxes_.end() ? nullptr : &found->second;
}

int KillGeneralData::openableBox() const {
    for (int box = 1; box <= GeneralsPass::barriers; ++box)
        if (const Box* data = getBoxData(box); data && data->can_get == Box::earned) return box;
    return 0;
}

int KillGeneralData::takenBoxes() const {
    return int(std::ranges::count(boxes_, Box::taken, [](const auto& box) { return box.second.can_get; }));
}

void KillGeneralData::setStartInfo(const Json& start) {
    DungeonData& dungeon = the<DungeonData>();
    startInfo_ = start;
    // enemyDeck_ must be filled first, since meetTeam is handed it in the next step.
    enemyDeck_ = Deck::mirrored(dungeon.setStartInit(start["steps"]));
    dungeon.meetTeam(enemyDeck_);
    dungeon.setCrystalType(start["crystal_type"]);
    armyRestHp_ = taken<Health>(start["my_deck"]);
    enemyRestHp_ = taken<Health>(start["enemy_deck"]);
    inheritEnergy_ = taken<std::vector<int>>(start["energy_data"]);
    baseAnger_ = start["base_anger"].toReal();
}

Deck OtherModes::getKillGeneralDeck() {
    return the<KillGeneralData>().getMyDeck();
}

void OtherModes::setKillGeneralDeck(const std::string& unit, int slot) {
    the<KillGeneralData>().setMyDeck(unit, slot);
}
