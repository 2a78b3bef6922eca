// The star signs: pieces, lit constellations, and each day's bosses.

#include "server/families/heroes/StarSigns.h"

#include "server/Routes.h"

namespace {

// Every piece is listed, also with 0: the client keeps the count of one that is left out.
Json pieceCounts(const Account& account, const Json& pieces) {
    Amounts counts;
    for (const auto& [id, row] : pieces.members()) counts[id] = account.countOf(id);
    return toJson(counts);
}

Json bonusByRoom(const StarSigns& signs, const Json& relations) {
    std::map<std::string, Amounts> bonus;
    for (const auto& [room, lit] : signs.faces)
        for (const std::string& relation : lit)
            for (const auto& [stat, amount] : relations[relation]["provide"].members())
                bonus[room][stat] += amount.toInt();
    return toJson(bonus);
}

// The heroes of a room's pieces take turns as its boss, and each drops its own piece and the next two.
Json bosses(const Account& account, const Content& content) {
    std::map<std::string, std::vector<Json>> piecesByRoom;
    for (const Json& piece : content.table("starconfig").items())
        piecesByRoom[piece["get_way"].toText()].push_back(piece);

    std::vector<Json::Member> byRoom;
    for (const auto& [room, pieces] : piecesByRoom) {
        const auto piece = [&, &pieces = pieces](int64_t ahead) {
            return pieces[size_t(account.day + ahead) % pieces.size()];
        };
        const int64_t stage = piece(0)["stage"].toInt();
        byRoom.push_back(
            {room,
             {{"rub", stage >= 4 ? "hard" : "easy"},
              {"stage", stage},
              {"boss_info", {{"card_id", piece(0)["card_id"]}}},
              {"boss_drop", Json::array({piece(0)["star_id"], piece(1)["star_id"], piece(2)["star_id"]})}}});
    }
    return Json::object(byRoom);
}

Regrowth starStamina(const Account& account, const Content& content) {
    return Regrowth::ofStarStamina(content.table("mainconfig"), account.property.lv);
}

void regrow(const TimePassed& passed) {
    const auto& [account, content, since, now] = passed;
    StarSigns& signs = account.state<StarSigns>();
    growBack(account.amountOf("StarStamina"), signs.refresh_time, now, starStamina(account, content));
    const Json limits = content.own("stars").need("limits");
    growBack(signs.left_star_cnt, signs.refresh_left_star_cnt_time, now,
             {limits["star_cnt_period"].toInt(), limits["max_star_cnt"].toInt()});
}

// At a cap the time of the last step follows the clock, and would put the block into every reply.
StarSigns withoutIdleTimes(const Account& account, const Content& content) {
    StarSigns signs = account.state<StarSigns>();
    if (account.countOf("StarStamina") >= starStamina(account, content).cap) signs.refresh_time = 0;
    if (signs.left_star_cnt >= content.own("stars")["limits"]["max_star_cnt"].toInt())
        signs.refresh_left_star_cnt_time = 0;
    return signs;
}

Json starBlock(const Account& account, const Content& content) {
    const Json rules = content.own("stars");
    const Json featured = rules.need("featured");
    const Json today = featured[size_t(account.day) % featured.size()];
    const Json info = toJson(withoutIdleTimes(account, content))
                          .with(rules.need("limits"))
                          .with(today)
                          .with({{"stars", pieceCounts(account, content.table("starconfig"))},
                                 {"s_stamina", account.countOf("StarStamina")},
                                 {"souls", account.countOf("soul")},
                                 {"buy_star_cnt", amountIn(account.today, "buy_star_cnt")},
                                 {"refresh_boss_times", amountIn(account.today, "refresh_boss_times")}});
    return {{"star_info", info},
            {"star_attr", bonusByRoom(account.state<StarSigns>(), content.table("starfaceconfig"))},
            {"boss", bosses(account, content)}};
}

// The last constellation of each room is left to be lit.
void fillStars(Account& account, const Content& content) {
    for (const auto& [id, room] : content.table("facesconfig").members())
        for (size_t i = 0; i + 1 < room["faces"].size(); ++i)
            account.state<StarSigns>().faces[id].insert(room["faces"][i].toText());
}

}  // namespace

void addStarSigns(Routes& routes) {
    routes.blocks["star"] = starBlock;
    routes.on(Req::StarStarInfo, [](Call& call) { call.reply("star", starBlock(call.account, call.world.content)); });
    routes.asTimePasses(regrow);
    routes.whenFull(fillStars);
}
