// The three arenas. A winner takes the place of a loser who stood higher; the client tells who has won.

#include <algorithm>

#include "server/Purchases.h"
#include "server/Routes.h"
#include "server/families/battles/ArenaOffers.h"
#include "server/families/battles/ArenaRewards.h"
#include "server/families/battles/ArenaTeams.h"
#include "server/families/battles/Campaign.h"
#include "server/people/People.h"

namespace {

using Ladder = ArenaLadders::Ladder;
using Standing = ArenaStandings::Standing;

constexpr int64_t listed = 50;
constexpr size_t fightsKept = 20, bans = 4;
constexpr int64_t clockSlack = 2;  // seconds by which a client may see a cooldown end early

void note(Standing& standing, const ArenaStandings::Fight& fight) {
    // The newest fight comes first. The min below lets resize cut the list but not pad it with
    // blank fights.
    standing.fights.insert(standing.fights.begin(), fight);
    standing.fights.resize(std::min(standing.fights.size(), fightsKept));
}

// One request to one arena. The sender's first takes him onto the foot of its ladder.
class Visit {
public:
    // Brings the sender's standing in line with the ladder before any handler runs. His rank can
    // have changed since his last request, because ladderOf drops players who are gone and those
    // below move up.
    Visit(Call& call, Arena arena) : call_(call), arena_(arena) {
        if (ladder_.rankOf(me_.uid) == 0) ladder_.uids.push_back(me_.uid);
        const int64_t rank = ladder_.rankOf(me_.uid);
        if (rank != standing_.rank) setRank(me_, traits_.word, rank, call.content());
        // The rank at which he joins is the starting point for new bests, so that joining itself
        // earns no diamonds.
        if (standing_.bestRank == 0) standing_.bestRank = rank;
        const auto isGone = [this](const std::string& uid) { return ladder_.rankOf(uid) == 0; };
        // An offer that names someone no longer on the ladder would make entryOf refuse the whole
        // request.
        if (standing_.offer.empty() || std::ranges::any_of(standing_.offer, isGone)) drawOffer();
    }

    void info() { tell(); }

    void setDefence() {
        // defenceFrom refuses before anything is assigned, so a bad deck leaves the earlier
        // defence in place.
        standing_.defence = form_.defenceFrom(call_.fields["defend_deck"], me_);
        tell();
    }

    void refresh() {
        // While the team rests the offer can't be changed by asking for another.
        requireRest();
        drawOffer();
        tell();
    }

    // One that has ended while the player made up his mind costs nothing.
    void resetCooldown() {
        // The exact end counts here, without the slack of requireRest. Payment comes first, so a
        // refused one leaves the cooldown running.
        if (standing_.next_fight_time > call_.now)
            call_.pay("coin", call_.table("mainconfig")[traits_.resetPrice].needInt());
        standing_.next_fight_time = 0;
        tell();
    }

    void buy() {
        buyDaily(call_, PurchaseKind::of(traits_.purchaseKind));
        tell();
    }

    void startWithOwnTeam() {
        // Checked before the challenge is spent, so that a bad team doesn't cost a fight. It is
        // kept as the attack that tellStanding shows from then on.
        standing_.attack = form_.teamFrom(call_.fields["attack_deck"], me_);
        spendChallenge();
        Defence theirs = defenceOf(chosenOpponent());
        start(standing_.attack, theirs, theirs.battleRecords());
    }

    void startWithDefence() {
        // Has to precede chosenOpponent: it replaces the whole challenge, and with it the opponent
        // that chosenOpponent writes there.
        spendChallenge();
        Defence theirs = defenceOf(chosenOpponent());
        start({}, theirs, theirs.battleRecords());
    }

    // Whose line broke between the first ban and the battle begins his bans anew: against the same opponent only, so
    // that nobody gets out of a fight for nothing.
    void payForBans() {
        // Say he has paid for A under id 7 and his line broke: asking again with A faced gives id
        // 7 and costs nothing. If he has opened B's card since, a new challenge is spent and the
        // one for A is gone. The faced opponent is set by card().
        if (unfought().empty() || unfought() != standing_.faced) {
            spendChallenge();
            standing_.challenge.paidFor = standing_.faced;
        }
        tellStanding();
        call_.result({{"time_id", standing_.challenge.id}});
    }

    void startAfterBans() {
        // A copy, because chosenOpponent overwrites the opponent in the stored challenge and the
        // check below compares the two.
        const ArenaStandings::Challenge paid = standing_.challenge;
        // Ids are counted up from 1, so the first test refuses once settle has emptied the
        // challenge.
        require(paid.id > 0 && call_.fields["time_id"].toInt() == paid.id, "That challenge is over.");
        Defence theirs = defenceOf(chosenOpponent());
        const Json records = theirs.battleRecords(afterBans(theirs.teams().front(), "oppo_choice_deck"));
        const Team mine = afterBans(defenceOf(me_).teams().front(), "me_choice_deck");
        // Who asks again hasn't heard that it began.
        require(paid.opponent.empty() || (paid.opponent == standing_.challenge.opponent && paid.team == mine),
                "That challenge is over.");
        start(mine, theirs, records);
    }

    void end() {
        const ArenaStandings::Challenge& running = standing_.challenge;
        // The opponent is filled in when a battle starts, so an empty one means that none is
        // running. settle empties the challenge, so reporting the same battle twice is refused the
        // second time.
        require(!running.opponent.empty() && call_.fields["fight_uuid"].toInt() == running.id, "That battle is over.",
                ReturnCode::toast);
        settle(call_.count("res", 0, 1) == 1);
    }

    void quit() {
        // Leaving a running battle counts as a loss. With none running there is nothing to settle.
        if (!standing_.challenge.opponent.empty()) settle(false);
    }

    void top50() {
        std::vector<Json> rows;
        for (int64_t rank = 1; rank <= std::min(listed, std::ssize(ladder_.uids)); ++rank)
            rows.push_back(entryOf(ladder_.uidAt(rank)));
        call_.result(Json::array(rows));
    }

    void records() {
        // Reading the list puts out the red point that tellDefender lit.
        standing_.wasAttacked = false;
        std::vector<Json> others, fights;
        std::map<std::string, Json> entries;  // he meets the same few again and again
        for (const ArenaStandings::Fight& fight : standing_.fights) {
            // entryOf needs a player who is still there; one missing opponent would otherwise cost
            // him the whole list.
            if (ladder_.rankOf(fight.uid) == 0) continue;
            const auto [entry, isNew] = entries.try_emplace(fight.uid);
            if (isNew) entry->second = entryOf(fight.uid);
            // Both lists grow together, so an opponent and his fight share an index. Three fights
            // against one player give three copies of his entry, but his power is worked out once.
            others.push_back(entry->second);
            fights.push_back(toJson(fight));
        }
        call_.result({{"user_message", Json::array(others)}, {"record", Json::array(fights)}});
    }

    void card() {
        const Account& other = People::namedBy(call_, "other_uid");
        require(ladder_.rankOf(other.uid) > 0, "That player isn't in this arena.");
        // Opening the card of an offered warlord marks him as the one whom payForBans charges for.
        // Cards of players outside the offer leave the mark as it was.
        if (arena_ == Arena::warlords && std::ranges::count(standing_.offer, other.uid) > 0)
            standing_.faced = other.uid;
        Defence defence = defenceOf(other);
        const auto [earlierWins, earlierLosses] = pastOf(other);
        call_.result(People::headOf(call_, other)
                         .with({{traits_.rank, ladder_.rankOf(other.uid)},
                                {traits_.wins, earlierWins + amountIn(ladder_.wins, other.uid)},
                                {traits_.losses, earlierLosses + amountIn(ladder_.losses, other.uid)},
                                {traits_.cardPower, defence.power()},
                                {traits_.cardDeck, defence.portraits()},
                                {form_.battleField, arena_ == Arena::warlords ? defence.battleRecords() : Json()}}));
    }

private:
    Ladder& admitted() {
        // Runs while the members are being initialized, so a player who isn't admitted is refused
        // before the constructor can put him on the ladder.
        const ArenaEntry& entry = form_.entry;
        requireFeature(me_, ArenaForm::guideNumber, call_.content());
        require(form_.admits(me_), "This arena takes level " + std::to_string(entry.needLv) + " and " +
                                       std::to_string(entry.needHeroNum) + " heroes.");
        return ladderOf(call_, arena_);
    }

    Defence defenceOf(const Account& account) const { return {account, call_.content(), arena_}; }
    // Everybody on the ladder is there: who has gone lost his place when it was last looked at.
    const Account& onLadder(const std::string& uid) const {
        const Account* account = People::find(call_, uid);
        require(account, "That player has left the arena.");
        return *account;
    }
    std::string fightsToday() const { return traits_.word + "_fights"; }

    // The wins and losses that a made-up player has had before anybody came.
    std::pair<int64_t, int64_t> pastOf(const Account& other) const {
        if (!People::isMadeUp(other.uid)) return {};
        // Seeded by uid and arena, so the same player shows the same past on each card without its
        // being saved. The uid of a made-up player must be a number for this. Changing the order
        // of the two draws would change the figures.
        Random dice(std::stoul(other.uid) + uint64_t(arena_));
        // One season for each level from the entry level on. Level 12 where 10 is needed gives 3
        // seasons, with wins drawn from 3 to 9 and losses from 1 to 6.
        const int64_t seasons = other.property.lv - form_.entry.needLv + 1;
        const int64_t wins = dice.between(seasons, 3 * seasons);
        return {wins, dice.between(seasons / 2, 2 * seasons)};
    }

    Json entryOf(const std::string& uid) const {
        const Account& account = onLadder(uid);
        const int64_t power = defenceOf(account).power();
        return People::headOf(call_, account)
            .with(traits_.offerPower, power)
            .with({{"total_strength", power}, {traits_.rank, ladder_.rankOf(uid)}});
    }

    // Whom he has paid to fight stays in it.
    void drawOffer() {
        // Read before the offer is replaced, because unfought() looks for him in the current
        // offer.
        const std::string paid = unfought();
        standing_.offeredAt = standing_.rank;
        standing_.offer = drawOpponents(call_, arena_, ladder_, standing_.rank);
        // Nothing to keep: he has paid for nobody, the opponent has left the ladder, or the draw
        // contains him already.
        if (ladder_.rankOf(paid) == 0 || std::ranges::count(standing_.offer, paid) > 0) return;
        // The draw is in order of rank, so its lowest place gives way. The offer is then sorted
        // again, since his rank may belong elsewhere in it.
        standing_.offer.back() = paid;
        std::ranges::sort(standing_.offer, {}, [this](const std::string& uid) { return ladder_.rankOf(uid); });
    }

    // The opponent whom he has paid to fight, and still can.
    std::string unfought() const {
        const auto& [id, opponent, team, paidFor] = standing_.challenge;
        // Once a battle has begun its opponent is no longer unfought. He must also be in the
        // offer, because a start picks him by his index there.
        return opponent.empty() && std::ranges::count(standing_.offer, paidFor) > 0 ? paidFor : "";
    }

    void tellStanding() {
        Defence defence = defenceOf(me_);
        // Until he has sent an attack of his own, the first team of his defence is shown as one.
        const Team& attack = standing_.attack.empty() ? defence.teams().front() : standing_.attack;
        call_.reply(traits_.word, {{"user_rank", standing_.rank},
                                   {"fight_cnt", amountIn(me_.today, fightsToday())},
                                   {"free_cnt", rules_.need("free")},
                                   {"next_fight_time", standing_.next_fight_time},
                                   {"unfought", unfought()},
                                   {"award", bandOf(rules_.need("daily"), standing_.rank)["award"]},
                                   {traits_.ownPower, defence.power()},
                                   {"defend_deck", defence.portraits()},
                                   {"defend_pos_deck", defence.places()},
                                   {"attack_pos_deck", form_.withLeader ? allPlacesOf(attack) : Json()},
                                   {"pos_strength", arena_ == Arena::warlords ? defence.powerByPlace() : Json()}});
    }

    void tell(const Json& result = {}) {
        // A rank that has changed since the draw, as when somebody threw him down, makes the offer
        // stale. It stays while a paid fight is open, so that the client's choice remains valid.
        if (standing_.offeredAt != standing_.rank && unfought().empty()) drawOffer();
        tellStanding();
        std::vector<Json> entries;
        for (const std::string& uid : standing_.offer) entries.push_back(entryOf(uid));
        // Two lists: the holder of rank 1 alone, then the offer.
        call_.result(
            result.with("opponents", Json::array({Json::array({entryOf(ladder_.uidAt(1))}), Json::array(entries)})));
    }

    void requireRest() const {
        // A cooldown that ends at 100 lets him through from 98 on.
        require(standing_.next_fight_time <= call_.now + clockSlack, "Your team is still resting.");
    }

    // It takes the place of one that was never fought to its end.
    void spendChallenge() {
        requireRest();
        // Fights bought today raise the limit: 5 free and 2 bought allow 7.
        const int64_t bought = amountIn(me_.today, PurchaseKind::of(traits_.purchaseKind).countField);
        call_.useDaily(fightsToday(), rules_.need("free").needInt() + bought);
        // The rest is counted from here, not from the end of the battle.
        standing_.next_fight_time = call_.now + rules_.need("cooldown").needInt();
        // The new challenge has no opponent, team or paidFor yet. Its id comes from a counter that
        // goes on rising, so a late message about an earlier battle doesn't match it.
        standing_.challenge = {.id = ++standing_.lastChallengeId};
    }

    const Account& chosenOpponent() {
        // The client counts opponents from 1 in the order in which tell listed them.
        const int64_t index = call_.count("opp_index", 1, std::ssize(standing_.offer));
        return onLadder(standing_.challenge.opponent = standing_.offer[size_t(index - 1)]);
    }

    Team afterBans(Team team, std::string_view field) const {
        const Json left = call_.fields[field];
        // The client sends the places that remain. A hero whose place is empty there is banned,
        // and exactly four must be: a team of nine goes on with five. The team is a copy, so the
        // stored defence keeps them all.
        const size_t banned = std::erase_if(team, [&](const auto& at) { return left[at.first].toText().empty(); });
        require(banned == bans, "Four heroes of each side must be banned.");
        // What remains must be the very units that stand there now. This refuses bans made against
        // a team that its owner has rearranged in the meantime.
        for (const auto& [key, unit] : left.members())
            require(unit.toText() == (team.contains(key) ? team.at(key) : ""), "That team has changed.");
        return team;
    }

    void start(const Team& mine, Defence& theirs, const Json& records) {
        ArenaStandings::Challenge& challenge = standing_.challenge;
        // Kept for the repeat check in startAfterBans and for the portraits that settle shows.
        challenge.team = mine;
        tellStanding();
        call_.result(People::lookOf(onLadder(challenge.opponent), call_.content())
                         .with({{"fight_uuid", std::to_string(challenge.id)},
                                {form_.battleField, theirs.withCompanions(records)}}));
    }

    void settle(bool won) {
        // Emptied first, so that the battle can't be settled again and the new offer isn't bound
        // to this opponent.
        const ArenaStandings::Challenge fought = std::exchange(standing_.challenge, {});
        // Both ranks are read before climbTo swaps them.
        const int64_t before = standing_.rank, theirs = ladder_.rankOf(fought.opponent);
        // From rank 40, beating rank 31 climbs 9, while beating rank 45 climbs 0. A loss climbs 0
        // as well, and so does a win over someone who has left the ladder.
        const int64_t climbed = won && theirs > 0 && theirs < before ? before - theirs : 0;
        // The first win counted here also ends the choice of weak opponents in drawRanks.
        ++ladder_.wins[won ? me_.uid : fought.opponent];
        ++ladder_.losses[won ? fought.opponent : me_.uid];
        note(standing_, {fought.opponent, won, climbed, call_.now});
        // Made-up players get no note and no stored rank; their rank follows from the order of the
        // ladder.
        if (theirs > 0 && !People::isMadeUp(fought.opponent)) tellDefender(fought.opponent, !won, theirs, climbed);
        if (climbed > 0) climbTo(theirs);

        call_.deed("arena_fight");
        if (won) call_.deed("arena_win");
        // Comes after the climb, because the draw starts from the new rank.
        drawOffer();
        const Json result{{"show_attack_deck", defenceOf(me_).portraitList(fought.team)}};
        // rewardWin needs the rank that climbTo has set, and lowers bestRank before tell runs. A
        // loss returns the portraits without an award.
        tell(won ? result.with(rewardWin(call_, arena_, standing_, climbed)) : result);
    }

    void tellDefender(const std::string& uid, bool won, int64_t rank, int64_t fallen) {
        Account& defender = call_.player(uid);
        Standing& standing = defender.state<ArenaStandings>().of[traits_.word];
        // The same fight from his side: the result is reversed and the climb becomes a fall.
        note(standing, {me_.uid, won, -fallen, call_.now});
        standing.wasAttacked = true;
        // He takes the attacker's former rank: 31 and a fall of 9 make 40. Set at once, so that
        // titles he no longer holds go now and not at his next visit.
        if (fallen > 0) setRank(defender, traits_.word, rank + fallen, call_.content());
    }

    void climbTo(int64_t rank) {
        // The name has to be read before the swap, while the loser still stands at that rank.
        const std::string loser = People::nameOf(call_, ladder_.uidAt(rank)) + "|yellow";
        const std::string winner = me_.property.username + "|yellow", arena = rules_.need("name").needText();
        const int64_t famous = call_.own("arenas").need("announced_ranks").needInt();
        if (rank == 1)
            call_.announce({winner, " has thrown ", loser, " from the top of the " + arena + "!"},
                           Broadcast::upperBanner);
        else if (rank <= famous && standing_.bestRank > famous)
            call_.announce(
                {winner, " has beaten ", loser, " and holds rank " + std::to_string(rank) + " of the " + arena + "!"});
        // standing_.rank still names his former place, so the swap must come before setRank.
        std::swap(ladder_.uids[size_t(rank - 1)], ladder_.uids[size_t(standing_.rank - 1)]);
        setRank(me_, traits_.word, rank, call_.content());
    }

    // The order of these members matters, as they are initialized from top to bottom: admitted()
    // uses the call, arena, form and account above it, and standing_ needs the traits and the
    // account.
    Call& call_;
    const Arena arena_;
    const ArenaTraits& traits_ = ArenaTraits::of(arena_);
    const ArenaForm& form_ = ArenaForm::of(arena_);
    const Json rules_ = call_.own("arenas").need(traits_.word);
    Account& me_ = call_.account;
    Ladder& ladder_ = admitted();
    Standing& standing_ = me_.state<ArenaStandings>().of[traits_.word];
};

constexpr Arena arenas[] = {Arena::single, Arena::warlords, Arena::fuzion};

void showCard(Call& call) {
    const Arena* arena =
        std::ranges::find(arenas, call.text("deck_type"), [](Arena it) { return ArenaTraits::of(it).word; });
    // Must come before the dereference: an unknown word leaves the pointer at the end of the
    // array.
    require(arena != std::end(arenas), "There is no such arena.");
    Visit(call, *arena).card();
}

}  // namespace

// Ranks start at 1, and 0 means that the uid isn't on the ladder. It searches from the top, so its
// cost grows with the ladder.
int64_t Ladder::rankOf(std::string_view uid) const {
    const auto found = std::ranges::find(uids, uid);
    return found == uids.end() ? 0 : found - uids.begin() + 1;
}

// The first call for an area builds the ladder, and later ones remove players who are gone.
// Removal keeps the order of the rest, so those below move up and their stored ranks lag until
// their next visit.
Ladder& ladderOf(Call& call, Arena arena) {
    const auto [known, isNew] = call.area().state<ArenaLadders>().of.try_emplace(ArenaTraits::of(arena).word);
    Ladder& ladder = known->second;
    const std::vector<Resident> residents = People::ofArea(call);
    if (!isNew) {
        // A save may be older than the content, or lack an account.
        std::set<std::string_view> here;
        for (const Resident& resident : residents) here.insert(resident.uid);
        std::erase_if(ladder.uids, [&](const std::string& uid) { return !here.contains(uid); });
        return ladder;
    }
    const ArenaForm& form = ArenaForm::of(arena);
    std::vector<std::pair<int64_t, std::string>> byPower;
    for (const Resident& resident : residents) {
        // Made-up players of sufficient level fill a new ladder; real ones join at its foot
        // through Visit. These cheap tests come before the account is fetched and its power worked
        // out.
        if (!People::isMadeUp(resident.uid) || resident.lv < form.entry.needLv) continue;
        if (const Account& account = People::of(call, resident); form.admits(account))
            byPower.push_back({-Defence(account, call.content(), arena).power(), resident.uid});
    }
    std::ranges::sort(byPower);
    for (const auto& [power, uid] : byPower) ladder.uids.push_back(uid);
    return ladder;
}

void addArenas(Routes& routes) {
    const auto on = [&routes](Request request, Arena arena, void (Visit::*handle)()) {
        // A fresh Visit serves each request, so its checks and repairs run before the handler.
        // Arena and handler are captured by value because the route outlives this function.
        routes.on(request, [arena, handle](Call& call) { (Visit(call, arena).*handle)(); });
    };
    for (const Arena arena : arenas) {
        const ArenaTraits& traits = ArenaTraits::of(arena);
        on(traits.info, arena, &Visit::info);
        on(traits.setDefence, arena, &Visit::setDefence);
        on(traits.refresh, arena, &Visit::refresh);
        on(traits.resetCooldown, arena, &Visit::resetCooldown);
        on(traits.buy, arena, &Visit::buy);
        on(traits.end, arena, &Visit::end);
        on(traits.top50, arena, &Visit::top50);
        on(traits.records, arena, &Visit::records);
        // Looks the standing up without creating one, as the account is const here. Who has never
        // visited the arena gets no red point.
        routes.redPoints[traits.word] = [word = traits.word](const Account& account, const Content&) -> Json {
            const auto& standings = account.state<ArenaStandings>().of;
            return standings.contains(word) && standings.at(word).wasAttacked;
        };
    }
    // The ways to start differ by arena: with a team sent along, after paying and banning, or with
    // the stored defence.
    on(Req::PvpStartFight, Arena::single, &Visit::startWithOwnTeam);
    on(Req::PvpQuit, Arena::single, &Visit::quit);
    on(Req::WarlordsMinusWarTimes, Arena::warlords, &Visit::payForBans);
    on(Req::WarlordsStartFight, Arena::warlords, &Visit::startAfterBans);
    on(Req::WarlordsQuit, Arena::warlords, &Visit::quit);
    on(Req::ChaosStartFight, Arena::fuzion, &Visit::startWithDefence);
    routes.on(Req::MainUserDeckMessage, showCard);
    routes.areaDailyAt(21, payDailyAwards);
}
