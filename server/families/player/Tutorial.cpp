// The tutorial from its first step on: what ends each step, and what the player is handed so that he can take it.

#include <algorithm>

#include "rules/StuffId.h"
#include "rules/heroes/HeroGrowth.h"
#include "server/Routes.h"
#include "server/families/battles/Campaign.h"
#include "server/families/heroes/Army.h"
#include "server/families/heroes/Temple.h"
#include "server/families/leader/Leader.h"

namespace {

constexpr char firstHero[] = "21_card", secondHero[] = "20_card";

using Test = std::function<bool(const Account&)>;

// A single star is enough; a room without stars counts as not won.
bool hasWon(const Account& account, std::string_view room) {
    return account.state<Campaign>().starsOf(room) > 0;
}

// A step ends with the request that it teaches, when its room is won, or as soon as there is nothing left to teach.
struct Lesson {
    // The steps must rise through the list, because `moveOn` searches it by halves. Gaps are
    // allowed.
    int step;
    std::string_view room{};
    std::optional<Request> teaches{};
    Test isDone{};
    std::function<void(Account&, const Content&)> prepare{};  // as it begins

    // A room, where there is one, decides alone. A lesson with neither room nor test is never over
    // by itself: only the request it teaches ends it.
    bool isOver(const Account& account) const {
        return room.empty() ? isDone && isDone(account) : hasWon(account, room);
    }
};

// The id is captured by value, because the test lives on in the static list of lessons.
Test owns(std::string cid) {
    return [=](const Account& account) { return account.state<Army>().heroes.contains(cid); };
}

Test openedChests(size_t count) {
    return [=](const Account& account) { return account.state<Campaign>().openedChests.size() >= count; };
}

// Without the hero this gives a default one, so the tests can read level and stage without looking
// first.
Army::Hero pupilOf(const Account& account) {
    const auto& heroes = account.state<Army>().heroes;
    const auto found = heroes.find(firstHero);
    return found == heroes.end() ? Army::Hero{} : found->second;
}

// Raises an amount to `count` but never lowers it: with a count of 5, 3 becomes 5 and 8 stays 8.
// Handing out the same thing twice therefore adds nothing.
void topUp(Account& account, std::string_view stuffId, int64_t count) {
    account.amountOf(stuffId) = std::max(account.countOf(stuffId), count);
}

void handOutTea(Account& account, const Content&) {
    topUp(account, HeroGrowth::expItems[0].id, 1);
}

// The second hero is made from shards and gold, so both are topped up to what his row in
// `cardconfig` asks for.
void handOutShards(Account& account, const Content& content) {
    const Json row = content.table("cardconfig").need(secondHero);
    topUp(account, std::string(secondHero) + "_patch", row["card_patch"].toInt());
    topUp(account, "gold", row["patch_gold"].toInt());
}

// Gives the first hero what stage 2 costs, and then the experience for the level it requires.
void fitForTheNextStage(Account& account, const Content& content) {
    const Json stage = content.table("cardstageconfig").need("2");
    for (const StuffCount& cost : readAwardMap(stage["cost"]))
        topUp(account, HeroGrowth::stuffIdOf(cost.id, firstHero), cost.num);
    const Json curve =
        content.table("cardlvtypeconfig")[content.table("cardconfig")[firstHero]["card_lv_type"].toText()];
    // Only the difference is given: if the level takes 500 and the hero has 420, he gains 80. A
    // hero who isn't owned reads as a default one, so ownership is checked again before anything
    // is given.
    const int64_t lacking = curve[stage["need_card_lv"].toText()]["exp"].toInt() - pupilOf(account).exp;
    if (lacking > 0 && owns(firstHero)(account))
        account.state<Army>().gainExp(firstHero, lacking, account.property.lv, content);
}

const std::vector<Lesson>& lessons() {
    // One filled place in the deck is enough. An empty deck counts as wearing nothing, because
    // `all_of` is true for an empty range.
    const Test wearsAPiece = [](const Account& account) {
        return !std::ranges::all_of(account.state<Leader>().deck, &std::string::empty);
    };
    // A hero who has reached the leader's level has nothing to gain from tea, so step 7 also ends
    // without its request.
    const Test cannotRise = [](const Account& account) { return pupilOf(account).lv >= account.property.lv; };
    const Test hasAStage = [](const Account& account) { return pupilOf(account).stage > 1; };
    // Built once, and in the order of the steps. There is no step 13; a player who stood there
    // would go on at 14.
    static const std::vector<Lesson> all{{.step = 1, .room = "1_1"},
                                         {.step = 2, .isDone = owns(firstHero)},
                                         {.step = 3, .room = "1_2"},
                                         {.step = 4, .isDone = wearsAPiece},
                                         {.step = 5, .room = "1_3"},
                                         {.step = 6, .room = "1_4"},
                                         {7, {}, Req::CardEatItem, cannotRise, handOutTea},
                                         {.step = 8, .room = "1_5"},
                                         {.step = 9, .isDone = owns(secondHero), .prepare = handOutShards},
                                         {.step = 10, .room = "1_6", .prepare = sendTheFirstGod},
                                         {.step = 11, .isDone = openedChests(1)},
                                         {.step = 12, .isDone = openedChests(2)},
                                         {.step = 14, .isDone = hasAStage, .prepare = fitForTheNextStage},
                                         {.step = 15, .room = "2_1"},
                                         {.step = 16, .teaches = Req::GodStart}};  // a lost trial reports nothing
    return all;
}

int64_t staminaOfABattle(const Call& call) {
    return call.table("roomsconfig")["1_1"]["stamina"].toInt();
}

// Nobody waits for stamina in the tutorial: a room of its lessons that isn't won yet can always be tried again.
void allowAnotherTry(Call& call) {
    const std::string room = call.text("room_id");
    // Only rooms that belong to a lesson and aren't won yet are helped; other battles cost stamina
    // as usual.
    if (call.account.property.newbie && !hasWon(call.account, room) &&
        std::ranges::count(lessons(), room, &Lesson::room) > 0)
        topUp(call.account, "stamina", staminaOfABattle(call));
}

// Finds the player's lesson, passes all that are over, and prepares the one where it stops. With
// 1_1 won and the first hero already owned, step 1 leads straight to step 3.
void moveOn(Call& call, Request request) {
    Account& account = call.account;
    Property& property = account.property;
    // Step 0 is ended by the creation of the leader, not by any lesson here.
    if (!property.newbie || property.newbie_step == 0) return;
    auto lesson = std::ranges::lower_bound(lessons(), property.newbie_step, {}, &Lesson::step);
    // The request ends at most this one lesson; those after it must be over by their own room or
    // test. A lesson that teaches nothing never equals a request.
    if (lesson != lessons().end() && lesson->teaches == request) ++lesson;
    while (lesson != lessons().end() && lesson->isOver(account)) ++lesson;

    property.newbie = lesson != lessons().end();
    const int step = property.newbie ? lesson->step : Property::pastTheTutorial;
    // Stores the step and compares it with the old one. Without this return, every listed request
    // would fill the stamina up again.
    if (std::exchange(property.newbie_step, step) == step) return;
    topUp(account, "stamina", staminaOfABattle(call));
    // Lessons that were skipped are not prepared, so their gifts are not handed out.
    if (property.newbie && lesson->prepare) lesson->prepare(account, call.content());
    if (property.next_guide_step > 0) startGuide(account, call.content());
}

}  // namespace

void addTutorial(Routes& routes) {
    routes.on(Req::DungeonStart, allowAnotherTry);
    // These are the requests after which a lesson can be over. A new lesson that ends with another
    // one needs it added here, or the player stays at that step until one of these comes.
    for (const Request request :
         {Req::DungeonEnd, Req::GachaCoinGacha, Req::LeaderUseLWeapon, Req::CardEatItem, Req::CardMakeCardsByPatch,
          Req::DungeonGetWorldAward, Req::CardStageUp, Req::GodStart})
        routes.on(request, [request](Call& call) { moveOn(call, request); });
}
