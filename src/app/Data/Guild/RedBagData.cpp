/*
 * Keeps the guild's envelopes, the player's own grabs and the flag for the red tip. A reply goes
 * through setRedBagInfo, which rebuilds the lists and then the flag; a red point from the server
 * sets the same flag directly, so whichever came last holds.
 */
#include "app/Data/Guild/RedBagData.h"

#include <algorithm>

#include "app/Data/Module/Fields.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/Awards.h"
#include "app/Network/Replies.h"

void RedBagData::Envelope::update(const Json& record) {
    take(red_type, record["red_type"]);
    take(username, record["username"]);
    take(total_red_nums, record["total_red_nums"]);
    take(time, record["time"]);
    // "red_get_num" is a collection, and its size is the number of shares left.
    restNum = int64_t(record["red_get_num"].size());
    records = record["records"];
}

void RedBagData::Grab::update(const Json& grabbed) {
    record = grabbed;
    awardData = ComFunc::TidyAwardData(grabbed["award"]);
}

RedBagData::RedBagData() {
    Replies& replies = the<Replies>();
    replies.on(*this, {Req::GuildMyRedEnvelope, Req::GuildSendRedEnvelope, Req::GuildGetRedEnvelope},
               [this](const Json& data) { setRedBagInfo(data["guild"]); });
    replies.onRedPoint(*this, "red_envelope", [this](const Json& on) { setMyRedEnvelopeRed(on.toBool()); });
}

void RedBagData::setRedBagInfo(const Json& guild) {
    const Json system = guild["envelope_system"], envelopes = guild["red_envelope"].orElse(system["red_envelope"]);
    if (const Json mine = system["my_red_envelope"]; system.exists()) {
        grabs_ = taken<std::vector<Grab>>(mine["envelope_record"]);
        sentToday_ = mine["today_send_times"].toInt();
    }
    // Has to come before the clear, so that a reply with neither part keeps the list.
    if (!system.exists() && !envelopes.exists()) return;
    envelopes_.clear();
    for (const auto& [id, record] : envelopes.members()) {
        // The id is the member's key, and update doesn't set it.
        envelopes_.push_back({.redId = id});
        envelopes_.back().update(record);
    }
    // Latest first; envelopes of the same time keep the order they came in.
    std::ranges::stable_sort(envelopes_, std::greater(), &Envelope::time);
    red_ = std::ranges::any_of(envelopes_, [](const Envelope& one) { return one.canGrab(user().uid_); });
}

const RedBagData::Envelope* RedBagData::envelope(std::string_view redId) const {
    const auto found = std::ranges::find(envelopes_, redId, &Envelope::redId);
    // The pointer leads into envelopes_, which setRedBagInfo rebuilds, so look the envelope up
    // again after a reply.
    return found == envelopes_.end() ? nullptr : &*found;
}
