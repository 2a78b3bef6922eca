// What made-up players do for real ones, and to them: they befriend them, give and throw, return what they got, and
// give thanks. Each day's is planned at its start, and then falls due.

#include "server/families/social/Favours.h"

#include <algorithm>

#include "rules/Calendar.h"
#include "rules/social/Gifts.h"
#include "server/Routes.h"
#include "server/families/battles/Campaign.h"
#include "server/families/social/Friends.h"
#include "server/families/social/Gifts.h"
#include "server/people/People.h"

namespace {

// `give` in Gifts.cpp demands the same step of a real sender, so a real player gets a share of the
// daily gifts and eggs only once he can send his own.
constexpr int giftsGuide = 21;

// One queue for each area, in the order of planning and not of time. `planDay`, `planAnswer` and
// `planThanks` add to it, `nextDue` finds the earliest entry, and `doWhatIsDue` takes out what has
// come due.
struct Favours {
    SAVED_AS("favours")

    struct Favour {
        int64_t at = 0;
        // `from` is the made-up player and `to` the real one. `from` has to start with digits,
        // since `thank` turns it into a number.
        std::string from, to;
        int gift = 0;             // 0 for none
        // Used as the key into "thanks" of the gift rules, so each value needs a row there.
        std::string thanksFor{};  // a gift's number, or "fashion"; empty for nothing
        bool makesFriends = false;
        RECORD(at, from, to, gift, thanksFor, makesFriends)
    };

    std::vector<Favour> planned;
    RECORD(planned)
};

void plan(Call& call, const Favours::Favour& favour) {
    call.area().state<Favours>().planned.push_back(favour);
}

// Mostly the smallest.
int giftBy(Random& dice) {
    // A draw of 0.5 gives gift 1, 0.9 gives gift 2 and 0.99 the flower.
    const double luck = dice.real();
    return luck < 0.8 ? 1 : luck < 0.98 ? 2 : SocialGift::flower;
}

void thank(Call& call, const Favours::Favour& favour, const Account& from) {
    const Json texts = call.own("gifts").need("thanks")[favour.thanksFor];
    // Day and uid together choose the text, so one sender moves on to the next each day: on day
    // 20000 uid 7 with three texts gets 20007 % 3 = 0, and 1 the day after. The list of texts
    // mustn't be empty, or the remainder has no divisor.
    const auto number = uint64_t(Calendar::dayOf(call.now)) + std::stoul(favour.from);
    const std::string text = texts["texts"][size_t(number % texts["texts"].size())].toText();
    call.mail(favour.to, {.cause = "thanks/" + favour.from,
                          .title = texts["title"].toText(),
                          .from = from.property.username,
                          .text = text,
                          .award = texts["award"]});
}

// Writes the real player's side only. Both conditions are tested here and not at planning, because
// by now the two may be friends already or the list may be full; a second `welcome` would enter
// the uid twice.
void makeFriends(Call& call, const Favours::Favour& favour) {
    Friends& friends = call.player(favour.to).state<Friends>();
    if (!friends.has(favour.from) && friends.isOpenTo(favour.from)) friends.welcome(favour.from);
}

void doWhatIsDue(Call& call) {
    std::vector<Favours::Favour>& planned = call.area().state<Favours>().planned;
    const auto isDue = [&](const Favours::Favour& favour) { return favour.at <= call.now; };
    // The due ones leave the queue before any is done, so those that are skipped below are dropped
    // and not postponed. They are done in the order of planning.
    std::vector<Favours::Favour> due;
    std::ranges::copy_if(planned, std::back_inserter(due), isDue);
    std::erase_if(planned, isDue);
    for (const Favours::Favour& favour : due) {
        // Hours may lie between plan and deed: either of the two may be gone, or the receiver may
        // have blocked the giver since.
        const Account* from = People::find(call, favour.from);
        if (!from || !People::find(call, favour.to)) continue;
        if (std::as_const(call.player(favour.to)).state<Friends>().blocked.contains(favour.from)) continue;
        if (!favour.thanksFor.empty()) thank(call, favour, *from);
        // The time is that of the handing over, not `at`, because `keep` puts each gift in front
        // and relies on their coming in order of time.
        if (favour.gift > 0) deliver(call, {favour.from, favour.to, favour.gift, call.now});
        if (favour.makesFriends) makeFriends(call, favour);
    }
}

// Soon after he has heard of it.
int64_t answerTime(const Call& call, std::string_view uid, Random& dice) {
    const Json minutes = call.own("gifts").need("answers").need("minutes");
    // With minutes of 5 and 20, a draw of 12 means twelve minutes from now; if he isn't online
    // then, `nextOnline` moves it to when he is.
    const int64_t later = dice.between(minutes[0].needInt(), minutes[1].needInt()) * Calendar::minute;
    return People::nextOnline(call, uid, call.now + later);
}

// Who has been away for long is left in peace.
std::vector<const Account*> presentPlayers(const Call& call, int guide) {
    // With a patience of 7 days, a login 8 days ago drops the player, while one exactly 7 days ago
    // still keeps him.
    const int64_t patience = call.own("gifts").need("patience_days").needInt() * Calendar::day;
    std::vector<const Account*> players = call.playersOfArea();
    std::erase_if(players, [&](const Account* player) {
        return player->lastLogin + patience < call.now || !hasFeature(*player, guide);
    });
    return players;
}

// Receivers are chosen once, at the start of the day: who comes back or reaches the guide step
// later has to wait for the next plan. Every doing brings its own time and seed, from which the
// gift or the receiver is drawn.
void planDay(Call& call) {
    const Json habits = call.own("gifts").need("a_day");
    const auto comingDay = [&](std::string_view name) {
        return People::doings(call, {.name = name, .aDay = habits.need(name).needReal()}, call.now,
                              call.now + Calendar::day);
    };

    const std::vector<const Account*> receivers = presentPlayers(call, giftsGuide);
    for (const Doing& doing : comingDay("gift_to_friend"))
        for (const Account* player : receivers)
            if (std::as_const(*player).state<Friends>().has(doing.uid)) {
                // The dice start anew from the same seed for each friend, so one doing gives all
                // its friends the same kind of gift.
                Random dice(doing.seed);
                plan(call, {.at = doing.at, .from = doing.uid, .to = player->uid, .gift = giftBy(dice)});
            }
    // `pick` needs somebody to choose from, here and for the lonely ones below.
    if (!receivers.empty())
        for (const Doing& doing : comingDay("egg_at_stranger")) {
            const std::string to = Random(doing.seed).pick(receivers)->uid;
            plan(call, {.at = doing.at, .from = doing.uid, .to = to, .gift = SocialGift::firstEgg});
        }

    const size_t enough = size_t(call.own("gifts").need("enough_friends").needInt());
    std::vector<const Account*> lonely = presentPlayers(call, Friends::guideNumber);
    // Unasked friends count too: with `enough` at 5, a player with four friends stays in the list
    // and one with five leaves it. Several doings may still pick the same player; the hard limit
    // is tested in `makeFriends`.
    std::erase_if(lonely, [&](const Account* player) { return player->state<Friends>().uids.size() >= enough; });
    if (!lonely.empty())
        for (const Doing& doing : comingDay("make_friends"))
            plan(call,
                 {.at = doing.at, .from = doing.uid, .to = Random(doing.seed).pick(lonely)->uid, .makesFriends = true});
}

std::optional<int64_t> nextDue(const Area& area, int64_t) {
    const std::vector<Favours::Favour>& planned = area.state<Favours>().planned;
    // No time at all means that nothing is planned.
    if (planned.empty()) return {};
    return std::ranges::min_element(planned, {}, &Favours::Favour::at)->at;
}

}  // namespace

// Called by `give` for every gift; it goes on only when a real player has given something to a
// made-up one.
void planAnswer(Call& call, const GiftGiven& gift) {
    if (!People::isMadeUp(gift.to) || People::isMadeUp(gift.from)) return;
    // Anything already planned between these two counts as the answer, including a gift from the
    // daily plan, so several gifts in a row don't bring several answers.
    const auto isAnswer = [&](const Favours::Favour& favour) {
        return favour.from == gift.to && favour.to == gift.from && !favour.makesFriends;
    };
    const std::vector<GiftGiven>& received = std::as_const(call.player(gift.from)).state<GiftRecords>().received;
    const bool hasAnswered = std::ranges::any_of(received, [&](const GiftGiven& other) {
        return other.from == gift.to && Calendar::dayOf(other.time) == Calendar::dayOf(call.now);
    });
    if (hasAnswered || std::ranges::any_of(std::as_const(call.area()).state<Favours>().planned, isAnswer)) return;

    const Json rules = call.own("gifts").need("answers");
    // Seeded by the gift itself, so the same gift leads to the same answer. The chance is drawn
    // before the delay; swapping the two would change both.
    Random dice(uint64_t(gift.time) * 1'000'003 + std::stoul(gift.to));
    const bool isEgg = gift.id >= SocialGift::firstEgg;
    // 0 means that nothing comes back. An egg that isn't returned is planned all the same: it does
    // nothing when due, but until then `isAnswer` finds it and the next egg gets no new chance.
    const int returned = dice.chance(rules.need(isEgg ? "egg" : "gift").needReal()) ? gift.id : 0;
    plan(call, {.at = answerTime(call, gift.to, dice),
                .from = gift.to,
                .to = gift.from,
                // Nobody spends as much on an answer as a flower or the dearest egg costs.
                .gift = returned == SocialGift::flower || returned == SocialGift::kinds ? returned - 1 : returned,
                .thanksFor = isEgg ? "" : std::to_string(gift.id)});
}

// Unlike `planAnswer` this doesn't look for letters already planned, so each call adds one.
void planThanks(Call& call, const std::string& from, const std::string& thanksFor) {
    Random dice(uint64_t(call.now) + std::stoul(from));
    plan(call, {.at = answerTime(call, from, dice), .from = from, .to = call.account.uid, .thanksFor = thanksFor});
}

void addFavours(Routes& routes) {
    routes.areaDailyAt(0, planDay);
    // The two must agree on the moment: what `nextDue` names has to pass `at <= now` in
    // `doWhatIsDue`, or it would stay in the queue as due.
    routes.areaWhenDue(nextDue, doWhatIsDue);
}
