/*
 * Supplies the units and the talks of the scripted first battle from data built into the code.
 * Unit records are layered: a common hero base, then a mage or warrior kind, then the values of
 * the single card, and last the configuration row. Talks are collected from one flat table of
 * pages, where a page's position also picks its text.
 */
#include "app/scenes/Newbie/FirstBattle/NewbieFightData.h"

#include "app/Data/Dict/ConfigFunc.h"
#include "app/Language/Language.h"
#include "engine/base/Services.h"

namespace {

Json builtInRecords() {
    const Json hero = Json::parse(R"({
        "atkCD": 3, "lv": 9, "stage": 1, "star": 1, "critical_hit": 5, "luck": 5, "eq_attack": 4, "eq_hit_right": 70,
        "baby_attack": 0, "baby_defence": 0, "baby_mdefence": 0, "use_weapon_stage": "E",
        "skLvArr": {"skill1": 1, "skill2": 1, "skill3": 1}})");
    const Json mage = hero.with(Json::parse(R"({
        "ctype": 2, "attack": 57.916, "defence": 24.308, "mdefence": 44.468, "hit_right": 73, "hit_void": 84,
        "baby_hp": 8, "speed": 150, "left_weapon": 6, "sex": 2, "fightPower": 31, "feature": ""})"));
    const Json warrior = hero.with(Json::parse(R"({
        "ctype": 1, "attack": 72.532, "defence": 45.476, "mdefence": 26.072, "hit_right": 70, "hit_void": 63,
        "baby_hp": 0, "speed": 200, "left_weapon": 3, "sex": 1, "fightPower": 23, "feature": ["1_fea", "3_fea"]})"));
    // Differs from the warrior only in its feature list, which replaces the whole list instead of
    // adding to it.
    const Json caster = warrior.with("feature", Json::array({"3_fea"}));
    const Json leader = Json::parse(R"({
        "lv": 15, "hp": 1160.728, "attack": 136.072, "defence": 80.852, "mdefence": 74.252, "critical_hit": 20,
        "hit_right": 96, "hit_void": 90, "luck": 30, "left_weapon": 1, "fightPower": 32, "ctype": 1, "speed": 190,
        "sex": 1, "shen": {"id": "1_lgweapon", "lv": 0}})");

    const auto card = [](const char* cid, const Json& kind, double hp, int range) {
        return Json::Member{cid, kind.with({{"cid", cid}, {"hp", hp}, {"range", range}})};
    };
    const auto lead = [&](const char* id, const char* leaderId, const char* god) {
        // The god's id is itself the key, so "3_god" gives [{"3_god": {"lv": 1, "star": 2}}].
        const Json gods = Json::array({Json::object().with(god, {{"lv", 1}, {"star", 2}})});
        return Json::Member{id, leader.with({{"leader_id", leaderId}, {"godlv", gods}})};
    };
    return Json::object({card("2_card", mage, 407.836, 1),
                         card("13_card", warrior, 612.712, 2),
                         card("14_card", warrior, 612.712, 2),
                         card("1_card", warrior, 6121.712, 2),
                         card("27_card", caster, 6112.712, 5),
                         card("31_card", mage, 4071.836, 6),
                         card("29_card", caster, 6112.712, 5),
                         lead("a01", "1_leader", "3_god"),
                         lead("a02", "2_leader", "2_god"),
                         {"s06", Json::object()}});
}

// The texts are numbered through all talks, in this order.
struct Page {
    enum Side { left, right };

    int talk;
    Side side;
    std::string_view speaker, listener{};
};

// A page's position is part of its meaning: the first page of talk 5 is the sixth entry and so
// shows text 6. A page put in earlier shifts the texts of all that follow.
constexpr Page pages[]{
    {1, Page::left, "2_card"},   {1, Page::right, "31_card"},
    {2, Page::right, "27_card"}, {3, Page::right, "1_card"},
    {4, Page::right, "1_card"},  {5, Page::right, "31_card"},
    {5, Page::left, "1_leader"}, {5, Page::left, "2_leader", "1_leader"},
    {6, Page::left, "2_leader"}, {6, Page::right, "31_card"},
    {6, Page::right, "31_card"}, {7, Page::left, "1_leader"},
    {7, Page::left, "2_leader"}, {8, Page::left, "1_leader"},
    {8, Page::left, "2_card"},
};

}  // namespace

Json NewbieFightData::getAllSoldierDataById(std::string_view id) {
    const Json record = builtInRecords()[id];
    // Fields of the configuration row win over the built-in ones. An unknown id is returned as it
    // is, so a row alone does not make a unit.
    return record.exists() ? record.with(the<ConfigFunc>().getConfig("fristfightshow")[id]) : record;
}

Json NewbieFightData::getTalkByIdx(int number) {
    std::vector<Json> talk;
    for (const Page& page : pages) {
        if (page.talk != number) continue;
        // The pointer difference gives the index, which works only because the loop takes pages by
        // reference; a copy would have an address outside the array.
        const std::string words = Language::getLanText("NewbieFightDataTip" + std::to_string(&page - pages + 1));
        const Json speaks{{"id", page.speaker}, {"content", words}}, listens{{"id", page.listener}, {"content", ""}};
        // The left figure comes first whoever speaks, and the silent one has empty content. Entry
        // 8 gives "2_leader" with the words, then "1_leader" with none.
        talk.push_back(page.side == Page::left ? Json::array({speaks, listens}) : Json::array({listens, speaks}));
    }
    return talk.empty() ? Json() : Json::array(talk);
}
