/*
 * Shows a looping row of pages, one per VIP level, each listing that level's privileges, with a
 * header and the level's gift pack next to them. The page view calls fillPage for each page it
 * needs; when the current page has changed or is refreshed, that call also sets level_. Header,
 * pack and purchase are read from level_, so it must be set before they are drawn. Levels count
 * from 1, page indexes from 0.
 */
#include "app/scenes/UI/MainCity/Charge/VipPages.h"

#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Icons/ComVipNode.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/Awards.h"
#include "app/Data/Shops/ChargeData.h"
#include "engine/figure/Figure.h"

namespace {

constexpr Size pageSize{620, 268};
constexpr float lineHeight = 32;
constexpr Color yellow{255, 226, 92};

// The values are compared with the can_buy number in the pack data, so their order is fixed: 0, 1,
// 2.
enum CanBuy { notYet, now, bought };

// Lines are stored under "0", "1" and so on, and reading stops at the first gap: with "0", "1" and
// "3" present, two lines come back.
std::vector<Json> privilegesOf(int level) {
    const Json row = the<DICT>().serverVipDescCfg[std::to_string(level)];
    std::vector<Json> lines;
    while (row[std::to_string(lines.size())].exists()) lines.push_back(row[std::to_string(lines.size())]);
    return lines;
}

void writeLine(TableCell& cell, const Json& pieces) {
    auto& line = cell.reuse<ColorLabel>();
    line.pos = {24, lineHeight / 2};
    // The cell's label is reused for other rows, so the old pieces must go first.
    line.cleanUp();
    line.addSprite("IMGUI/MainCityRes/ChargeRes/rhombus.png", -4).setScale(0.8f);
    if (!pieces.isArray()) line.addString(pieces.toText());
    // Pieces at odd places are highlighted: of "Buy ", "5", " times" the 5 turns yellow.
    for (size_t i = 0; i < pieces.size(); ++i) line.addString(pieces[i].toText(), i % 2 ? yellow : Color{});
}

}  // namespace

void VipPages::initUI() {
    // There is at least one page, even while the highest level is unknown.
    levels_ = std::max(1, the<UserData>().maxVipLevel.value_or(1));
    // The starting level is forced into range: with 10 levels, 0 opens page index 0 and 12 opens
    // index 9.
    auto& pages = ui_.get("pages").add<ComPageView>(
        ComPageView::Params{.rect = {{}, pageSize},
                            .maxCnt = levels_,
                            .curIndex = std::clamp(level_, 1, levels_) - 1,
                            .bLoop = true,
                            .verticalTouch = true,
                            .fncb = [this](const ComPageView::Page& page) { fillPage(page); }});
    ui_.button("btnLeft", {"IMGUI/Common/arrow1.png"}, [&pages] { pages.setPosRightOrLeft(true); });
    ui_.button("btnRight", {"IMGUI/Common/arrow1.png"}, [&pages] { pages.setPosRightOrLeft(false); });
}

void VipPages::fillPage(const ComPageView::Page& page) {
    // A page node is filled more than once, so its former list has to go.
    page.node.removeChildren();
    const std::vector<Json> lines = privilegesOf(page.index + 1);
    auto& list = page.node.add<TableView>(pageSize, lineHeight);
    list.touch = TouchMode::shares;
    list.rowCount = [count = lines.size()] { return count; };
    // Holds its own copy of the lines, because the table asks for rows after this method has
    // returned.
    list.onFill = [lines](TableCell& cell, int row) { writeLine(cell, lines[size_t(row)]); };
    list.reload();
    // A page filled without becoming the current one gets its list and nothing more; going on
    // would redraw the header and pack for no reason.
    if (!page.isChanged && !page.isRefresh) return;
    level_ = page.curIndex + 1;
    showHeader();
    showPack();
}

void VipPages::showHeader() {
    ui_.text("vipHeader", level_ == UserData::SvipLevel ? "SVIP" : formatText("VIP%d", level_));
    // Both neighbours wrap as the pages do. With 10 levels, level 1 has (1 - 2 + 10) % 10 + 1 = 10
    // before it, and level 10 has 10 % 10 + 1 = 1 after it.
    ui_.keep<ComVipNode>("previousVip").setString((level_ - 2 + levels_) % levels_ + 1);
    ui_.keep<ComVipNode>("followingVip").setString(level_ % levels_ + 1);
}

Json VipPages::pack() const {
    return the<ChargeData>().getVipPackInfo()[std::to_string(level_)];
}

// Also called by the top-up screen's redraw, so that the button and the mark follow fresh pack
// data without a turn of the page.
void VipPages::showPack() {
    ui_.show("pack", pack().exists());
    showPrices(pack()["price"]);
    showAwards(pack()["award"]);
    const int64_t state = pack()["can_buy"].toInt();
    ui_.show("boughtMark", state == bought);
    ui_.show("btnBuyPack", state != bought);
    // A pack not yet open to the player differs in the button's look; the tap still goes to buy,
    // which explains the refusal.
    ui_.button("btnBuyPack", {anniu(state == notYet ? 6 : 5), getLanText("buyText"), 32, Click::award},
               [this] { buy(); });
}

void VipPages::showPrices(const Json& prices) {
    constexpr char diamond[] = "IMGUI/Common/diamond.png";
    auto& line = ui_.keep<ColorLabel>("packTitle");
    line.cleanUp();
    line.addString(getLanText("ChargeLayerTip1", level_), yellow);
    line.addString(getLanText("ChargeLayerTip2"));
    line.addSprite(diamond);
    // The first price is shown struck through, the line stretched to the width of the number; the
    // second is what buy charges.
    Label& listPrice = line.addString(prices[0].toText());
    auto& stroke = listPrice.add<Sprite>("IMGUI/Common/redLine.png");
    stroke.pos = listPrice.size.center();
    stroke.size.width = listPrice.size.width;
    line.addString(getLanText("ChargeLayerTip3"), yellow);
    line.addSprite(diamond);
    line.addString(prices[1].toText(), yellow).name = "packPrice";
}

void VipPages::showAwards(const Json& award) {
    Node& row = ui_.get("packAwards");
    row.removeChildren();
    Point place;
    for (const StuffInfo& thing : ComFunc::NotCloneTidyAwardData(award)) {
        auto& icon = row.add<ComStuffHead>(thing);
        icon.showNum().setNumScale(1.5f).addLongCall();
        icon.pos = place;
        icon.setScale(0.7f);
        // Ids containing "_patch" get a glint animation, added after the icon at the same place.
        if (thing.myId_.find("_patch") != std::string::npos) {
            auto& glints = row.add<Figure>("Img/UiSpine/redbag/redbag.ExportJson");
            glints.play("redbag");
            glints.pos = place;
        }
        place.x += 90;
    }
}

void VipPages::buy() {
    if (isSending(Req::MainBuy_VipPack)) return;
    if (pack()["can_buy"].toInt() == notYet) return showToast(getLanText("noPowerGet"));
    if (the<UserData>().getUserInfo().coin_ < pack()["price"][1].toInt()) return showToast(getLanText("T_noCoin"));
    // Sends along the price that was just compared with the player's diamonds.
    send(Req::MainBuy_VipPack, {{"vip", level_}}, Shown{pack()["price"][1].toInt()});
}
