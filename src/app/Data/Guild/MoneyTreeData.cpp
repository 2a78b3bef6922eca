/*
 * Stores the guild tree's state and the texts of the player's latest awards from it. Replies enter
 * through the constructor's handlers, which pass the matching part of the message to a setter;
 * screens then read the stored values through the getters.
 */
#include "app/Data/Guild/MoneyTreeData.h"

#include "app/Data/Module/Fields.h"
#include "app/Data/Rules/Awards.h"
#include "app/Network/Replies.h"

void MoneyTreeData::Tree::update(const Json& record) {
    take(lv, record["lv"]);
    take(current_exp, record["current_exp"]);
    take(next_exp, record["next_exp"]);
    take(will_get_gold, record["will_get_gold"]);
    take(has_got_gold, record["has_got_gold"]);
    take(extra_add, record["extra_add"]);
    take(tree_times, record["tree_times"]);
    take(cost_coin, record["cost_coin"]);
    take(tree_got, record["tree_got"]);
}

MoneyTreeData::MoneyTreeData() {
    Replies& replies = the<Replies>();
    // Shaking and picking are subscribed to again below: here they refresh the tree from "guild",
    // there they store the award from "award_show".
    replies.on(*this, {Req::GuildMyGuildTree, Req::GuildShakeTree, Req::GuildPickTreeGold},
               [this](const Json& data) { setMyMoneyTreeInfo(data["guild"]); });
    replies.on(*this, {Req::GuildShakeTree}, [this](const Json& data) { setMonyShakeInfo(data["award_show"]); });
    replies.on(*this, {Req::GuildPickTreeGold}, [this](const Json& data) { setHaveMoneyInfo(data["award_show"]); });
    replies.on(*this, {Req::GuildMoneyOrder}, [this](const Json& data) { setMoneyOrderInfo(data["api_return"]); });
}

void MoneyTreeData::setMyMoneyTreeInfo(const Json& guild) {
    // A reply without "tree_system" leaves the known tree as it was.
    if (guild["tree_system"].exists()) tree_ = taken<Tree>(guild["tree_system"]);
}

void MoneyTreeData::setMonyShakeInfo(const Json& award_show) {
    // The text replaces that of the shake before; nothing accumulates.
    shaken_ = ComFunc::awardText(award_show);
}

void MoneyTreeData::setHaveMoneyInfo(const Json& award_show) {
    picked_ = ComFunc::awardText(award_show);
}
