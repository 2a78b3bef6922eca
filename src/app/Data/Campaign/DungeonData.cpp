// The battle's half of the store. The campaign's is in DungeonDataRooms.cpp.

#include "app/Data/Campaign/DungeonData.h"

#include "app/Data/Dict/DICT.h"
#include "app/Data/Module/Fields.h"
#include "app/Data/Rules/HFunc.h"
#include "app/Data/Temple/TempleData.h"
#include "app/Network/Replies.h"

DungeonData::DungeonData() {
    takeCampaignReplies();
    Replies& replies = the<Replies>();
    replies.on(
        *this,
        {Req::DungeonStart, Req::GodPalceFightStart, Req::StarDungeonStart, Req::GodStart, Req::TimeDungeonStart},
        [this](const Json& data) { setStartInfo(data); });
    // The mode is read when the reply arrives, so setDungeonType has to be called before that; it
    // picks the monster table for the waves.
    replies.on(*this, {Req::DungeonSpecialStart}, [this](const Json& data) { setStartInfo(data, dungeonType); });
}

void DungeonData::setCurRoomId(std::string roomId) {
    // The stars are read before the id is moved away, and they stay as a snapshot: a later win
    // changes the records but not this value.
    curRoomStar = roomId.empty() ? std::nullopt : std::optional(starsOfRoom(roomId));
    curRoomId = curBattelRoomId = std::move(roomId);
}

void DungeonData::initMyDeck(const Deck& deck) {
    myDeck = deck;
    if (deck.empty()) clearNowDeck();
}

void DungeonData::clearMyDeck() {
    clearNowDeck();
    dungeonType == DungeonType::Warcraft ? OtherModes::clearWarcraftDeck() : initMyDeck({});
}

void DungeonData::setMyDeck(const std::string& unit, int slot) {
    switch (dungeonType) {
    case DungeonType::KillGeneral: return OtherModes::setKillGeneralDeck(unit, slot);
    case DungeonType::Warcraft: return OtherModes::setWarcraftDeck(unit, slot);
    case DungeonType::Special: return;
    default: myDeck[slot] = unit;
    }
}

Deck DungeonData::getMyDeck(ArenaDeck arenaDeck) const {
    switch (dungeonType) {
    case DungeonType::Star: return getStarDeck();
    case DungeonType::KillGeneral: return OtherModes::getKillGeneralDeck();
    case DungeonType::Pvp: return OtherModes::getArenaDeck(arenaDeck);
    case DungeonType::Warcraft: return OtherModes::getWarcraftDeck();
    case DungeonType::Acheron: return OtherModes::getAcheronDeck();
    default: return myDeck;
    }
}

Deck DungeonData::getStarDeck() const {
    // With cids {x, y} the leader takes slot 5, x slot 1 and y slot 3, while 7 and 9 stay empty.
    // Cids after the fourth are ignored.
    constexpr std::array corners{1, 3, 7, 9};
    Deck deck;
    deck[5] = Deck::leader;
    for (size_t i = 0; i < std::min(corners.size(), starCids.size()); ++i) deck[corners[i]] = starCids[i];
    return deck;
}

void DungeonData::setStartInfo(const Json& start, DungeonType monsterTable) {
    const Json battle = start["api_return"];
    // This drops the gods of the last opponent, and the next line the gems, so meetTeam and
    // addOppGodLvData must come after the start, or their data would be lost.
    setStartInit(start);
    setEnemyGemOffer();
    dungeon_id = battle["dungeon_id"];
    starCids = taken<std::vector<std::string>>(battle["cids"]);
    setCurRoomId({});
    std::vector<Wave> waves;
    for (const Json& step : battle["steps"].items()) waves.push_back(Wave::of(step, monsterTable));
    setStepInfo(std::move(waves));
    setCrystalType(battle["crystal_type"]);
    reviveIdx = 1;
    reviveData = {};
}

void DungeonData::setStepInfo(std::vector<Wave> waves) {
    steps = std::move(waves);
    // The waves were replaced, but this list only grows: figures of earlier battles stay in it
    // until setAllCidArr empties it.
    for (const Wave& wave : steps)
        for (std::string& id : wave.armatureIds())
            if (std::ranges::count(allCidArr, id) == 0) allCidArr.push_back(std::move(id));
}

Json DungeonData::getMonsterCfgById(std::string_view id, DungeonType type) {
    const DICT& dict = the<DICT>();
    return type == DungeonType::Warcraft ? dict.getMonmonSterCfgById(id) : dict.getMonsterCfgById(id);
}

void DungeonData::setAllCidArr() {
    allCidArr.clear();
    clearNowDeck();
}

void DungeonData::addToAllCidArr(std::string_view armatureOrCardId) {
    // "13_card" becomes "13"; an id without an underscore is kept whole, since find then gives
    // npos.
    const std::string id(armatureOrCardId.substr(0, armatureOrCardId.find('_')));
    const std::string plain = HFunc::getDefaultLeaderIdByAnimId(id);
    if (plain == "a01" || plain == "a02") allCidArr.push_back(plain + "C");  // the body that it shapeshifts into
    allCidArr.push_back(id);
}

Json DungeonData::setStartInit(const Json& start) {
    godLvDataArr = {the<TempleData>().getTempleDeckData()};
    return setBeautyToEnemy(start["pvp_fight_info"]);
}

Json DungeonData::setBeautyToEnemy(const Json& team) {
    if (!team.isObject()) return team;
    std::vector<Json::Member> members = team.members();
    // The companions' own entry is skipped so that it isn't nested in itself. An empty place is
    // skipped too: with a "beauty" member it would no longer be empty, and Deck::mirrored and
    // Deck::allied would take it for a unit.
    for (auto& [key, value] : members)
        if (key != "beauty" && value.isObject() && !value.empty()) value = value.with("beauty", team["beauty"]);
    return Json::object(members);
}

void DungeonData::addOppGodLvData(const Json& godlv) {
    if (godlv.exists()) godLvDataArr.push_back(DeckGod::listOf(godlv));
}

void DungeonData::meetTeam(std::span<const Json> records) {
    // Clearing first means that a team without a leader doesn't inherit the gems of an earlier
    // one. Should several records have a leader_id, the last one's gems stay, while their gods are
    // appended one after another.
    setEnemyGemOffer();
    for (const Json& unit : records) {
        if (unit["cid"].exists()) addToAllCidArr(unit["cid"].toText());
        if (!unit["leader_id"].exists()) continue;
        addToAllCidArr(HFunc::getLeaderAnimIdByFashion(unit["leader_id"].toText(), unit["leader_fashion"].toText(),
                                                       unit["shaper"].toText()));
        setEnemyGemOffer(unit["gem_offer"]);
        addOppGodLvData(unit["godlv"]);
    }
}
