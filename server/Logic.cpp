#include "server/Logic.h"

#include <algorithm>

namespace {

constexpr size_t receiptsKept = 32;

Json propertyOf(const Account& account, const Routes& routes, const Content& content) {
    const Json rules = content.own("player");
    const int lv = account.property.lv;
    const bool topLevel = lv >= content.table("mainconfig")["max_leader_lv"].toInt(lv + 1);
    const int64_t levelSpan = rules.need("exp_of_level_1").needInt() + (lv - 1) * rules.need("exp_step").needInt();

    std::vector<Json::Member> redPoints;
    for (const auto& [key, view] : routes.redPoints) redPoints.push_back({key, view(account, content)});
    return toJson(account.property)
        .with(toJson(account.purse))
        .with({{"now_lv_exp", topLevel ? -1 : account.exp},
               {"next_lv_gap", topLevel ? 0 : levelSpan - account.exp},
               {"next_viplv_need_coin", rules.need("vip_spans")[size_t(account.vipLv)].toInt()},
               {"red_point", Json::object(redPoints)}});
}

// `data` with the account's property and its blocks: all of them, or those that differ from `known`.
Json withState(const Json& data, const Account& account, const Account* known, const Routes& routes,
               const Content& content) {
    if (account.uid.empty()) return data;
    std::vector<Json::Member> state{{"property", propertyOf(account, routes, content)}};
    for (const auto& [key, view] : routes.blocks)
        if (Json block = view(account, content); !known || block != view(*known, content))
            state.push_back({key, std::move(block)});
    return data.with(Json::object(state));
}

const Account& senderOf(const Incoming& in, const Accounts& accounts) {
    const Account* account = accounts.find(in.fields["open_id"].toText(), in.fields["area_id"].toText());
    require(account && account->uid == in.fields["uid"].toText(), "Please log in again.", ReturnCode::loginAgain);
    return *account;
}

const Receipt* receiptFor(const Incoming& in, const Account& account) {
    const auto found = std::ranges::find_if(account.receipts, [&](const Receipt& receipt) {
        return receipt.retrytime == in.retrytime && receipt.method == in.method;
    });
    return found == account.receipts.end() ? nullptr : &*found;
}

// A request that changed nothing needs no receipt: its resend may as well run again.
void keepChanges(Call& call, const Incoming& in, const Account& before) {
    if (toJson(call.account) == toJson(before)) return;
    std::vector<Receipt>& receipts = call.account.receipts;
    if (!before.uid.empty()) receipts.push_back({in.retrytime, in.method, call.data});
    if (receipts.size() > receiptsKept) receipts.erase(receipts.begin());
    call.world.accounts.keep(call.account);
}

// The data of a success. `sender` is `saved` brought up to now; both have no uid at the info server.
Json act(World& world, const Routes& routes, const Incoming& in, const Account& saved, const Account& sender,
         int64_t now) {
    // The reply that was lost may have held any block, and what it said of the account may be out of date by now.
    if (const Receipt* receipt = receiptFor(in, sender))
        return withState(receipt->data, sender, nullptr, routes, world.content);

    require(in.request && routes.handlers.contains(*in.request), "This server doesn't offer that.");
    Call call{world, now, in.fields, sender};
    for (auto [row, end] = routes.handlers.equal_range(*in.request); row != end; ++row) row->second(call);
    const Account* known = call.blocks == Call::Blocks::changed ? &saved : nullptr;
    const Json data = call.blocks == Call::Blocks::none
                          ? call.data.with("property", propertyOf(call.account, routes, world.content))
                          : withState(call.data, call.account, known, routes, world.content);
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
        require(in.trusted && in.fields.isObject() && in.retrytime > 0, "The request is not rightly signed.",
                ReturnCode::dialog);
        if (!in.request || !Requests::has(*in.request, Requests::infoServer)) {
            sender = saved = senderOf(in, world.accounts);
            sender.catchUp(now, world.content);
        }
        return envelope(ReturnCode::success, act(world, routes, in, saved, sender, now), now);
    } catch (const Refusal& refusal) {
        const Json data{{"msg", refusal.message}};
        if (refusal.code != ReturnCode::toastAndMerge) return envelope(refusal.code, data, now);
        // Who asks for what can't be had has a wrong picture of the account.
        return envelope(refusal.code, withState(data, sender, nullptr, routes, world.content), now);
    }
}
