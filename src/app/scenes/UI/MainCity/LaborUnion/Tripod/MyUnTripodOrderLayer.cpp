/*
 * Draws a ranking with two tabs, both fed from one place of the store. A tap sets today_ and sends
 * that tab's request, and the answer redraws the page if its tab is still the chosen one. updateUI
 * keeps the entries in rows_ and hands pairs of name and value to showLines; fillMore then adds
 * the dice or the tokens to a row by its index.
 */
#include "app/scenes/UI/MainCity/LaborUnion/Tripod/MyUnTripodOrderLayer.h"

#include "app/Common/Icons/TripodDice.h"
#include "app/Common/Labels/ComImgLabel.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Guild/TripodData.h"
#include "app/Data/Module/Fields.h"
#include "app/Data/Player/User.h"

namespace {

// The prayer's name decides whether the dice are seen, so an entry without a prayer may be passed
// in and hides the place.
void showFaces(const Ui& ui, std::string_view path, const Json& prayer) {
    ui.show(path, prayer["pray_name"].exists());
    ComFunc::createTEx(ui.get(path), taken<std::vector<int>>(prayer["pray_list"]));
}

void showTokens(const Ui& ui, std::string_view path, const Json& award) {
    ui.show(path);
    ComImgLabel::create(ui.get(path), {.imgPath = "IMGUI/MainCityRes/LaborUnionRes/unShopM.png"})
        .setString(" x" + std::to_string(award["guildToken"].toInt()));
}

}  // namespace

void MyUnTripodOrderLayer::updateUI() {
    const auto tab = [this](const char* holder, const char* picture, bool today) {
        const char* state = today == today_ ? "On" : "Off";
        ui_.button(holder, {formatText("IMGUI/MainCityRes/LaborUnionRes/TripodRes/%s%s.png", picture, state)},
                   [this, today] { orderBtnCb(today); });
    };
    tab("backNode", "unionOrder", false);
    tab("todayNode", "todayOrder", true);
    // The members' tab reads WLabor32 to WLabor34, the guilds' tab WLabor35 to WLabor37.
    for (int column = 1; column <= 3; ++column)
        ui_.text(formatText("textTip%d", column), getLanText(formatText("WLabor%d", (today_ ? 31 : 34) + column)));

    const Json ranking = the<TripodData>().getMyUnOrderInfo();
    ui_.picture("PersonBest", today_ ? "IMGUI/MainCityRes/LaborUnionRes/TripodRes/PersonBest.png"
                                     : "IMGUI/MainCityRes/LaborUnionRes/TripodRes/myUnion.png");
    // The two tabs fill different parts of the own line, and showOwnGuild may return early, so
    // what the other tab left is wiped first.
    for (const char* own : {"myTokens", "myFaces"}) ui_.show(own, false);
    for (const char* own : {"myName", "myScore"}) ui_.text(own, "");
    today_ ? showOwnBest(ranking["my"]["day_best_pay"]) : showOwnGuild(ranking);
    // Set before showLines, because fillMore looks up its entry here by the line's index.
    rows_ = ranking[today_ ? "total" : "guilds"].items();
    std::vector<Line> lines;
    for (const Json& row : rows_)
        lines.push_back(
            {row["name"].toText(), today_ ? row["day_best_pay"]["pray_name"].toText() : row["pray_score"].toText()});
    showLines(std::move(lines));
}

void MyUnTripodOrderLayer::orderBtnCb(bool today) {
    today_ = today;
    send(today ? Req::GuildDayPrayTop : Req::GuildAllPrayTop);
}

// Both rankings stand in one place of the store: a late answer to the other tab is none to this one.
void MyUnTripodOrderLayer::cbRequest(Request request, const Json&) {
    if (request == (today_ ? Req::GuildDayPrayTop : Req::GuildAllPrayTop)) updateUI();
}

void MyUnTripodOrderLayer::showOwnGuild(const Json& ranking) {
    const int64_t rank = ranking["my_guild_rank"].toInt();
    // Rank 0 means that the guild isn't ranked: the score stays blank and the tokens hidden.
    if (rank == 0) return ui_.text("myName", getLanText("WLabor39"));
    ui_.text("myName", getLanText("WLabor38", rank));
    ui_.text("myScore", ranking["my_guild_score"].toInt());
    Json award;
    // The award doesn't stand beside the own rank and score, so it is taken from the guild's entry
    // in the list.
    for (const Json& guild : ranking["guilds"].items())
        if (guild["guid"].toText() == user().guild_id_) award = guild["award"];
    showTokens(ui_, "myTokens", award);
}

void MyUnTripodOrderLayer::showOwnBest(const Json& prayer) {
    ui_.text("myName", prayer["pray_name"].toText());
    showFaces(ui_, "myFaces", prayer);
}

void MyUnTripodOrderLayer::fillMore(const Ui& row, int index) {
    const Json& entry = rows_[size_t(index)];
    // Position, dice and tokens are set for either tab, so a row used again keeps nothing of the
    // other one.
    row.get("text2").pos.x = today_ ? 270 : 376;
    showFaces(row, "faces", entry["day_best_pay"]);
    row.show("tokens", !today_);
    if (!today_) showTokens(row, "tokens", entry["award"]);
}
