/*
 * Takes a name for a new guild and pays for its founding. The button ends the editing and calls
 * create, which checks the player and the name and leaves the price, the question and the request
 * to pay.
 */
#include "app/scenes/UI/MainCity/LaborUnion/UNCreateLayer.h"

#include "app/Common/Prompts/PaidAction.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/PlayerName.h"
#include "engine/widgets/TextField.h"
#include "rules/protocol/InputChecks.h"

namespace {

constexpr size_t longestGuildName = 10;

}  // namespace

void UNCreateLayer::initUI() {
    loadDialog("CSB/MainCity/LaborUnion/UNCreateLayer.csb", Outside::never);
    auto& field = ui_.get<TextField>("unTextField");
    field.setRule(nameRule(longestGuildName));
    ui_.text("needCoin", the<DICT>().serverMainCfg["create_guild_cost"].toInt());
    ui_.button("createBtnNode", {anniu(2), getLanText("LabUnTipC9"), 32}, [this, &field] {
        field.endEditing();
        create();
    });
}

void UNCreateLayer::create() {
    // Whoever already belongs to a guild pays nothing: the dialog just closes as changed.
    if (!user().guild_id_.empty()) return deleteMe(Changed::yes);
    const std::string name = ui_.get<TextField>("unTextField").text();
    // An empty name stops here, before the question and the payment.
    if (name.empty()) return showToast(getLanText("nameWrong"));
    // It keeps that name for good.
    const auto ask = [this, name](int64_t price, Callback<> yes) {
        // Agreeing runs the callback that came with the price, and so goes on with the payment.
        open<TipNode>(*this, TipNode::okCancel(getLanText("FoundGuildQuestion", name, price), std::move(yes)));
    };
    pay(*this, {.price = the<DICT>().serverMainCfg["create_guild_cost"].toInt(),
                .ask = ask,
                .asksOnlyWhoCanPay = true,
                .request = Req::GuildCreateGuild,
                .data = {{"name", ComFunc::encodeURI(name)}}});
}
