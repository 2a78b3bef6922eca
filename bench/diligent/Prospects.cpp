// How far the diligent player has come in each feature, and how far he can come.

#include <sstream>

#include "Diligent.h"
#include "app/Data/Arena/ArenaData.h"
#include "app/Data/Campaign/AcheronData.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Campaign/GodPlaceData.h"
#include "app/Data/Campaign/KillGeneralData.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Guild/MonsTowerData.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Data/StarSigns/StarFaceData.h"
#include "app/Data/Temple/TempleData.h"
#include "app/scenes/UI/MainCity/ActivityDungeon/ActivityDungeonLayer.h"
#include "rules/battles/DailyTrials.h"

// Builds the report from the data as they stand and sends no request, so it is as fresh as the
// last replies.
std::string Diligent::whatLiesAhead() {
    std::ostringstream words;
    const auto tell = [&](std::string_view what, auto now, auto most) {
        words << "  " << what << ' ' << now << " of " << most << '\n';
    };
    tell("level", user().lv_, the<DICT>().serverMainCfg["max_leader_lv"].toInt());

    const DungeonData& campaign = the<DungeonData>();
    int64_t stars = 0, rooms = 0;
    // The comma keeps both sums in one pass: each room counts once, locked or not, and adds the
    // stars won there.
    for (const Floor& floor : campaign.getRoomCfg())
        for (const std::vector<Room>* kind : {&floor.normal, &floor.elite})
            for (const Room& room : *kind) ++rooms, stars += campaign.starsOfRoom(room.idStr);
    words << "  the campaign's next room: " << campaign.getNextRoom(campaign.getMaxRoomId()) << '\n';
    // A room gives three stars at most, so 100 rooms would make 300.
    tell("stars of the campaign", stars, 3 * rooms);

    size_t heroes = 0;
    int stage = 0, star = 0;
    // The two maxima are taken apart from each other, so the highest stage and the highest star
    // may belong to different heroes.
    for (const auto& [cid, hero] : the<CardData>().getAllUserCards())
        ++heroes, stage = std::max(stage, hero.stage_), star = std::max(star, hero.star_);
    tell("heroes", heroes, the<DICT>().serverBaseCardDict.size());
    tell("highest stage", stage, the<DICT>().serverCardStageCfg.size());
    tell("highest star", star, 10);

    const Json trial = the<TempleData>().getGodData();
    words << "  the gods' trial: " << trial["current_god"].toText() << ", floor " << trial["current_lv"].toText()
          << '\n';
    int courts = 0;
    // Adds 1 for each court passed and 0 for the others.
    for (const auto& [key, room] : the<GodPlaceData>().getRoomCfg()) courts += the<GodPlaceData>().isPassed(key);
    tell("courts of the god palace", courts, the<GodPlaceData>().getRoomCfg().size());
    size_t lit = 0, faces = 0;
    // Counts the relations of each star room as the whole, and those active as lit.
    for (const auto& [id, room] : the<StarFaceData>().getAllUserStarFace())
        for (const StarRelation& face : room.facescom_)
            ++faces, lit += the<StarFaceData>().getAllUserStarFaceActive(id, face.relation_id);
    tell("constellations", lit, faces);
    for (int index = 1; index <= std::ssize(DailyTrials::kinds); ++index) {
        // Counts up from the easiest and stops at the first difficulty that asks for more than his
        // level. At level 25, with needs of 10, 20 and 30, it says 2. Difficulties are numbered
        // from 1, hence the one added.
        int mastered = 0;
        while (mastered < DailyTrials::difficulties &&
               DailyTrial::at(index).difficulty(mastered + 1)["need_lv"].toInt() <= user().lv_)
            ++mastered;
        tell("difficulties of " + std::string(DailyTrial::at(index).world), mastered, int(DailyTrials::difficulties));
    }
    // The id is that of the barrier he stands at, so one less have been passed: at barrier 1 it
    // says 0.
    tell("barriers of the generals' pass today", the<KillGeneralData>().getBarrierId() - 1, GeneralsPass::barriers);
    tell("floors of the monster tower", the<MonsTowerData>().getTowerMons().max_floor, 10);
    words << "  rank in the arena: " << ArenaData::of(Arena::single).getBaseInfo().user_rank << '\n';
    return words.str();
}
