#include "server/Logic.h"

#include <algorithm>

#include "server/AreaClock.h"
#include "server/families/player/Mailbox.h"
#include "server/records/Changes.h"

namespace {

// An account and its area, as the views look at them.
struct Standing {
    Standing(const Account& of, const Area& there, const Content& tables) : account(of), area(there), content(tables) {}

    Json show(const Routes::View& view) const { return view(account, content, area); }
    Json show(const std::map<std::string, Routes::View>& views) const {
        std::vector<Json::Member> members;
        for (const auto& [key, view] : views) members.push_back({key, show(view)});
        return Json::object(members);
    }
    Json property(const Routes& routes) const {
        return toJson(account.property)
            .with(toJson(account.purse))
            .with(show(routes.property))
            .with("red_point", show(routes.redPoints));
    }

    const Account& account;
    const Area& area;
    const Content& content;
};

// `data` with the account's property and its blocks: all of them, or those that differ from `known`.
Json withState(const Json& data, const Standing& now, const Standing* known, const Routes& routes) {
    if (now.account.uid.empty()) return data;
    std::vector<Json::Member> state{{"property", now.property(routes).with(data["property"])}};
    const bool accountChanged = !known || differs(now.account, known->account);
    const bool areaChanged = !known || differs(now.area, known->area);
    for (const auto& [key, view] : routes.blocks) {
        if (!accountChanged && !(areaChanged && view.readsArea)) continue;
        if (Json block = now.show(view); !known || block != known->show(view)) state.push_back({key, std::move(block)});
    }
    return data.with(Json::object(state));
}

bool isPolled(const Incoming& in) {
    return in.request && Requests::has(*in.request, Requests::polled);
}

const Account& senderOf(const Incoming& in, const Accounts& accounts) {
    const Account* account = accounts.find(in.fields["open_id"].toText(), in.fields["area_id"].toText());
    require(account && account->uid == in.fields["uid"].toText(), "Please log in again.", ReturnCode::loginAgain);
    return *account;
}

const Receipt* receiptFor(const Incoming& in, const Account& account) {
    for (const auto& [number, receipt] : account.receipts)
        if (receipt.retrytime == in.retrytime && receipt.method == in.method) return &receipt;
    return nullptr;
}

// A request that changed nothing needs no receipt: its resend may as well run again.
void keepChanges(Call& call, const Incoming& in, const Account& before) {
    Changes changes(call);
    const bool changed = differs(call.account, before);
    const bool needsReceipt = !before.uid.empty() && !isPolled(in) && (changed || !changes.none());
    if (needsReceipt) call.account.addReceipt({in.retrytime, in.method, call.data});
    if (changed || needsReceipt) changes.accounts.push_back(&call.account);
    call.world.accounts.keep(changes.accounts, changes.areas);
}

int64_t coinsSpent(const Account& account) {
    return amountIn(account.deeds.total, "coin_spent");
}

// Between the picture and the tap midnight may have come, or a reply been lost.
void takeNoMoreThanShown(const Call& call, const Account& before, const Incoming& in) {
    if (before.uid.empty()) return;  // he logs in
    const int64_t taken = coinsSpent(call.account) - coinsSpent(before);
    if (const Json shown = in.fields["shown_coin"]; shown.exists())
        return require(taken <= shown.toInt(), "The price has changed, my lord. Please look again.");
    if (taken <= 0 || !call.world.onUnsaidPrice) return;
    call.world.onUnsaidPrice(in.method, taken);
    throw std::logic_error(in.method + " takes diamonds, and doesn't say what was shown");
}

void noteLevelUp(Call& call, const Account& before) {
    const int levels = call.account.property.lv - before.property.lv;
    if (before.uid.empty() || levels <= 0) return;
    const Json record{{"old_lv", before.property.lv},
                      {"new_lv", call.account.property.lv},
                      {"stamina", levels * call.own("player")["stamina_of_a_level"].toInt()}};
    call.reply("client_message", call.data["client_message"].with("lv_up", record));
}

Area areaOf(const Account& account, const Accounts& accounts) {
    return account.areaId.empty() ? Area{} : accounts.area(account.areaId);
}

// The handlers' data with what the client has yet to hear of its account, which was `saved` when it last heard.
Json dataOf(Call& call, const Routes& routes, const Account& saved) {
    if (call.blocks == Call::Blocks::none) return call.data;
    const Area before = areaOf(call.account, call.world.accounts);
    const auto changed = call.areas.find(call.account.areaId);
    const Standing now(call.account, changed == call.areas.end() ? before : changed->second, call.content());
    if (call.blocks == Call::Blocks::property)
        return call.data.with("property", now.property(routes).with(call.data["property"]));
    // Whoever has missed an answer doesn't know what it told of his account.
    const bool all = std::exchange(call.account.changedByOthers, false) || call.blocks == Call::Blocks::all ||
                     call.fields["missed_answer"].toBool();
    const Standing known(saved, before, call.content());
    return withState(call.data, now, all ? nullptr : &known, routes);
}

Json withWholeState(const Json& data, const Account& sender, const World& world, const Routes& routes) {
    return withState(data, {sender, areaOf(sender, world.accounts), world.content}, nullptr, routes);
}

// The data of a success. `sender` is `saved` brought up to now; both have no uid at the info server.
Json act(World& world, const Routes& routes, const Incoming& in, const Account& saved, const Account& sender,
         int64_t now) {
    // The reply that was lost may have held any block, and what it said of the account may be out of date by now.
    if (const Receipt* receipt = receiptFor(in, sender)) return withWholeState(receipt->data, sender, world, routes);

    require(in.request && routes.handlers.contains(*in.request), "This server doesn't offer that.");
    Call call{world, now, in.fields, sender};
    if (isPolled(in)) call.blocks = Call::Blocks::none;
    for (auto [row, end] = routes.handlers.equal_range(*in.request); row != end; ++row) row->second(call);
    takeNoMoreThanShown(call, sender, in);
    noteLevelUp(call, sender);
    if (call.blocks != Call::Blocks::none && !sender.uid.empty())
        for (const Routes::Handler& tell : routes.news) tell(call);
    const Json data = dataOf(call, routes, saved);
    keepChanges(call, in, sender);
    return data;
}

// The sender as he is saved: after all that fell due for his area, and with the mail that has waited there for him.
Account arrive(World& world, const Routes& routes, const Incoming& in, int64_t now) {
    catchUpArea(world, routes, senderOf(in, world.accounts).areaId, now);
    Account sender = senderOf(in, world.accounts);
    if (Area area = world.accounts.area(sender.areaId); collectMail(sender, area, now))
        world.accounts.keep({&sender}, {&area});
    return sender;
}

}  // namespace

Json envelope(int returnCode, const Json& data, int64_t now) {
    return {{"rc", returnCode}, {"server_now", now}, {"data", data}};
}

Json answerRequest(World& world, const Routes& routes, const Incoming& in, int64_t now) {
    Account saved, sender;
    try {
        require(in.trusted && in.fields.isObject() && (in.retrytime > 0 || isPolled(in)),
                "The request is not rightly signed.", ReturnCode::dialog);
        if (!in.request || !Requests::has(*in.request, Requests::infoServer)) {
            sender = saved = arrive(world, routes, in, now);
            world.lastCalls[sender.uid] = now;
            sender.catchUp(now, world.content);
            saved.caughtUpTo = sender.caughtUpTo;  // no news for the client
        }
        return envelope(ReturnCode::success, act(world, routes, in, saved, sender, now), now);
    } catch (const Refusal& refusal) {
        const Json data{{"msg", refusal.message}};
        if (refusal.code != ReturnCode::toastAndMerge) return envelope(refusal.code, data, now);
        // Who asks for what can't be had has a wrong picture of the account.
        return envelope(refusal.code, withWholeState(data, sender, world, routes), now);
    }
}
