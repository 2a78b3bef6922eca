// What players say to each other. The lines come over the chat's own connection, as requests `ChatSendSay`.

#include "server/families/social/Chat.h"

#include <algorithm>

#include "rules/protocol/TypedText.h"
#include "server/Routes.h"
#include "server/families/guild/Guilds.h"
#include "server/families/social/Friends.h"
#include "server/families/social/Gossip.h"
#include "server/people/People.h"

namespace {

constexpr size_t linesKept = 100;      // of each channel
constexpr int64_t breath = 60;         // seconds
constexpr size_t linesInABreath = 10;  // more than a client ever sends

Json speakerOf(const Account& account) {
    const Property& property = account.property;
    return {{"area_id", account.areaId},
            {"uid", account.uid},
            {"name", property.username},
            {"leader_id", property.leader},
            {"lv", property.lv},
            {"viplv", account.vipLv},
            {"pelu_vip", property.pelu_vip},
            {"avatar_info", toJson(property.avatar_info)},
            {"shaper", property.shaper}};
}

void keep(Chat::Lines& lines, const Chat::Line& line) {
    if (lines.size() >= linesKept) lines.erase(lines.begin());
    lines.push_back(line);
}

// With him to whom the lines belong.
std::string partnerIn(const Chat::Line& line, const std::string& owner) {
    return line.listener == owner ? line.uid() : line.listener;
}

// His talks share the space: the longest loses its oldest line, so that no partner pushes out the others.
void keepPrivate(Chat::Lines& lines, const std::string& owner, const Chat::Line& line) {
    if (lines.size() >= linesKept) {
        std::map<std::string, size_t> lengths;
        for (const Chat::Line& old : lines) ++lengths[partnerIn(old, owner)];
        const auto longest = std::ranges::max_element(lengths, {}, [](const auto& talk) { return talk.second; });
        lines.erase(
            std::ranges::find(lines, longest->first, [&](const Chat::Line& old) { return partnerIn(old, owner); }));
    }
    lines.push_back(line);
}

bool hasBlocked(const Call& call, std::string_view listener, const std::string& speaker) {
    const Account* account = People::find(call, listener);
    return account && account->state<Friends>().blocked.contains(speaker);
}

// Seconds until this player may go on, when he has said too much at once; else this line counts.
int64_t mustWait(const Call& call) {
    std::vector<int64_t>& times = call.world.lastLines[call.account.uid];
    std::erase_if(times, [&](int64_t time) { return time <= call.now - breath || time > call.now; });
    if (times.size() >= linesInABreath) return times.front() + breath - call.now;
    times.push_back(call.now);
    return 0;
}

// Only a member speaks for a guild, and what he tells of it is the guild's own.
Json postOf(Call& call) {
    const Json post = call.fields["gContent"];
    const Guild* guild = post.exists() ? guildOf(call, call.account.uid) : nullptr;
    if (!guild || post["guid"].toText() != guild->guid) return {};
    return {{"guid", guild->guid}, {"name", guild->name}, {"apply_condition", conditionOf(*guild)}};
}

// The player's friends as the chat lists them. The friend list's own request would take the red tip away.
void listFriends(Call& call) {
    std::vector<Json> friends;
    for (const std::string& uid : std::as_const(call.account).state<Friends>().uids)
        if (const Account* player = People::find(call, uid)) friends.push_back(People::headOf(call, *player));
    call.reply("friends", Json::array(friends));
}

void sendSay(Call& call) {
    call.blocks = Call::Blocks::none;  // the chat's connection brings no news of the account
    if (call.fields["lists_friends"].toBool()) return listFriends(call);
    const std::string listener = call.text("listener");
    const std::string say = TypedText::line(call.text("say"));
    require(say.find_first_not_of(' ') != say.npos, "There is nothing to say.");
    require(listener != Chat::guild || !call.account.property.guild_id.empty(), "You are in no guild.");
    require(listener != call.account.uid, "You can't talk to yourself.");
    const bool isPrivate = listener != Chat::world && listener != Chat::guild;
    if (isPrivate) People::namedBy(call, "listener");

    Gossip::catchUp(call);
    if (const int64_t seconds = mustWait(call); seconds > 0) return call.reply("wait_time", seconds);
    const Json number = call.fields["line_id"];
    Chat::say(
        call, call.account,
        {.listener = listener, .say = say, .line_id = number.isNumber() ? number : Json(), .gContent = postOf(call)});
    Gossip::hear(call, listener, say);
}

}  // namespace

Json Chat::Line::frame() const {
    return speaker.with({{"id", id},
                         {"time", time},
                         {"listener", listener},
                         {"say", say},
                         {"line_id", line_id},
                         {"gContent", gContent}});
}

std::vector<const Chat::Line*> Chat::heardBy(const Account& account, int64_t after) const {
    std::vector<const Line*> heard;
    const auto add = [&](const Lines& lines) {
        for (const Line& line : lines)
            if (line.id > after) heard.push_back(&line);
    };
    add(worldLines);
    if (const Channel* guild = guildLines.find(account.property.guild_id)) add(guild->lines);
    if (const Channel* own = privateLines.find(account.uid)) add(own->lines);
    std::ranges::sort(heard, {}, &Line::id);
    return heard;
}

void Chat::say(Call& call, const Account& speaker, Line line) {
    Chat& chat = call.area().state<Chat>();
    line.id = ++chat.latest;
    if (line.time == 0) line.time = call.now;
    line.speaker = speakerOf(speaker);
    if (line.listener == world) return keep(chat.worldLines, line);
    if (line.listener == guild) {
        std::string guid = speaker.property.guild_id;
        if (const Guild* madeUps = guid.empty() ? guildOf(call, speaker.uid) : nullptr) guid = madeUps->guid;
        if (guid.empty()) return;  // he was about to speak, and has left it
        return keep(chat.guildLines[guid].lines, line);
    }
    // What a made-up player says or hears stands with the real one alone, and so does what one says who is blocked: he
    // isn't told.
    for (const std::string& uid : {speaker.uid, line.listener})
        if (!People::isMadeUp(uid) && (uid == speaker.uid || !hasBlocked(call, uid, speaker.uid)))
            keepPrivate(chat.privateLines[uid].lines, uid, line);
}

void addChat(Routes& routes) {
    routes.on(Req::ChatSendSay, sendSay);
}
