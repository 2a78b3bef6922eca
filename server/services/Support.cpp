/*
 * Answers the three chat requests of the customer service. Each request finds the account by its
 * uid, works on the conversation in that account's state and returns the lines whose time has
 * come. A staff answer is stored together with the player's message but dated ahead, so no timer
 * is needed: a later request simply finds it due.
 */
#include "server/services/Support.h"

#include <algorithm>

#include "engine/base/Url.h"
#include "rules/protocol/TypedText.h"
#include "server/Call.h"
#include "server/families/social/Words.h"

namespace {

constexpr std::string_view createRoom = "/cuschat_create_room", chat = "/cuschat_chat", get = "/cuschat_get";
constexpr size_t linesKept = 100;
constexpr int player = 1, staff = 2;

struct Petition {
    SAVED_AS("support")

    struct Line {
        int side = player;
        std::string msg;
        int64_t create_time = 0;  // an answer that lies ahead is still being written
        RECORD(side, msg, create_time)
    };

    std::vector<Line> lines;
    RECORD(lines)

    void add(const Line& line) {
        // The oldest line makes room, so a saved conversation stays within 100 lines.
        if (lines.size() >= linesKept) lines.erase(lines.begin());
        lines.push_back(line);
    }
};

// What hasn't been said yet fits best.
std::string answerTo(const Petition& petition, std::string_view said, const Json& own) {
    std::vector<Json> texts = Words::rowFor(own.need("answers"), said).items();
    for (const Json& text : own.need("otherwise").items()) texts.push_back(text);
    for (const Json& text : texts)
        if (std::ranges::count(petition.lines, text.toText(), &Petition::Line::msg) == 0) return text.toText();
    // Once each text has been said, the first one is repeated. The two lists together must hold at
    // least one text.
    return texts.front().toText();
}

}  // namespace

bool Support::serves(std::string_view path) {
    return path == createRoom || path == chat || path == get;
}

Json Support::answer(World& world, std::string_view path, std::string_view query, int64_t now) {
    const QueryFields fields = parseQuery(query);
    const auto known = world.accounts.byUid().find(fieldOf(fields, "uid").value_or(""));
    if (known == world.accounts.byUid().end()) return {};
    const Json own = world.content.own("talk").need("support");
    Account account = known->second;
    auto& petition = account.state<Petition>();
    const size_t before = petition.lines.size();

    // Only an empty conversation gets the greeting, so entering the room again doesn't repeat it.
    if (path == createRoom && petition.lines.empty()) petition.add({staff, own.need("greeting").needText(), now});
    if (const std::string said = TypedText::line(fieldOf(fields, "msg").value_or("")); path == chat && !said.empty()) {
        // Whoever goes on before the answer gets one for all.
        std::erase_if(petition.lines, [&](const Petition::Line& line) { return line.create_time > now; });
        petition.add({player, said, now});
        const Json pause = own.need("pause");
        // The length of the message in bytes picks the pause, from the first bound up to just
        // below the second. With bounds 3 and 8, 12 bytes give 3 + 12 % 5 = 5. The second bound
        // must be the greater one.
        const int64_t writes = pause[0].needInt() + int64_t(said.size()) % (pause[1].needInt() - pause[0].needInt());
        // Pending answers are erased by now, so a text that the player never saw may be picked
        // again.
        petition.add({staff, answerTo(petition, said, own), now + writes});
    }
    // In a full conversation a chat drops as many lines as it adds, so the size alone wouldn't
    // show the change.
    if (path != get && (petition.lines.size() != before || path == chat)) world.accounts.keep(account);

    std::vector<Json> lines;
    for (const Petition::Line& line : petition.lines)
        if (line.create_time <= now) lines.push_back(toJson(line));
    return Json::array(lines);
}
