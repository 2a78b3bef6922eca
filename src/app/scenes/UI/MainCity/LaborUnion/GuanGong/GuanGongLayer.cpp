/*
 * Runs the guild's donations, with three slots whose number ties together the kind, the statue,
 * the labels and the button. donate() checks the times left and the money, lets the statue play,
 * and sends the request only when the animation is over. donating_ is set from the tap until
 * updateUI() runs for the reply, so no second donation can start in between. The ranking is asked
 * for separately and opens when its reply arrives.
 */
#include "app/scenes/UI/MainCity/LaborUnion/GuanGong/GuanGongLayer.h"

#include "app/Common/Screens/AfterMerge.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Guild/GuanGongData.h"
#include "app/Data/Guild/LaborUnionData.h"
#include "app/Data/Player/User.h"
#include "app/Data/Player/UserData.h"
#include "app/scenes/UI/MainCity/LaborUnion/ColorRanking.h"
#include "app/scenes/UI/MainCity/LaborUnion/GuanGong/GuanGongBtn.h"

namespace {

// Slot 1 is the first entry. The names are both the keys of the price table and the donate_type
// sent, so the order ties each button to its donation.
constexpr std::array<std::string_view, 3> kinds{"stone", "colour", "gold"};

const GuanGongData& store() {
    return the<GuanGongData>();
}

struct Cost {
    bool isGold = false;
    int64_t amount = 0;

    // Having exactly the amount is enough.
    bool isMet() const { return amount <= (isGold ? user().gold_ : user().coin_); }
};

Cost costOf(int slot) {
    const Json cost = the<DICT>().guildDonateConfig[kinds[size_t(slot - 1)]]["donate_cost"];
    // A cost is in gold if the table has a "gold" entry; otherwise the amount is taken from
    // "coin".
    return {cost["gold"].exists(), cost["gold"].orElse(cost["coin"]).toInt()};
}

std::vector<ColorRanking::Line> ranking() {
    std::vector<ColorRanking::Line> lines;
    for (const Json& member : store().getDonateOrderInfo()["total"].items()) {
        const Json today = member["donate_system"];
        // The order fills the labels text1 to text3 of a line.
        lines.push_back(
            {member["name"].toText(), today["today_donate_times"].toText(), today["today_guildToken"].toText()});
    }
    return lines;
}

}  // namespace

void GuanGongLayer::initUI() {
    loadCsbFile("CSB/MainCity/LaborUnion/GuanGongLayer.csb");
    ui_.button("closeNode", {.picture = "IMGUI/BattleField/Mission/back.png", .sound = Click::close},
               [this] { dismiss(); });
    leavesBy(ui_.get("closeNode"));
    ui_.button("orderNode", {.picture = "IMGUI/MainCityRes/LaborUnionRes/TripodRes/orderBtn.png"},
               [this] { send(Req::GuildMyDonateTop); });
    for (int slot = 1; slot <= int(kinds.size()); ++slot) {
        const std::string number = std::to_string(slot);
        const Cost cost = costOf(slot);
        ui_.amount("needText" + number, cost.isGold ? "gold" : "coin", cost.amount);
        auto& statue = ui_.get("ggNode").add<GuanGongBtn>(slot);
        // The statues stand at 317, 654 and 991.
        statue.pos = {float(337 * slot - 20), 410};
        statues_.push_back(&statue);
        ui_.button("Node" + number, {anniu(2), getLanText("UNGuanTip1"), 35}, [this, slot] { donate(slot); });
    }
    // The hall asks for it when a new day begins.
    afterMerge(*this, {Req::GuildEnterGuild}, [this] {
        // updateUI() clears donating_, so running it while a statue plays would let a second
        // donation begin before the first was sent.
        if (!donating_) updateUI();
    });
}

void GuanGongLayer::updateUI() {
    donating_ = false;
    showGains();
    const GuildInfo& guild = the<LaborUnionData>().getMyUnInfo();
    ui_.text("guilNameLv", guild.name + "   Lv." + std::to_string(guild.lv));
    ui_.text("expText", std::to_string(guild.exp) + "/" + std::to_string(guild.next_exp));
    ui_.bar("expBar", guild.exp, guild.next_exp);
    ui_.text("unNum", user().guildToken_);
    ui_.text("goldNum", user().gold_);
    ui_.text("coinNum", user().coin_);
    const GuanGongData::Donations& donations = store().getGuanGongInfo();
    ui_.text("guiText", getLanText("WLabor1"));
    ui_.text("guiTextNow", donations.left());
    ui_.text("guiTextAll", "/" + std::to_string(donations.day_max_donate_times));
    // The width of the numbers varies, so each label is put at the right edge of the one before.
    // The edge is read after the label has been moved, which is why the order counts.
    float end = ui_.get("guiText").box().right();
    for (const char* next : {"guiTextNow", "guiTextAll"}) {
        ui_.get(next).pos.x = end;
        end = ui_.get(next).box().right();
    }
}

void GuanGongLayer::showGains() {
    // While the double gain is on, an entry of 10 shows as "+20".
    const int64_t factor = the<UserData>().checkDouble("guild") ? 2 : 1;
    for (int slot = 1; slot <= int(kinds.size()); ++slot) {
        const std::string number = std::to_string(slot);
        const Json gains = the<DICT>().guildDonateConfig[kinds[size_t(slot - 1)]]["donate_get"];
        const Json exp = gains["guild_exp"];
        ui_.text("expText" + number, "+" + std::to_string(exp.toInt() * factor));
        // A kind without tokens of its own shows its experience as the token gain.
        ui_.text("guiText" + number, "+" + std::to_string(gains["guildToken"].orElse(exp).toInt() * factor));
    }
}

void GuanGongLayer::donate(int slot) {
    if (donating_) return;
    // The times left are checked before the money, so a player who lacks both hears about the
    // times.
    if (store().getGuanGongInfo().left() < 1) return showToast(getLanText("UNGuanTip2"));
    const Cost cost = costOf(slot);
    if (!cost.isMet()) return showToast(getLanText(cost.isGold ? "T_noGold" : "T_noCoin"));
    donating_ = true;
    // A gold donation hands over 0 here; just a coin amount goes along with the request.
    const Shown price{cost.isGold ? 0 : cost.amount};
    statues_[size_t(slot - 1)]->setNormal([this, slot, price] {
        // The result of send() goes into the flag, so a request that didn't go out frees the
        // buttons at once.
        donating_ = send(Req::GuildMyDonate, {{"donate_type", kinds[size_t(slot - 1)]}}, price);
    });
}

void GuanGongLayer::cbRequest(Request request, const Json&) {
    // Just two requests are sent from here, so what isn't the donation is the ranking. Its button
    // is hidden until the list closes.
    if (request == Req::GuildMyDonate) return updateUI();
    ui_.show("orderNode", false);
    open<ColorRanking>(*this, "CSB/MainCity/LaborUnion/GuanGongOrderLayer.csb",
                       "CSB/MainCity/LaborUnion/GuanGongOrderCell.csb", ranking())
        .onClose = [this](Changed) { ui_.show("orderNode"); };
}
