/*
 * Shows one ranking at a time, as chosen in the button list. A choice is served from boards_ if
 * its board has come before, and otherwise requested; the reply is stored under the kind it was
 * asked for. type_ is what the player wants and shown_ what the rows hold, and the two differ
 * while a reply is out. Texts and rows therefore go by shown_.
 */
#include "app/scenes/UI/MainCity/RecordAndOrder/AOrderLayer.h"

#include "app/Common/Icons/ComLeaderHead.h"
#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Lists/RankRow.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Player/User.h"
#include "app/Openers/Players.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"
#include "app/scenes/UI/MainCity/RecordAndOrder/AOrderLayerBtnList.h"
#include "app/scenes/UI/MainCity/RecordAndOrder/AVSBoxNode.h"

namespace {

constexpr char popularity[] = "popular";

// What stands before the value in the player's own line and in the rows, by the kind of ranking; the others have none.
const std::map<std::string, const char*, std::less<>> valueTexts{
    {"total_strength", "FrindTip3"},     {"leader_strength", "HeroAllPower"}, {"total_cards_strength", "FrindTip4"},
    {"max_card_strength", "ROrderTip2"}, {"who_dungeon", "doTimes"},          {"who_yesterday", "doTimes"},
    {popularity, "FrindTip1"},
};

std::string heroNameOf(const Json& record) {
    return the<DICT>().serverBaseCardDict[record["max_strength_cid"].toText()]["name"].toText("???");
}

}  // namespace

CLayerBase* FromCity::rankings(Node& city, std::optional<int> category) {
    return &open<AOrderLayer>(city, category.value_or(0));
}

void AOrderLayer::initUI() {
    loadCsbFile("CSB/MainCity/RecordAndOrder/AOrderLayer.csb");
    addCloseButton(ui_.get("closeBtnNode"));
    list_ = &ui_.grid("list", {860, 102}, "CSB/MainCity/RecordAndOrder/OrderRow.csb", rows_,
                      [this](const Ui& row, const Leaderboard::Row& player, int index) { fill(row, player, index); });
    tree_ = &ui_.get("tableNode").add<AOrderLayerBtnList>();
    // Set before updateUI, which calls it at once with the first kind of the category and so
    // starts the first request.
    tree_->onChoose = [this](const std::string& type) { choose(type); };
    tree_->updateUI(category_);
}

void AOrderLayer::choose(const std::string& type) {
    type_ = type;
    // A board that has come once is not asked for again while this layer lives. The cast only
    // gives both branches the same type.
    boards_.contains(type) ? updateUI() : void(send(Req::MainSingleTop, {{"top_type", type}}));
}

void AOrderLayer::cbRequest(Request, const Json&) {
    // The kind comes from the request and not from type_, since the player may have chosen another
    // meanwhile. If he taps A and then B, the board of A is stored when it comes but not shown.
    const std::string type = sent()["top_type"].toText();
    boards_[type] = the<OrderData>().getSingleInfo();
    if (type == type_) updateUI();
}

// Until it has come, the one before stays.
void AOrderLayer::updateUI() {
    const auto board = boards_.find(type_);
    if (board == boards_.end()) return;
    const auto& [top50, guildAward, specialAward, me, rank] = board->second;
    // Has to change before the lines below, because valueLine and fill choose their texts by it.
    shown_ = type_;
    ui_.text("myOrderText", getLanText("ROrderTip1") + (rank > 0 ? std::to_string(rank) : getLanText("Nothing")));
    ui_.text("myHot", valueLine(me));
    ui_.text("note", shown_ == popularity ? getLanText("ROrderTip3") : "");
    rows_ = top50;
    list_->reload();
}

// Returns an empty line for a kind without an entry in valueTexts, which fill takes as the sign to
// show the name alone. A value of -1, or one that gives no number, reads as "Nothing". For
// max_card_strength the text also takes in the hero's name.
std::string AOrderLayer::valueLine(const Json& record) const {
    const auto text = valueTexts.find(shown_);
    if (text == valueTexts.end()) return {};
    const Json value = record["value"];
    const std::string shown = value.toInt(-1) == -1 ? getLanText("Nothing") : value.toText();
    return (shown_ == "max_card_strength" ? getLanText(text->second, heroNameOf(record)) : getLanText(text->second)) +
           shown;
}

// Rows are used again for other players, so each part is set or cleared in both cases and not only
// when it is needed.
void AOrderLayer::fill(const Ui& row, const Leaderboard::Row& player, int index) {
    const Json record = player.record;
    const bool ofGuild = shown_ == "guild";
    showRank(row, index + 1);
    auto& head = row.keep<ComLeaderHead>("head");
    head.updateUI(PlayerHead::of(record));
    head.showLevel(!ofGuild);
    // A guild's row stands for its master.
    head.onClick = [this, player = ofGuild ? record.with("name", record["leader_name"]) : record] {
        // A tap on one's own row does nothing.
        if (player["uid"].toText() != user().uid_) openPlayerMenu(*this, player);
    };
    const std::string line = ofGuild ? getLanText("GuildLeader") + record["leader_name"].toText() : valueLine(record);
    // Just one of the two name labels has text: "name" when a value line goes with it, "nameAlone"
    // otherwise.
    row.text("name", line.empty() ? "" : record["name"].toText());
    row.text("nameAlone", line.empty() ? record["name"].toText() : "");
    row.text("value", line);

    // Only the popularity board shows awards, and only the first of a row's list. The check for an
    // empty list guards the calls of front below.
    const bool hasAward = shown_ == popularity && !player.award.empty();
    row.show("award", hasAward);
    if (hasAward) row.keep<ComStuffHead>("award/icon").updateUI(player.award.front()).setBgVisible(false).addLongCall();
    row.text("award/count", hasAward ? "x" + std::to_string(player.award.front().num_) : "");

    // The box stands in the first row alone. Its board is surely in boards_, as these rows were
    // taken from it.
    const bool hasBox = shown_ == popularity && index == 0;
    row.show("box", hasBox);
    if (hasBox)
        row.button("box", {"IMGUI/Stuff/Item/box5.png", {}, 30, Click::sure, 0.6f},
                   [this] { open<AVSBoxNode>(*this, boards_[popularity]); });
}
