/*
 * Draws one cell of a shop list from the page's data. updateUI looks the goods up by id, fills in
 * the picture, texts and marks, and leaves the price line to showPrice, which also places the
 * stroke through an old price. Nothing about the goods is kept in the cell, so it can be filled
 * again with another id.
 */
#include "app/scenes/UI/MainCity/Shop/ShopCellNode.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Data/Items/ItemModule.h"
#include "app/Data/Rules/ResIcons.h"
#include "app/Data/StarSigns/StarFaceData.h"
#include "app/Data/Temple/TempleData.h"
#include "app/scenes/UI/MainCity/Shop/GoodsDisplay.h"

namespace {

// Drops the shard words and whatever stands before them: "Scrap of Axe" becomes "Axe". Other names
// stay whole.
std::string shortName(const std::string& name) {
    constexpr std::string_view shardWords = "Scrap of ";
    const size_t at = name.find(shardWords);
    return at == std::string::npos ? name : name.substr(at + shardWords.size());
}

// A hero, a god or a constellation waits for it.
bool isWanted(const ShopModule& goods) {
    const std::string& id = goods.offerId_;
    switch (goods.stuffInfo_.kind_) {
    case StuffKind::item:
        // Among plain items only 12_item and the types that end in "stage_up" are put to CardData;
        // the rest are never marked.
        return (id == "12_item" || ItemModule(id).type_.ends_with("stage_up")) && the<CardData>().getGreenTip(id);
    case StuffKind::templeItem: return the<TempleData>().getGreenTip(id);
    case StuffKind::starPiece: return the<StarFaceData>().getGreenTip(id);
    default: return false;
    }
}

}  // namespace

void ShopCellNode::updateUI(const ShopPage& page, ShopList list, std::string_view goodsId, Callback<> onTap) {
    // The id may no longer be on the page. The whole cell is then hidden, and the early return
    // keeps the null pointer from being used below.
    const ShopModule* goods = page.find(list, goodsId);
    ui_.show("cell", goods != nullptr);
    if (!goods) return;

    // There are pictures for 1 to 6 only, so a quality of 0 takes cell1 and one of 9 takes cell6.
    ui_.picture("cell", formatText("IMGUI/Shop/cell%d.png", std::clamp(goods->quality_, 1, 6)));
    GoodsDisplay::showIcon(ui_, "icon", *goods);
    ui_.text("name", shortName(goods->name_), StageColor[goods->quality_]);
    ui_.text("shards", GoodsDisplay::shardProgress(*goods));
    ui_.show("recommend", goods->recommend_ == 1);
    UIRedTipEx::extendGreen(ui_.get("wanted"), {}, isWanted(*goods));
    showPrice(page, *goods);

    // is_sold_ counts only in the goods list; in the others a cell stays open to taps whatever it
    // says.
    const bool isSoldOut = list == ShopList::goods && goods->is_sold_;
    ui_.show("soldOut", isSoldOut);
    ui_.onTap("tap", std::move(onTap)).visible = !isSoldOut;
}

void ShopCellNode::showPrice(const ShopPage& page, const ShopModule& goods) {
    auto& line = ui_.put<ColorLabel>("price");
    float struck = 0;
    if (page.locks(goods)) {
        line.addString(getLanText("ShopTip6", goods.guild_lv_), Palette::bad, 24);
    } else {
        if (!goods.priceTypeOld_.empty()) {
            std::string worth = getLanText("ChargeLayerTip2");
            line.addString(worth.erase(0, worth.find_first_not_of(' ')), Palette::aside, 20);
            line.addSprite(ComFunc::getResSmallIcon(goods.priceTypeOld_));
            line.addString(std::to_string(goods.priceNumOld_), Palette::aside, 22);
            // Measured before the gap and the new price are added, so that the stroke covers the
            // old price alone. It stays 0 for locked goods and those without an old price, which
            // hides the stroke.
            struck = line.getContentWidth();
            line.addString("  ");
        }
        GoodsDisplay::addPrice(line, goods, 1, 28);
    }
    line.setCenter();

    const float width = line.getContentWidth();
    ui_.get("priceBg").size.width = std::max(width + 20, 150.f);
    Node& strike = ui_.get("strike");
    strike.visible = struck > 0;
    strike.size.width = struck;
    // The line is centred, so its old price begins half the width to the left. With a width of 200
    // and 80 struck, that part runs from -100 to -20 and its middle is (80 - 200) / 2 = -60.
    strike.pos.x = ui_.get("price").pos.x + (struck - width) / 2;
}
