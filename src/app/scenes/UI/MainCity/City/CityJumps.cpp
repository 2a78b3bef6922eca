// The ways into a feature from other screens. Each does what a tap on its button or building does.

#include "app/Common/Screens/JumpFunc.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Player/UserData.h"
#include "app/Openers/City.h"
#include "app/Openers/TokenCrafting.h"
#include "app/scenes/UI/MainCity/City/City.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"

namespace {

using Way = std::function<void(City&, const std::string& argument)>;

// The tag is captured by value, because the returned function is kept in the table long after this
// call has ended. The jump's argument is ignored.
Way menu(int tag) {
    return [tag](City& city, const std::string&) { city.menuCallback(tag); };
}

// Counts from the tag base, so number 2 gives `TagLBtnBase + 2`, the same tag that `checkJump`
// uses for `HeroStren`.
Way bottomButton(int number) {
    return menu(City::TagLBtnBase + number);
}

Way building(int id) {
    return [id](City& city, const std::string&) { city.cbCityMap(id); };
}

// The lock is tested at each jump, not when the table is built. Without a lock neither test
// applies, since an empty optional equals no feature; the guild test concerns `Feature::union_`
// alone.
Way shop(std::string type, std::optional<Feature> lock = {}) {
    return [=](City& city, const std::string&) {
        if (lock && !ComFunc::checkOpen(*lock)) return;
        if (lock == Feature::union_ && the<UserData>().getUserInfo().guild_name_.empty())
            return showToast(getLanText("ComFuncJoinGuild"));
        // The type is set before building 8 is opened, so that it is already in place when the
        // shop starts. A jump refused above leaves it unchanged.
        city.gotoShopType = type;
        city.cbCityMap(8);
    };
}

// Works like `shop`: the key is stored first, then the first right button is pressed.
Way activity(std::string key) {
    return [key](City& city, const std::string&) {
        city.gotoActivityType = key;
        city.cbRightBtn(City::TagRightBtnBase + 1);
    };
}

void toChat(City& city, const std::string& uid) {
    // The player is handed over only if chat is open, and the lock is asked quietly here. The
    // button is touched in either case, so a locked chat answers as it does to a finger.
    if (ComFunc::checkOpen(Feature::chat, Quiet::yes)) FromCity::chatWith(uid);
    if (Control* chat = city.chatButton()) chat->triggerTouch();
}

void toBarrack(City& city, const std::string&) {
    city.menuCallback(City::TagLBtnBase + 3);
    // Looked at only after the menu call, which may have changed it. Without a list the jump ends
    // at the menu.
    if (city.heroTempleList) FromCity::templeTrial(*city.heroTempleList);
}

void toServerCrafting(City& city, const std::string&) {
    const auto runs = [] { return the<UserData>().checkShowServerMessageCome().has_value(); };
    // The same test decides now and goes along to `watchEvent`. It captures nothing, so it may
    // outlive this call.
    if (runs()) return city.watchEvent(openServerCrafting(city), runs);
    showToast(getLanText("EventIsOver"));
    // Set only when the event no longer runs and the jump has opened nothing.
    the<JumpFunc>().ledNowhere = true;
}

const std::map<std::string_view, Way>& ways() {
    // Built at the first jump and kept from then on. The keys are views of literals, which live as
    // long as the program; a key made from a temporary string would dangle. Two names may share
    // one way, as "goToSLG" and "slgdoor" do.
    static const std::map<std::string_view, Way> all{
        {"goToChat", toChat},
        {"goToShop", shop("normal_shop")},
        {"goToPvpShop", shop("pvp_shop", Feature::pvp)},
        {"goToWarShop", shop("war_shop", Feature::pvp)},
        {"goToChaosShop", shop("chaos_shop", Feature::pvp)},
        {"goToCatShop", shop("guild_shop", Feature::union_)},
        {"goToKillShop", shop("general_shop", Feature::killGeneral)},
        {"goToSmithy", building(1)},
        {"goToTreasure", [](City& city, const std::string&) { city.cbCityMap(1, true); }},
        {"goToWeaponGacha", building(2)},
        {"goToActivityDungeon", building(3)},
        {"goToBar", building(4)},
        {"goToWho", building(5)},
        {"goToGodWeaponPalace", building(6)},
        {"goToGuild", building(9)},
        {"goToPvp", building(10)},
        {"goToKillGeneral", building(11)},
        {"goToSLG", building(13)},
        {"slgdoor", building(13)},
        {"goToLeader", bottomButton(1)},
        {"goToDec", [](City& city, const std::string&) { city.openMainHero(true); }},
        {"goToHero", bottomButton(2)},
        {"goToBarrack", toBarrack},
        {"goToGodWeapon", bottomButton(4)},
        {"goToStar", bottomButton(5)},
        {"goToFriend", bottomButton(6)},
        {"goToGem", bottomButton(8)},  // the companions
        {"goToGemDig", bottomButton(9)},
        {"goToGift", [](City& city, const std::string&) { city.cbLeftBtn(City::TagLeftBtnBase + 2); }},
        {"goToDungeon", menu(City::TagFightBtn)},
        {"goToCharge", menu(City::TagBuyCoin)},
        {"goToBuyStamina", menu(City::TagBuyStamina)},
        {"goToBuyGold", menu(City::TagBuyGold)},
        {"goToActivitySoul", activity("soul_sale")},
        {"goToActivityIron", activity("iron_ore_sale")},
        {"goToActivityEgg", activity("smash_egg")},
        {"goToOpenGod", activity("server_single_charge")},
        {"goToOpenCharge", activity("server_rebate_charge")},
        {"goToOpenWake", activity("server_charge")},
        {"goToOpenGive", activity("server_consume")},
        {"goToOpenMessage", toServerCrafting},
        {"goToWusheng", [](City& city, const std::string&) { city.cbRightBtn(City::TagRightBtnBase + 4); }},
    };
    return all;
}

}  // namespace

void checkJumpWithType(std::string_view name, std::string_view argument) {
    // Without a city the jump is dropped, not kept for later.
    if (City* city = ComFunc::getCity()) city->checkJumpWithType(name, std::string(argument));
}

void setPoPRootSceneJump(std::string_view name, std::string_view argument) {
    if (City* city = ComFunc::getCity()) city->setPoPRootSceneJump(name, std::string(argument));
}

void City::checkJumpWithType(std::string_view type, const std::string& argument) {
    // An unknown name does nothing and reports nothing.
    if (const auto way = ways().find(type); way != ways().end()) way->second(*this, argument);
}

void City::setPoPRootSceneJump(std::string_view type, const std::string& argument) {
    // Stored before the branch, since both ways need it: a running city takes it at once,
    // otherwise it waits in `ppScene` until `doPoPRootSceneJump` is called. A second request
    // before that replaces the first.
    ppScene = {std::string(type), argument};
    running() ? doPoPRootSceneJump() : the<Director>().popToRoot();
}

void City::doPoPRootSceneJump() {
    // Emptied before the jump runs, so that it happens once and a new request made during the jump
    // is not wiped out.
    if (const std::optional<Jump> jump = std::exchange(ppScene, {})) checkJumpWithType(jump->type, jump->argument);
}

void City::checkJump() {
    // Taken out whatever it holds: a jump that is no `enJumpType` is cleared too, and then
    // ignored.
    const auto jump = std::exchange(the<JumpFunc>().curJumpType, {});
    const enJumpType* growth = jump ? std::get_if<enJumpType>(&*jump) : nullptr;
    if (!growth) return;
    switch (*growth) {
    case enJumpType::LeaderStren: return menuCallback(TagLBtnBase + 1);
    case enJumpType::HeroStren: return menuCallback(TagLBtnBase + 2);
    case enJumpType::TempleStren: return menuCallback(TagLBtnBase + 3);
    case enJumpType::PrayGodStren: return cbCityMap(4);
    }
}
