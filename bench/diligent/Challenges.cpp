// The four challenge modes. Each has a function of its own, which plays what the day still offers there.

#include "Diligent.h"
#include "app/Data/Campaign/AcheronData.h"
#include "app/Data/Campaign/GodPlaceData.h"
#include "app/Data/Campaign/KillGeneralData.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Heroes/CardModule.h"
#include "app/Data/Rules/OwnedCount.h"
#include "app/Data/Rules/Unlocks.h"
#include "app/Data/StarSigns/StarFaceData.h"
#include "app/scenes/Fight/TeamSetup/FightChooseLayer.h"
#include "app/scenes/UI/MainCity/KillGeneral/KillGeneralChooseLayer.h"
#include "app/scenes/UI/MainCity/TimeCome/TimeCome.h"
#include "app/scenes/UI/MainCity/TimeCome/TimeComeFightChooseLayer.h"
#include "rules/Calendar.h"
#include "rules/battles/GodPalace.h"

namespace {

// Lets the setup be opened with its usual parameters and its fight be started from here, by naming
// saveAndStartFight among the public members.
struct TeamSetup final : FightChooseLayer {
    using FightChooseLayer::FightChooseLayer;
    using FightChooseLayer::saveAndStartFight;
};

// Only what is listed here is measured for the palace; other gains there don't reach the diary.
const std::vector<std::string> palacePrizes{"8_item",     "9_item",     "2_lgweapon", "3_lgweapon", "4_lgweapon",
                                            "5_lgweapon", "6_lgweapon", "7_lgweapon", "8_lgweapon", "9_lgweapon"};

}  // namespace

// The names are the keys of diary_.challenges and must match those that the four functions pass to
// noteChallenge(), or wins and yields would land in different entries.
void Diligent::faceTheChallenges() {
    face("stars", {"soul"}, [this] { callTheStars(); });
    face("palace", palacePrizes, [this] { enterThePalace(); });
    face("generals", {"generalToken"}, [this] { stormThePass(); });
    face("timed", {"1_card_patch", "6_card_patch", "27_card_patch"}, [this] { faceTheTimedTrial(); });
}

// Notes by how much his stock of those prizes has grown meanwhile.
void Diligent::face(const std::string& mode, const std::vector<std::string>& prizes,
                    const std::function<void()>& play) {
    // Taken before play() runs, as the yield is the difference of two stocks. What is spent
    // meanwhile counts against it: 500 souls before, 300 won and 400 spent give -100.
    std::map<std::string, int64_t> before;
    for (const std::string& prize : prizes) before[prize] = ComFunc::getNumById(prize);
    play();
    for (const auto& [prize, count] : before)
        diary_.challenges[mode].yields[prize] += ComFunc::getNumById(prize) - count;
}

// Counts a battle or call of that mode.
void Diligent::noteChallenge(const std::string& mode, bool won) {
    ++(won ? diary_.challenges[mode].wins : diary_.challenges[mode].losses);
}

// In the best room that is open. What he wins lights constellations, with pieces bought for what is one short.
void Diligent::callTheStars() {
    // The server is asked only when the feature is open; if it refuses, the mode is left for now.
    if (!ComFunc::checkOpen(Feature::star, Quiet::yes) || !ask(Req::StarStarInfo)) return;
    StarFaceData& stars = the<StarFaceData>();
    // Keeps the order of the star data, whose last unlocked room is taken as the best.
    std::vector<std::string> rooms;
    for (const auto& [id, room] : stars.getAllUserStarFace())
        if (stars.isUnlocked(room)) rooms.push_back(id);
    while (!rooms.empty() && stars.UserFaceStarInfo.star_info.left_star_cnt > 0) {
        // Nothing here lowers the count of calls left, so a refusal has to end the loop, which
        // would otherwise ask on and on.
        if (!ask(Req::StarDungeonEnd, {{"sroom_type", rooms.back()}, {"res", 1}})) break;
        noteChallenge("stars", true);
    }
    for (const std::string& id : rooms)
        for (const StarRelation& face : stars.getAllUserStarFace().at(id).facescom_) {
            if (stars.getAllUserStarFaceActive(id, face.relation_id)) continue;
            // A copy, from which the pieces he owns are struck out. None left means that the
            // constellation can be lit at once, one that it may be bought, more that it is passed
            // over.
            std::vector<std::string> lacking = face.stars;
            std::erase_if(lacking, [&](const std::string& piece) { return stars.returnStarHeroNumById(piece) > 0; });
            if (lacking.size() > 1) continue;
            if (!lacking.empty()) {
                const int64_t price = stars.getAllUserStarFaceHeroById(lacking[0])->cost_soul_;
                // Asking comes last, so nothing is bought at a price of 0 or beyond his souls.
                // With 100 souls, a piece for 80 is bought and one for 120 is not.
                if (price == 0 || price > ComFunc::getNumById("soul") ||
                    !ask(Req::StarMakeStar, {{"star_id", lacking[0]}}))
                    continue;
            }
            if (ask(Req::StarCallFace, {{"relation_id", face.relation_id}, {"sroom_type", id}}))
                ++diary_.challenges["stars"].yields["constellations"];
        }
}

// The guards of one court after the other, then sweeps of the best that is passed.
void Diligent::enterThePalace() {
    if (!ComFunc::checkOpen(Feature::godWeaponPalace, Quiet::yes) || !ask(Req::GodPalceInfo)) return;
    const GodPlaceData& palace = the<GodPlaceData>();
    const auto stamina = [] { return ComFunc::getNumById("StarStamina"); };
    std::vector<PalaceRoom> passed;
    // Goes through a copy of the rooms, so the loop doesn't depend on the palace data staying
    // unchanged while battles and replies come in.
    for (const auto& [key, room] : std::map(palace.getRoomCfg())) {
        while (room.need_lv <= user().lv_ && !palace.isPassed(key)) {
            const int guard = palace.beatenGuards(key) + 1;
            // All guards are beaten but the court isn't passed yet: its box is still to be opened.
            // Whether that passed it is looked up again below the loop.
            if (guard > GodPalace::guards) {
                ask(Req::GodPalceOpenBox);
                break;
            }
            const std::string battle = "palace" + key + "_" + std::to_string(guard);
            // Free entries save only the stamina; the coins for one guard are needed either way.
            // Falling short ends this court, but later ones are still tried.
            const bool isFree = palace.getLeft() > 0;
            if (!dares(battle) || (!isFree && stamina() < GodPalace::shareOf(room.s_stamina)) ||
                user().coin_ < GodPalace::shareOf(room.coin()))
                break;
            openTheMap();
            lineUpTheBest();
            open<TeamSetup>(stage_.scene(),
                            TeamSetup::Params{.dungeonType = DungeonType::GodWeapon,
                                              .roomCfg = {{"room_id", key}},
                                              .reqData = {{"room_id", key},
                                                          {"step", guard},
                                                          {"multiply", 1},
                                                          {"sneedCoin", GodPalace::shareOf(room.coin())}}})
                .saveAndStartFight();
            // After a defeat the same guard is next again, for as long as dares() agrees and the
            // means suffice.
            noteChallenge("palace", fightOut(battle));
        }
        if (palace.isPassed(key)) passed.push_back(room);
    }
    // From the last court passed back to the first. If each sweep takes its price, a stamina of 50
    // with courts at 20 and 10 gives two sweeps of the dearer and one of the cheaper.
    for (; !passed.empty(); passed.pop_back())
        while (stamina() >= passed.back().s_stamina)
            if (!ask(Req::GodPalceDungeonClear, {{"room_id", passed.back().room_id}})) return;
}

// With the strongest who still stand, until none does. From level 50 on he sweeps what he has beaten before.
void Diligent::stormThePass() {
    const KillGeneralData& pass = the<KillGeneralData>();
    if (!ComFunc::checkOpen(Feature::killGeneral, Quiet::yes) || !ask(Req::DungeonKillGeneralInfo)) return;
    the<KillGeneralData>().setRefreshFiveAm();  // he sees who holds it this morning
    const int64_t morning = Calendar::dayOf(int64_t(stage_.clock().now()), GeneralsPass::renewedAt);
    // The day is marked only once he may sweep, so reaching that right later in the day still
    // counts. It is marked before asking, so a refused sweep isn't tried again until the next
    // renewal.
    if (GeneralsPass::maySweep(user().lv_, user().viplv_) && std::exchange(sweptPass_, morning) != morning)
        ask(Req::DungeonClearKillGeneral);
    const auto fallen = [&](const CardModule* hero) {
        return hero->lv_ < GeneralsPass::lowestHeroLv || pass.getBattleCard().of(hero->ucid_) <= 0;
    };
    while (pass.getBarrierId() != GeneralsPass::allBeaten && !isTired()) {
        while (const int box = pass.openableBox()) ask(Req::DungeonOpenKillGeneralBox, {{"box_id", box}});
        // Asks for all heroes, anew for each barrier, because the fallen must go before the team
        // is cut; cutting first could leave places empty while others still stand.
        std::vector<const CardModule*> team = strongest(SIZE_MAX);
        std::erase_if(team, fallen);
        if (team.empty()) return;
        // Keeps one more than placesInTheTeam() tells: of 20 standing with 5 places, 6 stay. The
        // minimum matters, as growing the list would add null heroes.
        team.resize(std::min(team.size(), placesInTheTeam() + 1));
        // Read before the fight, so that the battle is noted under the barrier he fought at, even
        // if winning moves him on.
        const int barrier = pass.getBarrierId();
        the<KillGeneralData>().initMyDeck(lineUp(team));
        openTheMap();
        open<KillGeneralChooseLayer>(stage_.scene(), barrier);
        setOut();
        noteChallenge("generals", fightOut("pass " + std::to_string(barrier)));
    }
}

// The hardest that he dares; one that he has mastered is swept.
void Diligent::faceTheTimedTrial() {
    const TimeCome cycle = TimeCome::now();
    if (!the<UserData>().checkShowTimeCome() || !ask(Req::DungeonSpecialDungeonInfo)) return;
    while (cycle.triesLeft() > 0 && !isTired()) {
        int difficulty = TimeCome::difficulties;
        // Both lambdas see difficulty by reference, so they follow it as it is lowered to the
        // hardest fit one, and idOf() still names that room after the fight.
        const auto idOf = [&] { return cycle.room(difficulty)["room_id"].toText(); };
        const auto isFit = [&] { return cycle.room(difficulty)["need_lv"].toInt() <= user().lv_ && dares(idOf()); };
        while (difficulty > 0 && !isFit()) --difficulty;
        // 0 means that no difficulty fits. When the stamina is short for the chosen one, he stops
        // rather than turn to an easier one.
        if (difficulty == 0 || user().stamina_ < cycle.room(difficulty)["stamina"].toInt()) return;
        if (TimeCome::course().has_play[idOf()].toInt() >= 3) {
            // A sweep isn't noted as a win. A refusal must leave the function, since trying again
            // would change nothing.
            if (!ask(Req::DungeonTimeClear, {{"room_id", idOf()}})) return;
            continue;
        }
        std::vector<const CardModule*> team = strongest(SIZE_MAX);
        // Heroes whom isLimited() doesn't name move to the front, each group still ordered by
        // strength: A, limited B, C become A, C, B. Done before the cut, so the limited only fill
        // places left over.
        std::ranges::stable_partition(team, [&](const CardModule* hero) {
            return !TimeCome::isLimited(cycle.row, the<DICT>().getBaseCardByCid(hero->cid_));
        });
        team.resize(std::min(team.size(), placesInTheTeam() + 1));
        the<AcheronData>().setMyDeck("time", lineUp(team));
        openTheMap();
        open<TimeComeFightChooseLayer>(stage_.scene(), cycle.room(difficulty), cycle.row);
        setOut();
        noteChallenge("timed", fightOut(idOf()));
    }
}
