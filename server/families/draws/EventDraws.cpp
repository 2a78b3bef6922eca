// The weapon draw, and the featured draw: a hero for each week, with points, boxes and a ranking of the area, whose
// winners are sent their awards.

#include <algorithm>

#include "rules/Calendar.h"
#include "rules/trade/Draws.h"
#include "server/Routes.h"
#include "server/families/draws/Pools.h"
#include "server/families/events/Wins.h"
#include "server/families/player/Mailbox.h"
#include "server/families/social/Boards.h"

namespace {

constexpr char freeWeaponDraws[] = "free_weapon_draws";

// Counts draws, not requests: a ten adds 10. It goes to drawTimes as the number made before.
struct WeaponDraws {
    SAVED_AS("weapon_draws")
    int64_t made = 0;
    RECORD(made)
};

// Belongs to the area and not to an account, so all its players share one board. A week of 0 means
// that none has begun; the first request for the featured draw sets it.
struct FeaturedWeek {
    SAVED_AS("featured_draw")
    struct Entrant {
        std::string uid;
        int64_t points = 0;
        // The ids of the boxes already opened, which are also the points they ask for.
        std::set<std::string> boxes{};
        RECORD(uid, points, boxes)
    };

    int64_t week = 0;
    std::vector<Entrant> entrants;  // real players: the best first; of equals, who got there first
    std::map<std::string, std::vector<int>> unpaidRanks;  // by uid, only in older saves
    RECORD(week, entrants, unpaidRanks)
};

constexpr int64_t daysOfWeek = 7;  // it begins on a Thursday, as the event does

constexpr int64_t weekOf(int64_t moment) {
    // Day 15 gives week 2, which runs from day 14 to day 20. Multiplying a week by daysOfWeek
    // gives its first day back, and both the ranking and the end of the week rely on that.
    return Calendar::dayOf(moment) / daysOfWeek;
}

// By the points that they ask for.
Offers boxesFor(const FeaturedWeek::Entrant& entrant, const Json& rules) {
    // The milestones follow from the points alone; which of them were opened is known only to the
    // entrant and is filled in afterwards.
    Offers boxes = milestonesOf(rules["boxes"], entrant.points);
    for (Offer& box : boxes) box.claimed = entrant.boxes.contains(box.id);
    return boxes;
}

bool asksForTen(const Call& call) {
    // A request without the field is refused rather than taken for a single draw, since the two
    // differ in price.
    require(call.fields["is_ten"].exists(), "Draw once or ten times.");
    return call.fields["is_ten"].toBool();
}

bool hasFreeWeaponDraw(const Account& account, const Content& content) {
    return account.property.lv >= content.table("mainconfig")["weapon_gacha_open"].toInt() &&
           !account.today.contains(freeWeaponDraws);
}

void weaponInfo(Call& call) {
    const Json rules = call.own("draws").need("weapon");
    call.result({{"weapon_gacha_info",
                  {{"is_free", hasFreeWeaponDraw(call.account, call.content())},
                   {"single_cost", rules["single_cost"]},
                   {"ten_cost", rules["ten_cost"]},
                   {"can_get", toJson(candidatesOf(call.content(), rules["shown"]))}}}});
}

void weaponDraw(Call& call) {
    // hasFreeWeaponDraw is false both for a low level and for a free draw already used, so the
    // level needs a check of its own. Otherwise a player below it could still pay.
    require(call.account.property.lv >= call.table("mainconfig")["weapon_gacha_open"].toInt(),
            "Your level is too low for this draw.");
    const Json rules = call.own("draws").need("weapon");
    const bool ten = asksForTen(call);
    // A single draw uses the free one first, then an order, then diamonds. A ten never uses the
    // free one and takes one order of its own kind.
    if (!ten && hasFreeWeaponDraw(call.account, call.content()))
        call.useDaily(freeWeaponDraws, 1);
    else if (call.account.countOf(Draws::forgeOrder(ten)) > 0)
        call.pay(Draws::forgeOrder(ten), 1);
    else
        call.pay("coin", rules[ten ? "ten_cost" : "single_cost"].needInt());

    const int64_t count = ten ? 10 : 1;
    int64_t& made = call.account.state<WeaponDraws>().made;
    // The exchange hands over the old count and stores the new one: with 37 made, a ten passes 37
    // and saves 47.
    drawTimes(call, rules, count, std::exchange(made, made + count));
    call.account.amountOf("7_item") += Draws::oreOfAWeaponDraw * count;
    call.deed("weapon_draw", count);
    // Told last, so that is_free already reflects the draw just made.
    weaponInfo(call);
}

// The featured draw as one request finds it.
class Featured {
public:
    // board_ refers to the area's own state, so what the methods change there is changed for
    // everyone.
    explicit Featured(Call& call) : call_(call), board_(call.area().state<FeaturedWeek>()) {
        if (board_.week == 0) board_.week = weekOf(call.now);
    }

    // The order matters: ranks and boxes are worked out from the entrants and the old week, so
    // both must be mailed before the board is cleared and the week moves on.
    void endWeek() {
        const std::vector<Ranked> all = ranking();
        // Mails as many places as there are awards or players, whichever is fewer. Index 0 is rank
        // 1.
        for (size_t i = 0; i < std::min(all.size(), rules_["ranks"].size()); ++i) mailRank(all[i].uid, i + 1);
        // Taking the list out of the board while reading it leaves it empty, so these old ranks
        // are paid once.
        for (const auto& [uid, ranks] : std::exchange(board_.unpaidRanks, {}))
            for (const int rank : ranks) mailRank(uid, size_t(rank));
        // Every entrant is looked at here, ranked or not, so boxes that were earned but not opened
        // are not lost.
        for (const FeaturedWeek::Entrant& entrant : board_.entrants)
            mailUnclaimed(call_, entrant.uid, "featured draw/boxes", "the Featured Draw",
                          unclaimed(boxesFor(entrant, rules_)));
        board_.entrants.clear();
        // Taken from the present moment instead of adding 1, so an area that was idle for several
        // weeks goes straight to the current one.
        board_.week = weekOf(call_.now);
    }

    // The request for information changes nothing; featured calls tell after it as after the other
    // actions.
    void look() {}

    void draw() {
        // On Thursdays the next one comes.
        const Json shown = call_.fields["current_card"];
        require(!shown.exists() || shown == hero(), "Another hero is featured now, my lord.");
        const bool ten = asksForTen(call_);
        if (!ten && call_.account.countOf("gachaToken") > 0)
            call_.pay("gachaToken", 1);
        else
            call_.pay("coin", rules_[ten ? "ten_cost" : "single_cost"].needInt());

        // A new entrant starts at the end with no points. Adding and sorting move the entrants in
        // memory, so me() is asked again each time instead of keeping its pointer.
        if (!me()) board_.entrants.push_back({call_.account.uid});
        const int64_t count = ten ? 10 : 1, each = rules_["points"].needInt();
        // Points grow by a fixed amount for each draw, so dividing gives the draws made this week:
        // 130 points at 10 each are 13. With each new week this count starts again from 0.
        drawTimes(call_, rules_.with("pool", withHero(rules_["pool"])).with("sure", withHero(rules_["sure"])), count,
                  me()->points / each);
        me()->points += count * each;
        // The sort must be stable: a player who draws level with others stood below them and stays
        // there, which keeps the earlier one ahead.
        std::ranges::stable_sort(board_.entrants, std::greater{}, &FeaturedWeek::Entrant::points);
        call_.deed("hero_draw", count);
    }

    void claim() {
        const Json award = call_.rowNamedBy("jifen_id", rules_["boxes"]);
        // A box's id is the number of points it asks for. Someone who has not drawn this week has
        // no entry, so me() is tested before it is used.
        require(me() && me()->points >= call_.fields["jifen_id"].toInt(), "You have too few points for that box.");
        // Checks and marks in one step, as insert reports false for an id that is already there.
        // It follows the points check, so that a box out of reach is not marked.
        require(me()->boxes.insert(call_.text("jifen_id")).second, "You have opened that box.");
        call_.award(award);
    }

    void tell() {
        const FeaturedWeek::Entrant* mine = me();
        std::vector<Json> boxes;
        for (const auto& [points, award] : rules_["boxes"].members())
            boxes.push_back({{"jifen_id", Json(points).toInt()},
                             {"has_got", mine && mine->boxes.contains(points)},
                             {"can_get", mine && mine->points >= Json(points).toInt()},
                             {"award", award}});
        const std::vector<Ranked> all = ranking();
        // The position counts made-up players too. Without an entry of one's own the search may
        // run to the end, so the rank is then told as -1.
        const auto place = std::ranges::find(all, call_.account.uid, &Ranked::uid) - all.begin();
        const Json standing{{"rank", mine ? place + 1 : -1}, {"jifen", mine ? mine->points : 0}};
        call_.reply("limit_gacha_info", {{"current_card", hero()},
                                         {"single_cost", rules_["single_cost"]},
                                         {"ten_cost", rules_["ten_cost"]},
                                         {"me_info", standing},
                                         {"limit_gacha_top", top(all)},
                                         {"award_top_6", rules_["bands"]},
                                         {"award_top_30", rules_["ranks"]},
                                         {"jifen_award", Json::array(boxes)}});
    }

private:
    void mailRank(const std::string& uid, size_t rank) {
        // The rank and a full stop are added to the letter's text, so the text in the rules has to
        // lead up to a number.
        const Json letter = rules_.need("mail");
        call_.mail(uid, {.cause = "featured draw/" + std::to_string(rank),
                         .title = letter.need("title").needText(),
                         .from = letter.need("from").needText(),
                         .text = letter.need("text").needText() + std::to_string(rank) + ".",
                         .award = rules_["ranks"][std::to_string(rank)],
                         .fireworks = rank == 1});
    }

    // Null until the player's first draw of the week. The pointer holds only until entrants are
    // added, sorted or cleared.
    FeaturedWeek::Entrant* me() {
        const auto found = std::ranges::find(board_.entrants, call_.account.uid, &FeaturedWeek::Entrant::uid);
        return found == board_.entrants.end() ? nullptr : &*found;
    }

    // Made-up players take part. Of equals, the real ones come first.
    std::vector<Ranked> ranking() const {
        std::vector<Ranked> all;
        for (const FeaturedWeek::Entrant& entrant : board_.entrants) all.push_back({entrant.uid, entrant.points});
        const Json others = rules_.need("others"), draws = others.need("draws");
        const Habit habit{.name = "featured_draw",
                          .aDay = others.need("visits").toReal(),
                          .lowestLv = int(others.need("from_lv").needInt())};
        // For week 2 this spans days 14 to 20. Doings are taken up to now but at most to the
        // week's last moment, so a late endWeek does not count those of the next week.
        const int64_t start = Calendar::startOf(board_.week * daysOfWeek), end = start + daysOfWeek * Calendar::day;
        Amounts points;
        for (const Doing& doing : allDoings(call_, habit, start, std::min(call_.now, end - 1)))
            points[doing.uid] += draws[size_t(doing.seed % draws.size())].needInt() * rules_["points"].needInt();
        for (const auto& [uid, earned] : points) all.push_back({uid, earned});
        // Real players were added first, and a stable sort keeps them ahead at equal points.
        std::ranges::stable_sort(all, std::greater{}, &Ranked::value);
        return all;
    }

    // The heroes take turns by week: with three of them, week 5 gives index 2, the third. The list
    // must not be empty.
    std::string hero() const { return rules_["heroes"][size_t(board_.week) % rules_["heroes"].size()].toText(); }

    // A lot that has a "hero" in place of ids is the featured hero with that ending.
    Json withHero(const Json& pool) const {
        std::vector<Json> lots = pool.items();
        // With "h7" featured, a lot whose "hero" is "_patch" is given "of" with the single id
        // "h7_patch". Other lots stay as they are.
        for (Json& lot : lots)
            if (lot["hero"].exists()) lot = lot.with("of", Json::array({hero() + lot["hero"].toText()}));
        return Json::array(lots);
    }

    Json top(const std::vector<Ranked>& all) const {
        constexpr size_t listed = 30;
        std::vector<Json> rows;
        for (const Ranked& ranked : all) {
            // The limit counts rows written, so a player who is not found does not use up one of
            // the thirty.
            if (rows.size() == listed) break;
            const Account* player = People::find(call_, ranked.uid);
            if (!player) continue;
            const Property& property = player->property;
            rows.push_back({{"username", property.username},
                            {"lv", property.lv},
                            {"avatar_info", toJson(property.avatar_info)},
                            {"score", ranked.value}});
        }
        return Json::array(rows);
    }

    Call& call_;
    FeaturedWeek& board_;
    // Members are initialised in the order of their declaration, so call_ has to stand above this
    // one.
    const Json rules_ = call_.own("draws").need("featured");
};

// Reads the board without a Call, for the red point, and so never begins a week.
bool hasBox(const Account& account, const Content& content, const Area& area) {
    const std::vector<FeaturedWeek::Entrant>& entrants = area.state<FeaturedWeek>().entrants;
    const auto mine = std::ranges::find(entrants, account.uid, &FeaturedWeek::Entrant::uid);
    return mine != entrants.end() &&
           std::ranges::any_of(boxesFor(*mine, content.own("draws").need("featured")), &Offer::due);
}

// Turns a method into a handler: each request gets its own Featured, acts, and then tells the
// state that results.
Routes::Handler featured(void (Featured::*act)()) {
    return [act](Call& call) {
        Featured draw(call);
        (draw.*act)();
        draw.tell();
    };
}

}  // namespace

void addEventDraws(Routes& routes) {
    routes.on(Req::WeaponGachaInfo, weaponInfo);
    routes.on(Req::WeaponGacha, weaponDraw);
    routes.redPoints["weapon_gacha"] = hasFreeWeaponDraw;

    routes.on(Req::gachaLimitGachaInfo, featured(&Featured::look));
    routes.on(Req::gachaLimitGacha, featured(&Featured::draw));
    routes.on(Req::gachaGetjifenAward, featured(&Featured::claim));
    routes.areaWhenDue(
        [](const Area& area, int64_t) {
            // Due at the start of the following week: week 2 ends when day 21 begins. While no
            // week has begun there is nothing to end.
            const int64_t week = area.state<FeaturedWeek>().week;
            return week > 0 ? std::optional(Calendar::startOf((week + 1) * daysOfWeek)) : std::nullopt;
        },
        [](Call& call) { Featured(call).endWeek(); });
    routes.redPoints["limit_gacha"] = [](const Account& account, const Content& content, const Area& area) {
        return account.countOf("gachaToken") > 0 || hasBox(account, content, area);
    };
}
