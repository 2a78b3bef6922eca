// The bosses of the star rooms. They are beaten without a battle.

#include "rules/heroes/StarSignRules.h"
#include "server/Events.h"
#include "server/Routes.h"
#include "server/families/battles/Campaign.h"
#include "server/families/heroes/StarSigns.h"

namespace {

Json rulesOf(const Content& content) {
    return content.own("stars");
}

// The room's row is checked before its id is handed on, so the callers can use the id as a key
// without testing it again.
std::string openRoomNamedBy(Call& call) {
    require(isStarRoomOpen(call.account, call.rowNamedBy("sroom_type", call.table("facesconfig"))),
            "That star room is still closed.");
    return call.text("sroom_type");
}

int64_t soulsOf(const Call& call, const std::string& room, const StarSignBoss& boss) {
    const Json rules = rulesOf(call.content());
    const Json featured = featuredStars(call.account, call.content())["today_card_up"];
    // Shares are whole multiples of the base: one, a second for an angry boss, and more if the
    // boss is featured today. With 50 souls, a room percentage of 120 and 3 shares, that is 50 *
    // 120 * 3 / 100 = 180. Dividing last loses at most one fraction.
    int64_t shares = boss.angry ? 2 : 1;
    for (size_t place = 0; place < featured.size(); ++place)
        if (featured[place].toText() == boss.cardId) shares += StarSignRules::bonusOf(int(place));
    return rules["ranks"][boss.rank]["souls"].needInt() * rules["souls_percent"][room].toInt(100) * shares / 100;
}

Amounts dropsOf(Call& call, const StarSignBoss& boss) {
    const Json rules = rulesOf(call.content()), rank = rules["ranks"][boss.rank];
    Amounts drops{{StarSignRules::essence, rank["essence"].needInt()}};
    for (const std::string& piece : boss.pieces) {
        // Each piece carried is drawn for separately. A stage chance of 40 and a luck of 1.5 give
        // 40 * 1.5 / 100 = 0.6. These draws come from the world's random source, not from the
        // seeded dice that make the boss, so a rematch can drop something else.
        const double percent = rules["chances"][call.table("starconfig")[piece]["stage"].toText()].toReal();
        if (call.world.random.chance(percent * rank["luck"].needReal() / 100)) ++drops[piece];
    }
    return drops;
}

void beat(Call& call, const std::string& room, int64_t number) {
    StarSigns& signs = call.account.state<StarSigns>();
    require(signs.left_star_cnt > 0, "You have no star fights left.");
    --signs.left_star_cnt;

    const Json rules = rulesOf(call.content());
    const StarSignBoss boss = StarSignBoss::of(call.account, call.content(), room, number);
    Amounts drops = dropsOf(call, boss);
    // The first win ever has its pieces set to fixed counts, whatever the draws gave. This has to
    // be asked before the deed is recorded below, or no win would count as the first.
    if (amountIn(call.account.deeds.total, "star_boss") == 0)
        for (const auto& [piece, count] : rules["first_win"].members()) drops[piece] = count.toInt();
    // The event's factor applies to drops and souls alike, first-win pieces included.
    const int64_t factor = Events::factorOf(call, "star"), souls = soulsOf(call, room, boss) * factor;
    for (auto& [stuffId, count] : drops) count *= factor;
    call.account.give(toJson(drops).with("soul", souls), call.content());
    call.deed("star_boss");

    // A rematch is offered against an angry boss as long as a price is left. By now end has
    // already set or raised repeats, so it points at the price of the next rematch.
    const bool again = boss.angry && size_t(signs.repeats) < rules["again"].size();
    call.result({{"drop", toJson(drops)},
                 {"soul", souls},
                 {"need_user_again", again},
                 {"need_coin", again ? rules["again"][size_t(signs.repeats)] : Json(0)},
                 {"sroom_type", room}});
}

// The next boss comes, and the beaten one can be fought again until another has been beaten or sent away.
void end(Call& call) {
    const std::string room = openRoomNamedBy(call);
    require(call.count("res", 0, 1) == 1, "Nobody has been beaten.");
    StarSigns& signs = call.account.state<StarSigns>();
    if (!call.fields["fight_again"].toBool()) {
        signs.beaten_room = room;
        signs.repeats = 0;
        // The number passed is the count before the increment: with 4 gone, boss 4 is fought and
        // the count becomes 5, which brings up the next one. A rematch finds him again as 5 - 1 =
        // 4.
        return beat(call, room, signs.bosses_gone[room]++);
    }
    const int64_t number = amountIn(signs.bosses_gone, room) - 1;
    const Json prices = rulesOf(call.content())["again"];
    // The room is compared first. beaten_room is set together with a rise of that room's count, so
    // once it matches, the number is at least 0.
    require(signs.beaten_room == room && size_t(signs.repeats) < prices.size() &&
                StarSignBoss::of(call.account, call.content(), room, number).angry,
            "He is gone.");
    // Pays the price at the current place and then moves on, so a second rematch reads the second
    // price.
    call.pay("coin", prices[size_t(signs.repeats++)].needInt());
    beat(call, room, number);
}

void sendAway(Call& call) {
    const std::string room = openRoomNamedBy(call);
    const Json limits = rulesOf(call.content())["limits"];
    // The daily counter has practically no limit of its own; once it reaches total_times, sending
    // a boss away costs coins instead of being refused.
    if (call.useDaily("refresh_boss_times", INT32_MAX) >= limits["total_times"].toInt())
        call.pay("coin", limits["refresh_boss_coin"].needInt());
    StarSigns& signs = call.account.state<StarSigns>();
    ++signs.bosses_gone[room];
    // A rematch looks for the boss just before the current count, which is now the one sent away
    // and not the one beaten. Clearing the room closes that path.
    signs.beaten_room.clear();
}

void buyFight(Call& call) {
    requireFeature(call.account, StarSignRules::guideNumber, call.content());
    const Json limits = rulesOf(call.content())["limits"];
    call.useDaily("buy_star_cnt", limits["max_buy_star_cnt"].needInt());
    call.pay("coin", limits["buy_star_cnt_cost"].needInt());
    ++call.account.state<StarSigns>().left_star_cnt;
}

}  // namespace

// The very first is the one who brings the first constellation.
StarSignBoss StarSignBoss::of(const Account& account, const Content& content, const std::string& room, int64_t number) {
    std::vector<Json> pieces;
    for (const Json& piece : content.table("starconfig").items())
        if (piece["get_way"].toText() == room) pieces.push_back(piece);
    const Json rules = rulesOf(content);
    StarSignBoss boss;
    if (pieces.empty()) return boss;
    // Boss 0 of the room whose first piece is listed in first_win carries exactly those pieces. He
    // returns before any dice are thrown, so his rank and temper are the defaults.
    if (const Json first = rules["first_win"]; number == 0 && first[pieces[0]["star_id"].toText()].exists()) {
        boss.cardId = pieces[0]["card_id"].toText();
        for (const auto& [piece, count] : first.members()) boss.pieces.push_back(piece);
        return boss;
    }

    // Nothing about a boss is stored: the same account, room and number give the same seed, so the
    // list, the fight and the rematch all meet the same one. Account 7, boss 2 and a room whose
    // first character has code 49 give 7000021 + 202 + 49 = 7000272. Adding or reordering throws
    // below would change the bosses players already see.
    Random dice(uint64_t(Json(account.uid).toInt()) * 1'000'003 + uint64_t(number) * 101 + uint64_t(room.front()));
    dice.shuffle(pieces);
    // Fewer pieces than "carried" are taken as they are. "carried" must be at least 1, since the
    // first piece left after the shuffle names the card.
    pieces.resize(std::min(pieces.size(), size_t(rules["carried"].needInt())));
    boss.cardId = pieces[0]["card_id"].toText();
    for (const Json& piece : pieces) boss.pieces.push_back(piece["star_id"].toText());
    int64_t lot = 0;
    for (const Json& rank : rules["ranks"].items()) lot += rank["weight"].needInt();
    // Ranks are drawn by weight: the lot is reduced by each weight until it is used up. With
    // weights 5, 3 and 2, lots 1 to 5 stop at the first rank, 6 to 8 at the second, 9 and 10 at
    // the third.
    lot = dice.between(1, lot);
    while ((lot -= rules["ranks"][boss.rank]["weight"].needInt()) > 0) ++boss.rank;
    boss.angry = dice.chance(rules["angry_percent"].needReal() / 100);
    return boss;
}

void addStarBosses(Routes& routes) {
    routes.on(Req::StarDungeonEnd, end);
    routes.on(Req::StarRefreshBoss, sendAway);
    routes.on(Req::StarBuyStarCnt, buyFight);
}
