#include "server/Logic.h"

#include <algorithm>

namespace {

Json viewsOf(const std::map<std::string, Routes::View>& views, const Account& account, const Content& content) {
    std::vector<Json::Member> members;
    for (const auto& [key, view] : views) members.push_back({key, view(account, content)});
    return Json::object(members);
}

Json propertyOf(const Account& account, const Routes& routes, const Content& content) {
    return toJson(account.property)
        .with(toJson(account.purse))
        .with(viewsOf(routes.property, account, content))
        .with("red_point", viewsOf(routes.redPoints, account, content));
}

// A state that was only looked at is no change.
template <class T>
bool differs(const T& now, const T& before) {
    return !alike(now, before) || !now.hasStatesLike(before);
}

// `data` with the account's property and its blocks: all of them, or those that differ from `known`.
Json withState(const Json& data, const Account& account, const Account* known, const Routes& routes,
               const Content& content) {
    if (account.uid.empty()) return data;
    std::vector<Json::Member> state{{"property", propertyOf(account, routes, content)}};
    if (known && !differs(account, *known)) return data.with(Json::object(state));
    for (const auto& [key, view] : routes.blocks)
        if (Json block = view(account, content); !known || block != view(*known, content))
            state.push_back({key, std::move(block)});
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
    Accounts& store = call.world.accounts;
    std::vector<const Account*> accounts;
    std::vector<const Area*> areas;
    for (auto& [uid, other] : call.others) {
        Account untouched = store.byUid().at(uid);
        untouched.catchUp(call.now, call.content());
        if (!differs(other, untouched)) continue;
        other.changedByOthers = true;
        accounts.push_back(&other);
    }
    for (const auto& [id, area] : call.areas)
        if (differs(area, store.area(id))) areas.push_back(&area);

    const bool changed = differs(call.account, before);
    const bool needsReceipt = !before.uid.empty() && !isPolled(in) && (changed || !accounts.empty() || !areas.empty());
    if (needsReceipt) call.account.addReceipt({in.retrytime, in.method, call.data});
    if (changed || needsReceipt) accounts.push_back(&call.account);
    store.keep(accounts, areas);
}

void noteLevelUp(Call& call, const Account& before) {
    if (before.uid.empty() || call.account.property.lv <= before.property.lv) return;
    const Json levels{{"old_lv", before.property.lv}, {"new_lv", call.account.property.lv}};
    call.reply("client_message", call.data["client_message"].with("lv_up", levels));
}

// The handlers' data with what the client has yet to hear of its account, which was `saved` when it last heard.
Json dataOf(Call& call, const Routes& routes, const Account& saved) {
    if (call.blocks == Call::Blocks::none) return call.data;
    if (call.blocks == Call::Blocks::property)
        return call.data.with("property", propertyOf(call.account, routes, call.content()));
    const bool all = std::exchange(call.account.changedByOthers, false) || call.blocks == Call::Blocks::all;
    return withState(call.data, call.account, all ? nullptr : &saved, routes, call.content());
}

// The data of a success. `sender` is `saved` brought up to now; both have no uid at the info server.
Json act(World& world, const Routes& routes, const Incoming& in, const Account& saved, const Account& sender,
         int64_t now) {
    // The reply that was lost may have held any block, and what it said of the account may be out of date by now.
    if (const Receipt* receipt = receiptFor(in, sender))
        return withState(receipt->data, sender, nullptr, routes, world.content);

    require(in.request && routes.handlers.contains(*in.request), "This server doesn't offer that.");
    Call call{world, now, in.fields, sender};
    if (isPolled(in)) call.blocks = Call::Blocks::none;
    for (auto [row, end] = routes.handlers.equal_range(*in.request); row != end; ++row) row->second(call);
    noteLevelUp(call, sender);
    const Json data = dataOf(call, routes, saved);
    keepChanges(call, in, sender);
    return data;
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
            sender = saved = senderOf(in, world.accounts);
            world.lastCalls[sender.uid] = now;
            sender.catchUp(now, world.content);
            saved.caughtUpTo = sender.caughtUpTo;  // no news for the client
        }
        return envelope(ReturnCode::success, act(world, routes, in, saved, sender, now), now);
    } catch (const Refusal& refusal) {
        const Json data{{"msg", refusal.message}};
        if (refusal.code != ReturnCode::toastAndMerge) return envelope(refusal.code, data, now);
        // Who asks for what can't be had has a wrong picture of the account.
        return envelope(refusal.code, withState(data, sender, nullptr, routes, world.content), now);
    }
}
