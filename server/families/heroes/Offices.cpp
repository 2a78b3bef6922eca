// The heroes' offices, which are paid for with the world map's resources.

#include "rules/Calendar.h"
#include "rules/map/MapRules.h"
#include "server/Routes.h"
#include "server/families/battles/Campaign.h"
#include "server/families/heroes/Army.h"

namespace {

constexpr int mapGuide = 38;
constexpr int worthTelling = 15;  // the lowest office of which the realm hears

Json rowOf(const Call& call, int lv) {
    return call.table("officeconfig")[std::to_string(lv)];
}

// Returns the office inside the account's own hero, so promote and endRest change it in place.
Army::Office& officeNamedBy(Call& call) {
    requireFeature(call.account, mapGuide, call.content());
    auto& heroes = call.account.state<Army>().heroes;
    const auto hero = heroes.find(call.text("ucid"));
    require(hero != heroes.end(), "You don't have that hero.");
    return hero->second.office;
}

// The rest depends on the office held now, not on the next one. If that row says 30, it ends 30
// minutes after up_time.
int64_t restsUntil(const Call& call, const Army::Office& office) {
    return office.up_time + rowOf(call, office.lv)["cool_down_time"].toInt() * Calendar::minute;
}

void promote(Call& call) {
    Army::Office& office = officeNamedBy(call);
    require(rowOf(call, office.lv + 1).exists(), "There is no higher office.");
    require(restsUntil(call, office) <= call.now, "This hero has been promoted only lately.");
    const Json hero = call.table("cardconfig")[call.text("ucid")];
    // The price stands in the row of the office being left, so it must be paid before lv goes up.
    // The hero's "belong" decides which resource is taken.
    call.payAll(rowOf(call, office.lv).need(hero["belong"].toText() + "_resource"));
    ++office.lv;
    office.up_time = call.now;
    call.deed("hero_office");
    // Tested on the new office: 15 and 20 are told, 16 to 19 are not.
    if (office.lv >= worthTelling && office.lv % 5 == 0)
        call.announce({call.account.property.username + "|yellow", " has raised ", hero["name"].toText(),
                       " to the office of ", rowOf(call, office.lv)["general_title"].toText() + "|yellow", "!"});
}

void endRest(Call& call) {
    Army::Office& office = officeNamedBy(call);
    const int64_t minutes = MapRules::startedMinutes(restsUntil(call, office) - call.now);
    call.pay("coin", minutes * MapSettings::of(call.table("slgcommonconfig")).instant_end_office_up_cd_cost);
    // Moves the start of the rest back by the minutes paid for, so 12 paid minutes make restsUntil
    // answer 12 minutes earlier. Without any left, up_time stays untouched.
    if (minutes > 0) office.up_time -= minutes * Calendar::minute;
}

}  // namespace

void addOffices(Routes& routes) {
    routes.on(Req::CardsUpOfficelv, promote);
    routes.on(Req::CardsInstantOfficeCd, endRest);
}
