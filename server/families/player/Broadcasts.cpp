// What handlers announce to an area, and the poll in which its players hear of it.

#include <algorithm>

#include "server/Routes.h"
#include "server/families/social/Gossip.h"

namespace {

constexpr int64_t freshFor = 10 * 60;  // seconds; who comes later has missed it
constexpr size_t mostKept = 50;

struct Broadcasts {
    SAVED_AS("broadcasts")

    struct Line {
        int64_t time = 0;
        int place = 0;  // a `Broadcast`; a banner's is its key in the reply
        std::vector<std::string> segments{};
        std::set<std::string> heardBy{};
        RECORD(time, place, segments, heardBy)
    };

    std::vector<Line> lines;  // the oldest first
    RECORD(lines)
};

std::string withoutColours(const std::vector<std::string>& segments) {
    std::string text;
    for (const std::string& segment : segments) text += segment.substr(0, segment.rfind('|'));
    return text;
}

// Each banner shows one line at a time: the next waits for the next poll.
void poll(Call& call) {
    std::vector<std::string> marquee;
    std::map<std::string, std::vector<std::string>> banners;
    for (Broadcasts::Line& line : call.area().state<Broadcasts>().lines) {
        if (line.time + freshFor < call.now || line.heardBy.contains(call.account.uid)) continue;
        if (line.place == int(Broadcast::marquee))
            marquee.push_back(withoutColours(line.segments));
        else if (!banners.emplace(std::to_string(line.place), line.segments).second)
            continue;
        line.heardBy.insert(call.account.uid);
    }
    call.reply("roll_label", toJson(marquee));
    call.reply("notice", toJson(banners));
}

}  // namespace

void Call::announce(const std::vector<std::string>& segments, Broadcast place) {
    std::vector<Broadcasts::Line>& lines = area().state<Broadcasts>().lines;
    std::erase_if(lines, [&](const Broadcasts::Line& line) { return line.time + freshFor < now; });
    if (lines.size() >= mostKept) lines.erase(lines.begin());
    lines.push_back({now, int(place), segments});
    Gossip::hearNews(*this, segments);
}

void addBroadcasts(Routes& routes) {
    routes.on(Req::MainNoticeWorld, poll);
}
