/*
 * Turns a room of the tower into the parameters of the shared team setup, and the outcome of a
 * fight into the figures and awards of its window. Opening the setup also records the room in
 * MonsTowerData as the current one. The win window gets its hit points from the caller but reads
 * awards and box from that same store, so these must be there before initUI runs.
 */
#include "app/scenes/UI/MainCity/LaborUnion/Tower/MonsTowerFight.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Rules/Awards.h"
#include "app/scenes/Fight/Buff/BaseBFBuff.h"

namespace {

// Gives nullopt for an effect not listed here; heroesOnly is known and maps to the explicit id
// none.
std::optional<int> buffOf(std::string_view effect) {
    if (effect == "magic_half") return BaseBFBuff::magicHalved;
    if (effect == "physical_half") return BaseBFBuff::physicalHalved;
    if (effect == "control_immune") return BaseBFBuff::controlImmunity;
    if (effect == TowerRules::heroesOnly) return BaseBFBuff::none;
    return std::nullopt;
}

FightChooseLayer::Params paramsOf(const MonsTowerData::Room& room) {
    const bool heroesOnly = room.effect == TowerRules::heroesOnly;
    auto params = heroesOnly ? FightChooseLayer::Params::leaderless() : FightChooseLayer::Params{};
    if (heroesOnly) params.fullTip = {};
    params.dungeonType = DungeonType::MonsTower;
    params.hasSkills = params.asksIfNotFull = false;
    params.hint = room.desc;
    // Holds its own copy of the deck, since the room reference may be gone by the time the setup
    // asks.
    params.savedDeck = [deck = room.deck] { return deck; };
    params.start = {.request = Req::GuildMonsStart,
                    .data = {{"wow", room.wow}},
                    .fightType = FightType::CountDown,
                    .bfBuffId = buffOf(room.effect)};
    return params;
}

}  // namespace

MonsTowerFightChooseLayer::MonsTowerFightChooseLayer(const MonsTowerData::Room& room)
    : FightChooseLayer(paramsOf(room)) {
    the<MonsTowerData>().setCurMonsData(room);
}

// Another member may have brought the guard down meanwhile.
void MonsTowerFightChooseLayer::cbRequest(Request request, const Json& reply) {
    reply["steps"].empty() ? deleteMe() : FightChooseLayer::cbRequest(request, reply);
}

// With totalHp 1000, initHp 600 and curHp 450 the fight counts 0.15, if mostOfAFight allows it,
// and the room stands at 1 - 0.6 + 0.15 = 0.55. A capped fight lowers both shares.
MonsTowerBattleWin::Shares MonsTowerBattleWin::sharesOf(Wounds wounds) {
    if (wounds.totalHp <= 0) return {};
    const double fight =
        std::clamp(double(wounds.initHp - wounds.curHp) / double(wounds.totalHp), 0.0, TowerRules::mostOfAFight);
    return {fight, 1 - double(wounds.initHp) / double(wounds.totalHp) + fight};
}

void MonsTowerBattleWin::initUI() {
    loadWindow("CSB/MainCity/LaborUnion/MonsTowerBattleWin.csb");
    const Shares shares = sharesOf(wounds_);
    ui_.text("addPercent", formatText("+%.2f%%", 100 * shares.fight));
    ui_.get<ProgressBar>("exp").setPercent(float(100 * shares.room));
    ui_.text("expLb", formatText("%.2f%%", 100 * shares.room));

    const MonsTowerData& store = the<MonsTowerData>();
    std::vector<StuffInfo> awards = ComFunc::TidyAwardData(store.getTowerAwardOther(), AwardOrder::bestFirst);
    // Put in front after the sorting, so the box leads whatever the order of the rest.
    if (const std::string& box = store.getTowerAwardBox(); !box.empty())
        awards.insert(awards.begin(), MonsTowerData::getTowerBoxInfo(box).stuff());
    showAwards(std::move(awards));
}
