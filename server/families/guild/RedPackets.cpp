/*
 * Guild members send packets whose contents are split into random shares at once, and each member
 * may take one share of each packet while it lies there. Player requests, the habits of made-up
 * members and the filling of a guild all go through `sendPacket`, and every grab goes through
 * `grabShare`, so the guild's `RedPackets` state changes in those two alone. `grabShare` takes a
 * share out and answers its award without giving it; handing it over is the caller's part. The
 * request handlers add the price, the award and the reply around them.
 */
#include "server/families/guild/RedPackets.h"

#include <algorithm>

#include "rules/Calendar.h"
#include "server/Purchases.h"
#include "server/people/People.h"

namespace {

// Sending, listing and grabbing all measure a packet's age against this, so they agree on when it
// ends: at exactly two days it is gone.
constexpr int64_t liesFor = 2 * Calendar::day;
constexpr size_t mostGrabs = 30;

// What the player has grabbed, the latest last.
struct GrabbedPackets {
    SAVED_AS("grabbedRedPackets")
    struct Entry {
        std::string name;  // of the packet's sender
        Json award;
        RECORD(name, award)
    };
    std::vector<Entry> entries;
    RECORD(entries)
};

// A packet holds one kind of stuff.
Json::Member contentOf(const Json& row) {
    // Only the first member counts, and `at(0)` needs there to be one. Its key is the kind of
    // stuff, its value the total to split.
    return row.need("other_total_get").members().at(0);
}

// Nothing in one that the tables no longer have.
Json awardOf(const Call& call, const RedPackets::Packet& packet, int64_t share) {
    // The share was fixed at sending, but its kind is read from the table now: share 120 of a row
    // that holds gold becomes {"gold": 120}.
    const Json row = call.table("redenvelopeconfig")[packet.type];
    return row.exists() ? Json{{contentOf(row).key, share}} : Json();
}

// Outdated packets are skipped here, not erased, because this only reads the guild; `sendPacket`
// clears them away.
void tellPackets(Call& call) {
    const Guild& guild = ownGuild(call);
    std::vector<Json::Member> packets;
    for (const auto& [id, packet] : guild.state<RedPackets>().packets) {
        const Json row = call.table("redenvelopeconfig")[packet.type];
        if (call.now >= packet.time + liesFor || !row.exists()) continue;
        // `red_get_num` carries the shares that are still there, while `records` maps each
        // grabber's uid to what he got.
        packets.push_back({id,
                           {{"red_type", packet.type},
                            {"username", People::nameOf(call, packet.sender)},
                            {"total_red_nums", row["red_num"]},
                            {"red_get_num", toJson(packet.shares)},
                            {"records", toJson(packet.grabbed)},
                            {"time", packet.time}}});
    }
    addToGuild(call, "envelope_system",
               {{"red_envelope", Json::object(packets)},
                {"my_red_envelope",
                 {{"today_send_times", amountIn(call.account.today, PurchaseKind::of("guidRed").countField)},
                  {"envelope_record", toJson(std::as_const(call.account).state<GrabbedPackets>().entries)}}}});
}

void handleSending(Call& call) {
    Guild& guild = ownGuildForEvents(call);
    const std::string type = call.text("red_type");
    const Json row = call.rowNamedBy("red_type", call.table("redenvelopeconfig"));
    require(call.account.vipLv >= row["need_vip"].toInt(), "Your VIP level doesn't allow that packet.");
    // The same kind of purchase is named in `tellPackets`, which reads its count for
    // `today_send_times`; the two names must stay alike.
    buyDaily(call, PurchaseKind::of("guidRed"));
    call.payAll(row["send_cost"]);
    sendPacket(call, guild, call.account.uid, type, call.world.random);
    call.award(row["send_produce"]);
    call.deed("guild_red_packet");
    tellPackets(call);
}

void handleGrab(Call& call) {
    Guild& guild = ownGuildForEvents(call);
    const std::string id = call.text("red_id");
    const Json award = grabShare(call, guild, call.account.uid, id);
    if (award.exists()) {
        call.award(award);
        // `grabShare` has just found this id and leaves a packet in place even when its last share
        // goes, so `[]` can't add an empty packet here.
        const std::string sender = guild.state<RedPackets>().packets[id].sender;
        auto& entries = call.account.state<GrabbedPackets>().entries;
        entries.push_back({People::nameOf(call, sender), award});
        // One entry comes in per grab, so dropping a single one from the front keeps the list at
        // 30.
        if (entries.size() > mostGrabs) entries.erase(entries.begin());
    } else {
        sayTooLate(call, "Others were quicker: nothing is left.");
    }
    // Told after a failed grab too, so that the player sees what has become of the packets.
    tellPackets(call);
}

// An id that is unknown or already cleared away yields an empty list, not a refusal. Grabbers
// whose account isn't found are left out.
void tellGrabbers(Call& call) {
    const Guild& guild = ownGuild(call);
    const auto& packets = guild.state<RedPackets>().packets;
    const auto packet = packets.find(call.text("red_id"));
    std::vector<std::pair<int64_t, Json>> ranked;
    if (packet != packets.end())
        for (const auto& [uid, share] : packet->second.grabbed)
            if (const Account* player = People::find(call, uid))
                ranked.push_back(
                    {share, People::headOf(call, *player).with("red_envelope", awardOf(call, packet->second, share))});
    // Compares the shares alone, the largest first. Equal shares keep the map's order by uid: a 5,
    // b 9, c 5 becomes b, a, c.
    std::ranges::stable_sort(ranked, std::greater{}, [](const auto& one) { return one.first; });
    std::vector<Json> rows;
    for (const auto& [share, row] : ranked) rows.push_back(row);
    call.result({{"total", Json::array(rows)}});
}

// Members who top up send one now and then, and each grabs what lies there when he looks in.
void sendAsHabit(Call& call, const Doing& doing) {
    Guild* guild = guildOf(call, doing.uid);
    if (!guild) return;
    // The seed decides both the type and the split, so the world's own random numbers aren't used.
    // Nothing is paid or counted here, unlike in `handleSending`.
    Random luck(doing.seed);
    std::vector<std::string> types;
    for (const auto& [type, row] : call.table("redenvelopeconfig").members())
        if (People::of(call, doing).vipLv >= row["need_vip"].toInt()) types.push_back(type);
    if (!types.empty()) sendPacket(call, *guild, doing.uid, luck.pick(types), luck);
}

// Takes one share of every packet that still waits for him. The awards are dropped, so all that
// changes is what is left for others. `grabShare` neither adds nor removes packets, which keeps
// this loop over the map valid.
void grabAsHabit(Call& call, const Doing& doing) {
    Guild* guild = guildOf(call, doing.uid);
    if (!guild) return;
    for (const auto& [id, packet] : std::as_const(*guild).state<RedPackets>().packets)
        if (packet.waitsFor(doing.uid, call.now)) grabShare(call, *guild, doing.uid, id);
}

bool waitsForAny(const Account& account, const Area& area) {
    const Guild* own = guildOf(account, area);
    return own && account.property.can_join_guild_active &&
           std::ranges::any_of(own->state<RedPackets>().packets, [&](const auto& packet) {
               // There is no `Call` here to give the time, so the account's own `caughtUpTo`
               // stands for now.
               return packet.second.waitsFor(account.uid, account.caughtUpTo);
           });
}

}  // namespace

// The sender isn't excluded: he may take one share of his own packet.
bool RedPackets::Packet::waitsFor(std::string_view uid, int64_t now) const {
    return now < time + liesFor && !shares.empty() && !grabbed.contains(uid);
}

// Needs `total` to be at least `count`, or there is no valid range to draw from. The parts add up
// to `total`, as the last one takes whatever remains. With 10 in 3 parts, the first is drawn from
// 1 to 5, say 4; the second, of the 6 left, from 1 to 5, say 2; the last is 4.
std::vector<int64_t> sharesOf(int64_t total, int64_t count, Random& random) {
    std::vector<int64_t> shares;
    for (int64_t left = count; left > 0; --left) {
        // `most` leaves 1 for each part still to come. `fair` is twice the average less one, so a
        // draw from 1 up to it comes to about the average, and early parts don't eat up the rest.
        const int64_t most = total - (left - 1), fair = std::max<int64_t>(2 * total / left - 1, 1);
        shares.push_back(left == 1 ? total : random.between(1, std::min(most, fair)));
        total -= shares.back();
    }
    // Shares are handed out from the back, so without this the first to grab would get the
    // remainder each time.
    random.shuffle(shares);
    return shares;
}

void sendPacket(Call& call, Guild& guild, const std::string& uid, const std::string& type, Random& random) {
    RedPackets& state = guild.state<RedPackets>();
    // The one place where old packets are removed. They stay in the saved state until somebody
    // sends again, which is why readers check the time themselves.
    std::erase_if(state.packets, [&](const auto& one) { return call.now >= one.second.time + liesFor; });
    const Json row = call.table("redenvelopeconfig").need(type);
    // `lastId` only grows, so an id isn't used again after its packet is erased, and a late
    // request can't hit a newer one.
    state.packets[std::to_string(++state.lastId)] = {
        .type = type,
        .sender = uid,
        .time = call.now,
        .shares = sharesOf(contentOf(row).value.toInt(), row.need("red_num").needInt(), random)};
    guild.write(call.now, People::nameOf(call, uid) + " has sent a red packet.");
}

Json grabShare(Call& call, Guild& guild, const std::string& uid, std::string_view packetId) {
    auto& packets = guild.state<RedPackets>().packets;
    const auto found = packets.find(packetId);
    // An unknown id, an outdated or emptied packet and a second try by the same member all end
    // here, with nothing changed.
    if (found == packets.end() || !found->second.waitsFor(uid, call.now)) return {};
    RedPackets::Packet& packet = found->second;
    const int64_t share = packet.shares.back();
    packet.shares.pop_back();
    // This entry is what bars him from a second share, and what `tellGrabbers` lists later.
    packet.grabbed[uid] = share;
    return awardOf(call, packet, share);
}

void addRedPackets(Routes& routes) {
    routes.on(Req::GuildMyRedEnvelope, tellPackets);
    routes.on(Req::GuildSendRedEnvelope, handleSending);
    routes.on(Req::GuildGetRedEnvelope, handleGrab);
    routes.on(Req::GuildRedEnvelopeDetail, tellGrabbers);
    routes.on(Req::MainNoticeWorld, [](Call& call) {
        // `tellPackets` works on the sender's own guild, so players without one are kept out
        // first.
        if (call.fields["envelope_data"].toBool() && guildOf(call, call.account.uid)) tellPackets(call);
    });
    routes.redPoints["red_envelope"] = [](const Account& account, const Content&, const Area& area) {
        return waitsForAny(account, area);
    };
    routes.whenGuildIsFull([](Call& call, Guild& guild) {
        // A guild without a deputy gets no packets.
        const std::string sender = guild.holderOf(GuildPosts::deputy);
        for (const char* type : {"gold_2", "stone_1"})
            if (!sender.empty()) sendPacket(call, guild, sender, type, call.world.random);
    });
    routes.guildHabit({.name = "guild_red_send", .aDay = 0.15}, sendAsHabit);
    routes.guildHabit({.name = "guild_red_grab", .aDay = 2.5}, grabAsHabit);
}
