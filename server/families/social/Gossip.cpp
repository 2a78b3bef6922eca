#include "server/families/social/Gossip.h"

#include <algorithm>
#include <numeric>
#include <ranges>

#include "rules/Calendar.h"
#include "server/Routes.h"
#include "server/families/guild/Guilds.h"
#include "server/families/social/Chat.h"
#include "server/families/social/Friends.h"
#include "server/families/social/Words.h"
#include "server/people/People.h"

namespace {

constexpr int64_t worldRemembers = 5 * Calendar::hour;  // who comes after a longer silence has missed the rest
constexpr int64_t lettersRemembered = Calendar::day;
constexpr int64_t longestTalk = 10 * Calendar::minute;
constexpr int lowestLv = 5;           // of those who talk in public
constexpr int strangersLvApart = 15;  // at most, for one who writes to a player whom he doesn't know

struct GossipState {
    SAVED_AS("gossip")

    struct Due {
        int64_t at = 0;
        std::string uid, listener, say;
        RECORD(at, uid, listener, say)
    };

    int64_t until = 0;       // all talks up to then are told
    int64_t quietUntil = 0;  // and none comes before then
    std::vector<Due> due;
    int64_t day = 0;                                    // on which `said` was last cleared
    std::map<std::string, std::set<std::string>> said;  // by "DAY/UID"
    std::set<std::string> welcomed;
    RECORD(until, quietUntil, due, day, said, welcomed)
};

uint64_t seedOf(std::string_view text, int64_t number = 0) {
    uint64_t seed = uint64_t(number) * 0x9e3779b97f4a7c15;
    for (const char letter : text) seed = seed * 1'000'003 + uint8_t(letter);
    return seed;
}

bool isOnlineAt(const Call& call, const std::string& uid, int64_t moment) {
    return People::nextOnline(call, uid, moment) == moment;
}

using Slots = std::vector<std::pair<std::string_view, std::string>>;

// What was filled in isn't read again: a player may be called "{who}".
std::string filled(std::string_view line, const Slots& slots) {
    std::string text;
    while (!line.empty()) {
        const auto slot = std::ranges::find_if(slots, [&](const auto& one) { return line.starts_with(one.first); });
        text += slot == slots.end() ? line.substr(0, 1) : slot->second;
        line.remove_prefix(slot == slots.end() ? 1 : slot->first.size());
    }
    return text;
}

std::string someHero(const Call& call, Random& dice) {
    const std::vector<Json> heroes = call.table("cardconfig").items();
    return heroes.empty() ? "Lu Bu" : dice.pick(heroes)["name"].toText();
}

// ---- Talks among themselves ----

struct Talk {
    std::string_view channel;  // its name among the habits
    Json topics;
    double begins = 1;
    int64_t aDay = 0;
    int64_t shortestPause = 0, longestPause = 0;
    std::function<bool(const std::string& uid)> takesPart;
};

using Lines = std::vector<GossipState::Due>;

// Somebody else who is there at that moment; empty when nobody is.
std::string anotherOne(const Call& call, const Talk& talk, const std::vector<std::string>& besides, int64_t moment,
                       Random& dice) {
    const std::vector<Resident>& all = call.world.inhabitants.of(call.account.areaId, call.content());
    std::vector<size_t> order(all.size());
    std::iota(order.begin(), order.end(), 0);
    dice.shuffle(order);
    for (const size_t i : order)
        if (all[i].lv >= lowestLv && std::ranges::count(besides, all[i].uid) == 0 && talk.takesPart(all[i].uid) &&
            isOnlineAt(call, all[i].uid, moment))
            return all[i].uid;
    return {};
}

// The first speaker, another, the first again, somebody else, and so on. It breaks off when one of them has gone.
void hold(const Call& call, const Talk& talk, const Json& topic, const Doing& doing, Lines& lines) {
    Random dice(doing.seed);
    const Slots slots{{"{hero}", someHero(call, dice)}};
    std::vector<std::string> speakers{doing.uid};
    int64_t moment = doing.at;
    for (size_t i = 0; i < topic.size(); ++i) {
        if (i > 0) moment += dice.between(talk.shortestPause, talk.longestPause);
        if (i % 2 == 1) speakers.push_back(anotherOne(call, talk, speakers, moment, dice));
        const std::string& speaker = i % 2 == 1 ? speakers.back() : speakers.front();
        if (speaker.empty() || !isOnlineAt(call, speaker, moment)) return;
        lines.push_back({moment, speaker, {}, filled(topic[i].toText(), slots)});
    }
}

// The moments of a day at which a talk begins, spread over all who would begin one.
std::vector<Doing> beginningsOn(const Call& call, const Talk& talk, int64_t day) {
    std::vector<Doing> all = People::doings(call, {.name = talk.channel, .aDay = talk.begins, .lowestLv = lowestLv},
                                            Calendar::startOf(day) - 1, Calendar::startOf(day + 1) - 1);
    std::erase_if(all, [&](const Doing& doing) { return !talk.takesPart(doing.uid); });
    const int64_t many = std::ssize(all), most = std::min(many, talk.aDay);
    std::vector<Doing> some;
    for (int64_t i = 0; i < most; ++i) some.push_back(all[size_t(i * many / most)]);
    return some;
}

// What is said after `since`, up to `until`. Each day goes on in the row of topics where the day before ended, so that
// no topic comes back before all others have had their turn.
Lines talksBetween(const Call& call, const Talk& talk, int64_t since, int64_t until) {
    std::vector<Json> topics = talk.topics.items();
    Random(seedOf(call.account.areaId)).shuffle(topics);
    Lines lines;
    for (int64_t day = Calendar::dayOf(since - longestTalk); day <= Calendar::dayOf(until); ++day) {
        const std::vector<Doing> beginnings = beginningsOn(call, talk, day);
        for (int64_t i = 0; i < std::ssize(beginnings); ++i) {
            const Doing& doing = beginnings[size_t(i)];
            if (doing.at > since - longestTalk && doing.at <= until)
                hold(call, talk, topics[size_t((day * talk.aDay + i) % std::ssize(topics))], doing, lines);
        }
    }
    std::erase_if(lines, [&](const GossipState::Due& line) { return line.at <= since || line.at > until; });
    return lines;
}

Talk worldTalk(const Call& call) {
    const Json own = call.own("talk");
    return {"world_talk",
            own.need("topics"),
            own.need("begins").needReal(),
            own.need("topics_a_day").needInt(),
            own.need("pause")[0].needInt(),
            own.need("pause")[1].needInt(),
            [](const std::string&) { return true; }};
}

// Among the made-up members of a guild.
Talk guildTalk(const Call& call, const Guild& guild) {
    const Json own = call.own("talk");
    return {"guild_talk",
            own.need("guild_topics"),
            own.need("guild_begins").needReal(),
            own.need("guild_a_day").needInt(),
            own.need("pause")[0].needInt(),
            own.need("pause")[1].needInt(),
            [&guild](const std::string& uid) { return guild.find(uid) != nullptr; }};
}

// In the world, and in each guild where a real player can hear it.
Lines allTalksBetween(Call& call, int64_t since, int64_t until) {
    Lines lines = talksBetween(call, worldTalk(call), since, until);
    for (GossipState::Due& line : lines) line.listener = Chat::world;
    for (const auto& [guid, guild] : guildsOf(call)) {
        if (std::ranges::all_of(guild.members, [](const auto& one) { return People::isMadeUp(one.first); })) continue;
        for (GossipState::Due& line : talksBetween(call, guildTalk(call, guild), since, until)) {
            line.listener = Chat::guild;
            lines.push_back(line);
        }
    }
    return lines;
}

// ---- What they say to real players, or about them ----

// Somebody may be about to speak on another day already, or have spoken yesterday while nobody was listening.
void forgetOldLines(GossipState& state, int64_t today) {
    if (std::exchange(state.day, today) == today) return;
    const std::string yesterday = std::to_string(today - 1);
    std::erase_if(state.said, [&](const auto& entry) {
        return entry.first < yesterday || entry.first.find('/') == std::string::npos;  // as once without a day
    });
}

// One line of these that the speaker hasn't said that day, and at best nobody has; empty when he has said them all. It
// doesn't read like the last one.
std::string anyNew(Call& call, const std::string& uid, int64_t moment, const std::vector<Json>& lines,
                   const Slots& slots, std::string_view last = {}) {
    GossipState& state = call.area().state<GossipState>();
    forgetOldLines(state, Calendar::dayOf(call.now));
    const std::string day = std::to_string(Calendar::dayOf(moment)) + '/';
    std::vector<Json> shuffled = lines;
    Random dice(seedOf(uid, moment));
    dice.shuffle(shuffled);
    std::ranges::stable_partition(shuffled, [&](const Json& line) {
        return std::ranges::none_of(state.said, [&](const auto& entry) {
            return entry.first.starts_with(day) && entry.second.contains(line.toText());
        });
    });
    std::set<std::string>& said = state.said[day + uid];
    for (const Json& line : shuffled) {
        if (said.contains(line.toText())) continue;
        Slots all = slots;
        all.emplace_back("{hero}", someHero(call, dice));
        const std::string say = filled(line.toText(), all);
        if (say == last) continue;
        said.insert(line.toText());
        return say;
    }
    return {};
}

// Everybody has a manner of his own; `rows` has lines for it, and some for anybody.
std::vector<Json> inHisManner(const Call& call, const std::string& uid, const Json& rows) {
    const std::vector<Json> manners = call.own("talk").need("manners").items();
    std::vector<Json> lines = rows["any"].items();
    const Json own = rows[manners[seedOf(uid) % manners.size()].toText()];
    // His own come twice into the pot.
    for (int i = 0; i < 2; ++i)
        for (const Json& line : own.items()) lines.push_back(line);
    return lines;
}

void plan(Call& call, int64_t moment, const std::string& uid, const std::string& listener, const std::string& say) {
    if (!say.empty()) call.area().state<GossipState>().due.push_back({moment, uid, listener, say});
}

// Somebody who is there speaks up. Answers whether anybody is.
bool speakUp(Call& call, const Talk& talk, std::string_view channel, const std::vector<Json>& lines, const Slots& slots,
             uint64_t seed) {
    Random dice(seed);
    const int64_t moment = call.now + dice.between(12, 70);
    const std::string speaker = anotherOne(call, talk, {}, moment, dice);
    if (speaker.empty()) return false;
    plan(call, moment, speaker, std::string(channel), anyNew(call, speaker, moment, lines, slots));
    return true;
}

// In place of what he is about to say there: whoever goes on before the answer gets one for all.
void planInstead(Call& call, int64_t moment, const std::string& uid, const std::string& listener,
                 const std::string& say) {
    if (say.empty()) return;
    std::erase_if(call.area().state<GossipState>().due,
                  [&](const auto& line) { return line.uid == uid && line.listener == listener; });
    plan(call, moment, uid, listener, say);
}

bool isAboutToWrite(Call& call, const std::string& uid, const std::string& player) {
    const std::vector<GossipState::Due>& due = std::as_const(call.area()).state<GossipState>().due;
    return std::ranges::any_of(due, [&](const auto& line) { return line.uid == uid && line.listener == player; });
}

// What he has last written to that player; empty when nothing of it is kept.
std::string lastLetter(Call& call, const std::string& uid, const std::string& player) {
    const Chat::Channel* talks = std::as_const(call.area()).state<Chat>().privateLines.find(player);
    if (!talks) return {};
    const auto newestFirst = std::views::reverse(talks->lines);
    const auto last = std::ranges::find(newestFirst, uid, &Chat::Line::uid);
    return last == newestFirst.end() ? "" : last->say;
}

// As soon as he is there and has thought of something; he leaves it at a farewell when he has said all that he knows.
void write(Call& call, const std::string& uid, const Account& to, const Json& rows, int64_t from, int64_t thinks) {
    const int64_t moment = People::nextOnline(call, uid, People::nextOnline(call, uid, from) + thinks);
    const auto anyOf = [&, last = lastLetter(call, uid, to.uid)](const Json& some) {
        return anyNew(call, uid, moment, inHisManner(call, uid, some), {{"{who}", to.property.username}}, last);
    };
    std::string say = anyOf(rows);
    if (say.empty() && isAboutToWrite(call, uid, to.uid)) return;
    if (say.empty()) say = anyOf(call.own("talk").need("parting"));
    planInstead(call, moment, uid, to.uid, say);
}

// Whoever of the guild comes next answers what he finds asked there: all of it at once.
void answerLater(Call& call, const Talk& talk, const std::vector<Json>& lines, const Slots& slots) {
    constexpr int64_t thinks = 25;
    int64_t comes = INT64_MAX;
    std::string next;
    for (const Resident& one : call.world.inhabitants.of(call.account.areaId, call.content()))
        if (one.lv >= lowestLv && talk.takesPart(one.uid))
            if (const int64_t from = People::nextOnline(call, one.uid, call.now); from < comes)
                std::tie(comes, next) = std::tie(from, one.uid);
    if (next.empty()) return;
    const int64_t moment = People::nextOnline(call, next, comes + thinks);
    planInstead(call, moment, next, std::string(Chat::guild), anyNew(call, next, moment, lines, slots));
}

Json answersTo(const Call& call, std::string_view kind, const std::string& said, bool asks) {
    return Words::rowFor(call.own("talk").need(kind)[asks ? "asked" : "said"], said);
}

bool canChat(const Account& player) {
    constexpr int chatsGuide = 15;
    const int guide = player.property.next_guide_step;
    return player.hasLeader() && (guide == 0 || guide > chatsGuide);
}

Habit letterWriting(const Call& call) {
    return {.name = "private_talk", .aDay = call.own("talk").need("writes").needReal(), .lowestLv = lowestLv};
}

// Friends write now and then, and strangers who are about as far.
void writeLetters(Call& call, int64_t since) {
    const Json own = call.own("talk").need("first");
    std::vector<const Account*> players = call.playersOfArea();
    std::erase_if(players, [](const Account* player) { return !canChat(*player); });
    if (players.empty()) return;
    for (const Doing& doing :
         People::doings(call, letterWriting(call), std::max(since, call.now - lettersRemembered))) {
        Random dice(doing.seed);
        const Account& player = *dice.pick(players);
        const Friends& friends = player.state<Friends>();
        std::vector<std::string> writers = friends.uids;
        std::erase_if(writers, [&](const std::string& uid) {
            return !People::isMadeUp(uid) || !isOnlineAt(call, uid, doing.at);
        });
        const bool asFriend = !writers.empty() && dice.chance(0.7);
        const std::string writer = asFriend ? dice.pick(writers) : doing.uid;
        const int apart = std::abs(People::of(call, doing).property.lv - player.property.lv);
        if ((!asFriend && apart > strangersLvApart) || friends.blocked.contains(writer)) continue;
        if (isAboutToWrite(call, writer, player.uid)) continue;
        write(call, writer, player, own.need(asFriend || friends.has(writer) ? "friend" : "stranger"), doing.at, 0);
    }
}

void welcome(Call& call) {
    if (std::as_const(call.area()).state<GossipState>().welcomed.contains(call.account.uid)) return;
    if (!canChat(call.account)) return;
    call.area().state<GossipState>().welcomed.insert(call.account.uid);
    speakUp(call, worldTalk(call), Chat::world, call.own("talk").need("welcome").items(),
            {{"{who}", call.account.property.username}}, seedOf(call.account.uid));
}

void greetNewFriend(Call& call) {
    const std::string uid = call.fields["fid"].toText();
    if (!People::isMadeUp(uid) || isAboutToWrite(call, uid, call.account.uid)) return;
    write(call, uid, call.account, call.own("talk").need("befriended"), call.now, 8);
}

}  // namespace

// Most polls find nothing due, and change nothing.
void Gossip::catchUp(Call& call) {
    constexpr int64_t lookAhead = 30 * Calendar::minute;
    const GossipState& known = std::as_const(call.area()).state<GossipState>();
    const bool talksGoOn = call.now >= known.quietUntil;
    if (!talksGoOn && std::ranges::none_of(known.due, [&](const auto& line) { return line.at <= call.now; })) return;

    Lines lines;
    if (talksGoOn) {
        const int64_t until = known.until;
        writeLetters(call, until);
        int64_t next = call.now + lookAhead;
        for (const Doing& letter : People::doings(call, letterWriting(call), call.now, next))
            next = std::min(next, letter.at);
        for (const GossipState::Due& line : allTalksBetween(call, std::max(until, call.now - worldRemembers), next)) {
            if (line.at <= call.now)
                lines.push_back(line);
            else
                next = std::min(next, line.at);
        }
        auto& state = call.area().state<GossipState>();
        state.until = call.now;
        state.quietUntil = next;
    }
    std::erase_if(call.area().state<GossipState>().due, [&](const GossipState::Due& line) {
        if (line.at <= call.now) lines.push_back(line);
        return line.at <= call.now;
    });
    std::ranges::stable_sort(lines, {}, &GossipState::Due::at);
    for (const GossipState::Due& line : lines)
        if (const Account* speaker = People::find(call, line.uid))
            Chat::say(call, *speaker, {.time = line.at, .listener = line.listener, .say = line.say});
}

void Gossip::hearNews(Call& call, const std::vector<std::string>& segments) {
    std::string whole, what;
    std::vector<std::string> names;
    for (const std::string& segment : segments) {
        const std::string text = segment.substr(0, segment.rfind('|'));
        whole += text;
        if (segment != text) names.push_back(text);
    }
    if (names.empty()) return;
    for (const Json& row : call.own("talk").need("news").items()) {
        if (whole.find(row["of"].toText()) == whole.npos) continue;
        const Slots slots{{"{who}", names.front()}, {"{what}", names.back()}};
        speakUp(call, worldTalk(call), Chat::world, row["lines"].items(), slots, seedOf(whole, call.now));
        return;
    }
}

void Gossip::hear(Call& call, const std::string& listener, const std::string& said) {
    constexpr double oftenAnswered = 0.9;
    const bool asks = Words::names(said, call.own("talk").need("asks"));
    if (People::isMadeUp(listener)) {
        if (!asks && isAboutToWrite(call, listener, call.account.uid)) return;
        const int64_t thinks = 5 + int64_t(seedOf(said, call.now) % 18);
        return write(call, listener, call.account, answersTo(call, "replies", said, asks), call.now, thinks);
    }
    const uint64_t seed = seedOf(said, call.now);
    const Guild* guild = listener == Chat::guild ? guildOf(call, call.account.uid) : nullptr;
    if ((listener != Chat::world && !guild) || (!asks && !Random(seed).chance(oftenAnswered))) return;
    Json lines = guild && asks ? Words::rowFor(call.own("talk").need("guild_asked"), said) : Json();
    if (!lines.exists()) lines = answersTo(call, "answers", said, asks);
    const Talk talk = guild ? guildTalk(call, *guild) : worldTalk(call);
    const Slots slots{{"{who}", call.account.property.username}};
    if (!speakUp(call, talk, listener, lines.items(), slots, seed + 1) && guild && asks)
        answerLater(call, talk, lines.items(), slots);
}

void addGossip(Routes& routes) {
    routes.on(Req::MainNoticeWorld, [](Call& call) {
        welcome(call);
        Gossip::catchUp(call);
    });
    routes.on(Req::FriendAddFriend, greetNewFriend);
}
