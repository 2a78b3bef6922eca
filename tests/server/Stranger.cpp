#include "server/Stranger.h"

#include <algorithm>

#include "server/Logic.h"

namespace {

constexpr char area[] = "11";

// Of a text like "21_card", all others with as many digits look the same.
std::string lookOf(std::string text) {
    std::ranges::replace_if(
        text, [](unsigned char letter) { return std::isdigit(letter); }, '0');
    return text;
}

Json nested(Json inner, int levels, bool inObjects) {
    for (; levels > 0; --levels) inner = inObjects ? Json{{"1", inner}} : Json::array({inner});
    return inner;
}

std::vector<std::pair<std::string, Json>> hostileValues(const Json& sound, size_t many) {
    std::string patches;  // what the server takes out of ids
    for (size_t i = 0; i < 2 * many; ++i) patches += "patch";
    return {{"missing", {}},
            {"as text", "x"},
            {"as a flag", true},
            {"as a list", Json::array({sound})},
            {"as a record", Json{{"1", sound.orElse(1)}}},
            {"huge", INT64_MAX},
            {"long", std::string(10 * many, 'x')},
            {"of patches", patches},
            {"like a gap in a text", "{who}"},
            {"with many entries", Json::array(std::vector(many, sound.orElse(1)))},
            {"nested in lists", nested(sound.orElse(1), 15, false)},
            {"nested in records", nested(sound.orElse(1), 15, true)},
            {"nested beyond reading", nested(sound.orElse(1), 62, true)},
            {"negative", -1},
            {"hugely negative", INT64_MIN}};
}

}  // namespace

Stranger::Stranger(World& world, int64_t now) : world_(world), now_(now) {
    for (const char* openId : {"neighbour", "stranger"}) {
        identity_ = {{"open_id", openId}, {"area_id", area}};
        const Json reply = send({Req::KREQLOGIN, "login", {}}, now);
        identity_ = identity_.with("uid", reply["data"]["uid"]);
        send({Req::SlgChooseCategory, "settle", {{"category", 1}}}, now);
        gather(reply["data"]["uid"]);
    }
    // What an area shares is made when somebody first looks at it.
    for (const auto& [request, handler] : allRoutes().handlers)
        if (Requests::methodOf(request).ends_with("info")) send({request, "look", {}}, now);
    gather(Accounts::saved(world.accounts.byUid().at(identity_["uid"].toText())));
    gather(Accounts::saved(world.accounts.area(area)));
    for (const auto& board : allRoutes().boards) gather(board.type);
    for (const char* word : {"world", "guild", "pass", "refuse"}) gather(word);
}

// Records hold thousands of ids that look alike, and many texts that are none.
void Stranger::gather(const Json& record) {
    const auto add = [this](const std::string& text) {
        const bool isId = std::ranges::all_of(
            text, [](unsigned char letter) { return std::isdigit(letter) || std::islower(letter) || letter == '_'; });
        if (isId && text.size() < 20 && looks_.insert(lookOf(text)).second) finds_.push_back(text);
    };
    if (record.isText() || record.isNumber()) add(record.toText());
    if (record.isArray())
        for (const Json& item : record.items()) gather(item);
    for (const auto& [key, value] : record.members()) {
        if (std::ranges::any_of(key, [](unsigned char letter) { return std::isdigit(letter); })) add(key);
        gather(value);
    }
}

Json Stranger::send(const Attack& attack, int64_t now) {
    return answerRequest(world_, allRoutes(),
                         {.request = attack.request,
                          .method = std::string(Requests::methodOf(attack.request)),
                          .target = {},
                          .fields = Incoming::parse(identity_.with(attack.fields).dump()),
                          .retrytime = ++retry_,
                          .trusted = true},
                         now);
}

Stranger::Outcome Stranger::tryOut(Request request, const Json& fields) {
    const bool isKnown = !Requests::has(request, Requests::infoServer);
    Call call{world_, now_, identity_.with(fields),
              isKnown ? world_.accounts.byUid().at(identity_["uid"].toText()) : Account{}};
    Outcome outcome;
    try {
        for (auto [row, end] = allRoutes().handlers.equal_range(request); row != end; ++row) row->second(call);
        outcome.isAccepted = true;
    } catch (const Refusal& refusal) {
        outcome.refusal = refusal.message;
    } catch (const std::exception& fault) {  // shows again when it is sent
        outcome.refusal = fault.what();
    }
    outcome.asked = call.fields.asked();
    return outcome;
}

// What is accepted, what makes the handlers ask on, or else what they refuse for the rarest reason: most values are
// simply no such thing. Where the field may be missing, a few tries must do.
Json Stranger::bestFor(Request request, const Json& fields, const std::string& name, const Outcome& without) {
    constexpr size_t fewTries = 15;
    std::vector<std::pair<Json, Outcome>> tries;
    std::map<std::string, int64_t> reasons;
    for (const bool asList : {false, true})
        for (const Json& find : finds_) {
            if (without.isAccepted && tries.size() >= fewTries) break;
            const Json value = asList ? Json::array({find}) : find;
            Outcome outcome = tryOut(request, fields.with(name, value));
            if (outcome.isAccepted && !without.isAccepted) return value;
            ++reasons[outcome.refusal];
            tries.push_back({value, std::move(outcome)});
        }
    return std::ranges::max_element(tries, {},
                                    [&](const auto& one) {
                                        const Outcome& outcome = one.second;
                                        return std::tuple(outcome.isAccepted, outcome.asked.size(),
                                                          -reasons.at(outcome.refusal));
                                    })
        ->first;
}

Json Stranger::soundFieldsOf(Request request) {
    Json fields = Json::object();
    std::set<std::string> settled;
    if (!Requests::has(request, Requests::infoServer)) settled = {"open_id", "area_id", "uid"};
    for (;;) {
        const Outcome outcome = tryOut(request, fields);
        const auto next =
            std::ranges::find_if(outcome.asked, [&](const auto& name) { return !settled.contains(name); });
        if (next == outcome.asked.end()) {
            ++lookedAt;
            accepted += outcome.isAccepted;
            return fields;
        }
        settled.insert(*next);
        fields = fields.with(*next, bestFor(request, fields, *next, outcome));
    }
}

std::vector<Stranger::Attack> Stranger::attacksOn(Request request) {
    const Json sound = soundFieldsOf(request);
    const std::string method(Requests::methodOf(request));
    std::vector<Attack> attacks{{request, method, sound}};
    for (const auto& [field, value] : sound.members())
        for (const auto& [how, hostile] : hostileValues(value, many))
            attacks.push_back({request, method + ' ' + field + ' ' + how, sound.with(field, hostile)});
    return attacks;
}
