// What the client asks for on its way into the city: the check list, the player's whole state, notices and events.

#include "rules/Calendar.h"
#include "server/Events.h"
#include "server/Routes.h"
#include "server/families/awards/Rewards.h"

namespace {

using Calendar::day;

// The stand-in content can't know the date: whatever it lists is always news.
Json fresh(const Json& notice, int64_t now) {
    const int64_t weekStart = now - now % (7 * day);
    return notice.with({{"start_date", weekStart}, {"end_date", weekStart + 14 * day}});
}

void checkList(Call& call) {
    call.reply("check_list", call.world.content.checkList());
    call.blocks = Call::Blocks::property;
}

void notices(Call& call) {
    std::vector<Json> list;
    for (const auto& [title, notice] : call.own("board")["notices"].members())
        list.push_back({{title, fresh(notice, call.now)}});
    call.reply("inside_notice", Json::array(list));
}

// Each login asks. The city shows them once it is open, and once a day is enough.
void pictures(Call& call) {
    const bool shows = !call.account.property.newbie;
    if (shows && amountIn(call.account.today, "publicity") > 0) return call.result(Json::array({}));
    if (shows) call.account.today["publicity"] = 1;
    call.result(call.own("board")["pictures"]);
}

Json vipBlock(const Account& account, const Content&) {
    const Json meals = toJson(account.state<Meals>().taken);
    return {{"vip_lv", account.vipLv}, {"vip_info", toJson(account.today).with("free_stamina_record", meals)}};
}

}  // namespace

void addBaseData(Routes& routes) {
    const auto sendEverything = [](Call& call) { call.blocks = Call::Blocks::all; };
    routes.on(Req::GetBaseData, sendEverything);
    routes.on(Req::NewDayInfo, sendEverything);
    routes.on(Req::KREQCONFIGLIST, checkList);
    routes.on(Req::KREQMERGETAG, [](Call&) {});
    routes.on(Req::KREQNotice, notices);
    routes.on(Req::MainPublicizePic, pictures);
    for (const Request request : {Req::MainActivesTime, Req::NewDayInfo})
        routes.on(request, [](Call& call) { call.reply("active_time", Events::toldTo(call)); });
    routes.blocks["vip"] = vipBlock;
}
