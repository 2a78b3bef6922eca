// The fashions of leader and city, and the forms that the leader can take.

#include "server/families/leader/LeaderLooks.h"

#include "rules/leader/LeaderLooks.h"
#include "server/Routes.h"

namespace {

// Stands for nothing worn in both fashion fields, and must be compared as text.
constexpr char noFashion[] = "-1";

// Without clothing there is no switch for the weapon, so the god weapon shows again.
void takeOffClothing(Property& property) {
    property.leader_fashion = noFashion;
    property.use_fashion_lgw = true;
}

// Clothing goes through takeOffClothing because the weapon switch has to be reset with it; a city
// fashion has nothing that hangs on it.
void removeFashion(Call& call) {
    Property& property = call.account.property;
    const std::string kind = call.text("fashion_type");
    require(kind == "leader_fashion" || kind == "city_fashion", "There is no such kind of fashion.");
    const bool isClothing = kind == "leader_fashion";
    require((isClothing ? property.leader_fashion : property.city_fashion) != noFashion, "None is worn.");
    if (isClothing)
        takeOffClothing(property);
    else
        property.city_fashion = noFashion;
}

void showGodWeapon(Call& call) {
    const Json use = call.fields["use"];
    // Compares with both values instead of converting, so a missing field, a number or a text is
    // turned down and not read as false.
    require(use == Json(true) || use == Json(false), "Say whether the god weapon is to show.");
    call.account.property.use_fashion_lgw = use.toBool();
}

// The copy whose time is up goes, worn or not.
void expireFashions(const TimePassed& passed) {
    Property& property = passed.account.property;
    // A fashion whose time equals now is already over, as only a later time keeps it. Its record
    // goes too, so a new copy starts a new term when it is first worn.
    std::erase_if(property.fashion_record, [&](const auto& entry) {
        const auto& [id, until] = entry;
        if (until > passed.now) return false;
        // The record can outlast the item, so the count is checked before one is taken.
        if (passed.account.countOf(id) > 0) passed.account.pay(id, 1);
        if (property.city_fashion == id) property.city_fashion = noFashion;
        if (property.leader_fashion == id) takeOffClothing(property);
        return true;
    });
}

void refreshGoods(Call& call) {
    // The list has to be exactly this one entry; a longer one is refused.
    require(call.fields["refresh_good"] == Json::array({"item"}), "Only items can be refreshed.");
    call.reply("item", allRoutes().blocks.at("item")(call.account, call.content()));
}

// Buying and changing form both fetch the property through here, so that neither can skip the
// level check.
Property& shapeshifter(Call& call) {
    require(call.account.property.lv >= LeaderLooks::formsFromLevel, "Your level is too low.");
    return call.account.property;
}

void buyForm(Call& call) {
    const std::string form = call.text("shaper");
    require(LeaderLooks::isBoughtForm(form), "That form isn't for sale.");
    // The insert adds the form and tells in the same step whether it is new.
    require(shapeshifter(call).owned_shaper.insert(form).second, "You have that form already.");
    call.pay("coin", LeaderLooks::priceOfForm(call.table("mainconfig"), form));
}

void shapeshift(Call& call) {
    Property& property = shapeshifter(call);
    const std::string form = call.text("shaper");
    require(form == property.leader || property.owned_shaper.contains(form), "You don't have that form.");
    // The leader's own shape is stored as an empty text. wearFashion tests for that to know
    // whether clothing can be put on.
    property.shaper = form == property.leader ? "" : form;
}

}  // namespace

// It stays among the items. Its time runs from the first wearing, also while it is taken off.
void wearFashion(Call& call, const std::string& id, const Json& row) {
    Property& property = call.account.property;
    const std::string wearer = row["belong"].toText();
    // An item that belongs to no leader is a city fashion. The reference settles once which field
    // is checked and then overwritten.
    std::string& worn = wearer.empty() ? property.city_fashion : property.leader_fashion;
    call.count("num", 1, 1);
    require(call.account.countOf(id) > 0, "You don't have that fashion.");
    require(wearer.empty() || wearer == property.leader, "That doesn't fit your leader.");
    require(wearer.empty() || property.shaper.empty(), "Clothing can't be put on in a form.");
    require(property.lv >= row["min_user_lv"].toInt(), "Your level is too low.");
    require(worn != id, "You are wearing that already.");
    worn = id;
    // try_emplace leaves an existing record as it is, so putting the fashion on again doesn't
    // extend its time. Without a delay in the table it lasts for ever.
    property.fashion_record.try_emplace(id, call.now + row["other_message"]["delay_time"].toInt(LeaderLooks::forEver));
}

int64_t withCityFashion(const Call& call, const Account& account, int64_t count) {
    const Json fashion = call.table("itemconfig")[account.property.city_fashion];
    // The bonus is counted in whole hundredths, rounded because a decimal share such as 0.29 isn't
    // exact in binary and could otherwise lose one.
    const int64_t hundredths = count * std::llround(100 * fashion["other_message"]["extra_award"].toReal());
    // Whole units are certain and the rest is a chance. For 5 items and a bonus of 0.25, 125
    // hundredths give 5 + 1 = 6, and a seventh on 25 draws of 100. Without a remainder the draw,
    // at least 1, never adds anything.
    return count + hundredths / 100 + (call.world.random.between(1, 100) <= hundredths % 100);
}

// Expiry is tied to the passing of time and not to a request, so a fashion runs out whether or not
// the player touches it.
void addLeaderLooks(Routes& routes) {
    routes.on(Req::MainRefreshGoods, refreshGoods);
    routes.on(Req::BuyRemoveFashion, removeFashion);
    routes.on(Req::BuyUseFashionLgw, showGodWeapon);
    routes.on(Req::LeaderBuyShaper, buyForm);
    routes.on(Req::LeaderShapeshift, shapeshift);
    routes.asTimePasses(expireFashions);
    routes.whenFull([](Account& account, const Content&) { account.property.owned_shaper.insert("3_leader"); });
}
