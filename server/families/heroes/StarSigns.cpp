// The star signs: pieces and constellations.

#include "server/families/heroes/StarSigns.h"

#include "rules/heroes/StarSignRules.h"
#include "server/Routes.h"
#include "server/families/battles/Campaign.h"

namespace {

// Every piece is listed, also with 0: the client keeps the count of one that is left out.
Json pieceCounts(const Account& account, const Json& pieces) {
    Amounts counts;
    for (const auto& [id, row] : pieces.members()) counts[id] = account.countOf(id);
    return toJson(counts);
}

Json bonusByRoom(const StarSigns& signs, const Json& relations) {
    std::map<std::string, Amounts> bonus;
    // Adds up what the lit constellations provide, by room and stat: two in one room that give 5
    // of the same stat make 10. A room without any bonus is left out.
    for (const auto& [room, lit] : signs.faces)
        for (const std::string& relation : lit)
            for (const auto& [stat, amount] : relations[relation]["provide"].members())
                bonus[room][stat] += amount.toInt();
    return toJson(bonus);
}

Json bosses(const Account& account, const Content& content) {
    const int firstStage = 3;  // of their pictures
    std::vector<Json::Member> byRoom;
    for (const auto& [room, row] : content.table("facesconfig").members()) {
        // The count of bosses gone is also the number of the one now waiting. The fight uses the
        // same number, so the card and pieces shown here are those that are met.
        const int64_t number = amountIn(account.state<StarSigns>().bosses_gone, room);
        const StarSignBoss boss = StarSignBoss::of(account, content, room, number);
        byRoom.push_back({room,
                          {{"rub", boss.angry ? "hard" : "easy"},
                           {"stage", firstStage + int64_t(boss.rank)},
                           {"boss_info", {{"card_id", boss.cardId}}},
                           {"boss_drop", toJson(boss.pieces)}}});
    }
    return Json::object(byRoom);
}

// The cap depends on the player's level. Regrowth and withoutIdleTimes both ask here, so they
// agree on when stamina is full.
Regrowth starStamina(const Account& account, const Content& content) {
    return Regrowth::ofStarStamina(content.table("mainconfig"), account.property.lv);
}

void regrow(const TimePassed& passed) {
    const auto& [account, content, since, now] = passed;
    StarSigns& signs = account.state<StarSigns>();
    // Stamina and star fights grow back separately, each with its own time of the last step, cap
    // and pace. Both amounts are changed in place.
    growBack(account.amountOf("StarStamina"), signs.refresh_time, now, starStamina(account, content));
    const Json limits = content.own("stars").need("limits");
    growBack(signs.left_star_cnt, signs.refresh_left_star_cnt_time, now,
             {limits["star_cnt_period"].toInt(), limits["max_star_cnt"].toInt()});
}

// At a cap the time of the last step follows the clock, and would put the block into every reply.
StarSigns withoutIdleTimes(const Account& account, const Content& content) {
    // A copy, so that clearing the times affects just what is sent; the account keeps the real
    // ones for regrow.
    StarSigns signs = account.state<StarSigns>();
    if (account.countOf("StarStamina") >= starStamina(account, content).cap) signs.refresh_time = 0;
    if (signs.left_star_cnt >= content.own("stars")["limits"]["max_star_cnt"].toInt())
        signs.refresh_left_star_cnt_time = 0;
    return signs;
}

Json starBlock(const Account& account, const Content& content) {
    // Besides the stored star signs, the client expects limits, featured cards and several counts
    // in one flat record. Stamina, souls and the day's counters are kept elsewhere in the account
    // and are joined in here.
    const Json info = toJson(withoutIdleTimes(account, content))
                          .with(content.own("stars").need("limits"))
                          .with(featuredStars(account, content))
                          .with({{"stars", pieceCounts(account, content.table("starconfig"))},
                                 {"s_stamina", account.countOf("StarStamina")},
                                 {"souls", account.countOf("soul")},
                                 {"buy_star_cnt", amountIn(account.today, "buy_star_cnt")},
                                 {"refresh_boss_times", amountIn(account.today, "refresh_boss_times")}});
    return {{"star_info", info},
            {"star_attr", bonusByRoom(account.state<StarSigns>(), content.table("starfaceconfig"))},
            {"boss", bosses(account, content)}};
}

// Of each piece: the constellations that need it, and how many of them are lit.
void tellProgress(Call& call) {
    std::map<std::string, std::pair<int64_t, int64_t>> all;
    for (const auto& [id, room] : call.table("facesconfig").members())
        for (const Json& relation : room["faces"].items())
            for (const Json& piece : call.table("starfaceconfig")[relation.toText()]["stars"].items()) {
                // A piece met for the first time starts at 0 and 0. One that three constellations
                // need, with one of them lit, ends as all 3 and got 1.
                auto& [count, lit] = all[piece.toText()];
                ++count;
                const auto& faces = std::as_const(call.account).state<StarSigns>().faces;
                // Looked up with find and not [], so asking about a room where nothing is lit adds
                // no entry to the account.
                const auto ofRoom = faces.find(id);
                lit += ofRoom != faces.end() && ofRoom->second.contains(relation.toText());
            }
    std::vector<Json::Member> progress;
    for (const auto& [piece, counts] : all)
        progress.push_back({piece, {{"all", counts.first}, {"got", counts.second}}});
    // Extends the answer that is already there instead of replacing it, so it has to run after
    // whatever else writes that answer.
    call.result(call.data["api_return"].with("star_progress", Json::object(progress)));
}

void light(Call& call) {
    const Json room = call.rowNamedBy("sroom_type", call.table("facesconfig"));
    require(isStarRoomOpen(call.account, room), "That star room is still closed.");
    const std::string id = call.text("relation_id");
    // The constellation must belong to the room named in the request. Otherwise a closed room's
    // constellation could be lit through an open one, and the size comparison below would no
    // longer mean that the room is complete.
    require(std::ranges::count(room["faces"].items(), Json(id)) > 0, "That constellation stands elsewhere.");
    auto& lit = call.account.state<StarSigns>().faces[call.text("sroom_type")];
    // The insertion is itself the test: it reports false for one already lit, so nothing is paid
    // twice for the same constellation.
    require(lit.insert(id).second, "It shines already.");
    // Takes one piece for each entry in the list, so a piece that is listed twice costs two.
    for (const Json& piece : call.table("starfaceconfig").need(id)["stars"].items()) call.pay(piece.toText(), 1);
    call.deed("star_light");
    // Only ids from this room's list get in, and none twice, so equal sizes mean that the last one
    // has just been lit.
    if (lit.size() == room["faces"].size())
        call.announce({call.account.property.username + "|yellow", " has lit every constellation of the ",
                       room["name"].toText() + "|green", "!"});
}

// A piece belongs to the room named by its get_way. Both buying and breaking go through here, so
// neither is possible while that room is closed.
Json pieceNamedBy(Call& call) {
    const Json piece = call.rowNamedBy("star_id", call.table("starconfig"));
    require(isStarRoomOpen(call.account, call.table("facesconfig")[piece["get_way"].toText()]),
            "That star room is still closed.");
    return piece;
}

void buyPiece(Call& call) {
    const Json piece = pieceNamedBy(call);
    const int64_t price = piece["cost_soul"].toInt();
    // A price of 0 marks a piece that isn't sold; without this check it would be given away for
    // nothing.
    require(price > 0, "That star can't be had for souls.");
    call.pay("soul", price);
    call.award({{call.text("star_id"), 1}});
}

void breakPieces(Call& call) {
    const Json piece = pieceNamedBy(call);
    const int64_t count = call.count("num", 1, INT32_MAX);
    call.pay(call.text("star_id"), count);
    // Breaking 4 pieces that provide 15 each gives 60 souls. The count is 64 bits wide, so the
    // product doesn't overflow an int.
    call.award({{"soul", count * piece["provide_ssoul"].toInt()}});
}

// The last constellation of each room is left to be lit.
void fillStars(Account& account, const Content& content) {
    for (const auto& [id, room] : content.table("facesconfig").members())
        for (size_t i = 0; i + 1 < room["faces"].size(); ++i) {
            account.state<StarSigns>().faces[id].insert(room["faces"][i].toText());
            // Each one is recorded as light does it, so whatever counts that deed sees the same as
            // if the player had lit them.
            account.deed("star_light");
        }
}

}  // namespace

Json featuredStars(const Account& account, const Content& content) {
    const Json days = content.own("stars").need("featured");
    // The list repeats without end: with 7 entries, day 15 shows the one at index 1. It must hold
    // at least one entry, since the remainder is taken by its size.
    return days[size_t(account.day) % days.size()];
}

bool isStarRoomOpen(const Account& account, const Json& room) {
    if (!hasFeature(account, StarSignRules::guideNumber)) return false;
    // Constellations of all rooms are added together, so a need of 4 is met by 3 in one room and 1
    // in another. Lighting in an early room is thus what opens later ones.
    int64_t lit = 0;
    for (const auto& [id, relations] : account.state<StarSigns>().faces) lit += int64_t(relations.size());
    return account.property.lv >= room["need"]["lv"].toInt() && lit >= room["need"]["has_relations"].toInt();
}

void addStarSigns(Routes& routes) {
    routes.blocks["star"] = starBlock;
    routes.on(Req::StarStarInfo, [](Call& call) { call.reply("star", starBlock(call.account, call.world.content)); });
    routes.on(Req::StarCallFace, light);
    routes.on(Req::StarMakeStar, buyPiece);
    routes.on(Req::StarMakeSoul, breakPieces);
    // A second handler for requests that already have one above. It is registered after them
    // because it adds the progress to the answer they leave.
    for (const Request request : {Req::StarStarInfo, Req::StarCallFace}) routes.on(request, tellProgress);
    routes.asTimePasses(regrow);
    routes.whenFull(fillStars);
}
