// Red gifts: every few minutes an area is thrown some, and whoever is quick gets one. Its made-up players grab too.

#include "server/Routes.h"
#include "server/people/People.h"

namespace {

struct RedGifts {
    SAVED_AS("redGifts")
    int64_t wave = 0;  // the last in which a real player has grabbed
    std::set<std::string> takers;
    RECORD(wave, takers)
};

constexpr std::string_view countedAs = "red_gift";

Json rulesOf(const Call& call) {
    return call.own("red_gifts");
}

int64_t secondsBetween(const Call& call) {
    return std::max<int64_t>(rulesOf(call).need("every").needInt(), 1);
}

// A client reuses what it was told last until it hears anew: so never tell a wave that is nearly there.
void tellNextWave(Call& call) {
    constexpr int64_t soonest = 120;
    const int64_t every = secondsBetween(call);
    call.reply("next_red_gift_time", soonest + (every - (call.now + soonest) % every) % every);
}

void grab(Call& call) {
    const Json rules = rulesOf(call);
    const int64_t every = secondsBetween(call), wave = call.now / every;
    RedGifts gifts = std::as_const(call.area()).state<RedGifts>();
    if (gifts.wave != wave) gifts = {.wave = wave, .takers = {}};
    const Habit habit{.name = "red_gift", .aDay = rules.need("grabs_a_day").needReal()};
    const int64_t left = rules.need("gifts").needInt() - std::ssize(gifts.takers) -
                         std::ssize(People::doings(call, habit, wave * every - 1));
    const bool gets = left > 0 && gifts.takers.insert(call.account.uid).second;
    call.result({{"has_got", gets}});
    if (!gets) return;
    call.useDaily(countedAs, rules.need("a_day").needInt());
    call.award(call.world.random.pick(rules.need("awards").items()));
    call.area().state<RedGifts>() = gifts;
}

}  // namespace

void addRedGifts(Routes& routes) {
    routes.on(Req::MainGetRedGift, grab);
    routes.once(tellNextWave);
    routes.property["can_red_gift"] = [](const Account& account, const Content& content) -> Json {
        return account.property.newbie_step >= Property::pastTheTutorial &&
               amountIn(account.today, countedAs) < content.own("red_gifts").need("a_day").needInt();
    };
}
