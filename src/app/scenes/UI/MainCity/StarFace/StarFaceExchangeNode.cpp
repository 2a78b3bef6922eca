/*
 * Offers a room's star pieces for souls and asks before each purchase. The node lists what the
 * room has for sale; a cell's button opens the confirmation, which looks the piece up again by its
 * id, compares price and balance, and sends the request. The reply closes the confirmation, and
 * the node redraws the soul balance.
 */
#include "app/scenes/UI/MainCity/StarFace/StarFaceExchangeNode.h"

#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Labels/ComImgLabel.h"
#include "app/Common/Screens/AfterMerge.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Module/Catalogue.h"
#include "app/Data/StarSigns/StarFaceData.h"
#include "app/scenes/UI/MainCity/StarFace/StarFaceHeroInfo.h"

namespace {

constexpr char soulIcon[] = "IMGUI/MainCityRes/StarFaceRes/starSoulIcon.png";

int64_t souls() {
    return the<StarFaceData>().UserFaceStarInfo.star_info.souls;
}

}  // namespace

void StarFaceExchangeNode::initUI() {
    ui_.picture("eastDragonTitle", "IMGUI/MainCityRes/StarFaceRes/exchangeTitle.png");
    // StarFaceHeroNode uses the same layout and shows its count of pieces here; the exchange has
    // none to show.
    ui_.show("groupNum", false);
    list_ = &ui_.grid("list", {187, 200}, "CSB/MainCity/StarFace/StarFaceOffer.csb", pieces_,
                      [this](const Ui& cell, const StarFaceHeroModule* piece) { fill(cell, *piece); });
    // Only the balance is redrawn after a purchase. The list itself is rebuilt by updateUI.
    afterMerge(*this, {Req::StarMakeStar}, [this] { showSouls(); });
}

void StarFaceExchangeNode::updateUI() {
    const StarFaceModule* room = findIn(the<StarFaceData>().getAllUserStarFace(), roomId_);
    // An unknown room gives an empty list.
    pieces_ = room ? room->getMyHeroStar(StarFaceModule::Pieces::forSale) : decltype(pieces_){};
    list_->reload();
    showSouls();
}

void StarFaceExchangeNode::showSouls() {
    ui_.text("starSoulNum", souls());
}

void StarFaceExchangeNode::fill(const Ui& cell, const StarFaceHeroModule& piece) {
    // The handlers run long after this call, so they take their own copy of the id.
    const std::string id = piece.star_id_;
    cell.keep<ComStuffHead>("head").updateUI(piece).onClick = [this, id] {
        open<StarFaceHeroInfo>(*this, id, StarFaceHeroInfo::Mode::display);
    };
    auto& buy = cell.button("btnBuy", {.picture = anniu(1), .scale = 0.7f},
                            [this, id] { open<StarFaceExchangeConfirm>(*this, id); });
    ComImgLabel::create(buy, {.text = std::to_string(piece.cost_soul_), .imgPath = soulIcon, .size = 32});
}

void StarFaceExchangeConfirm::initUI() {
    loadDialog("CSB/MainCity/StarFace/StarFaceExchangeConfirm.csb");
    ui_.button("btnConfirm", {anniu(2), getLanText("T_sure")}, [this] { confirm(); });
    ui_.button("btnCancel", {.picture = anniu(3), .text = getLanText("T_cancel"), .sound = Click::recall},
               [this] { dismiss(); });
    const auto* piece = the<StarFaceData>().getAllUserStarFaceHeroById(starId_);
    // For an unknown id the window stays without a piece and a question, and confirm() then
    // refuses.
    if (!piece) return;
    ui_.keep<ComStuffHead>("head").updateUI(*piece);
    const bool isWanted = the<StarFaceData>().getGreenTip(starId_);
    // The question is put together from parts around the price and the name, with one more
    // sentence at the end if the piece is not marked as wanted.
    ui_.text("exchangeDesc", getLanText("Text_StarFaceExchangeNode6") + std::to_string(piece->cost_soul_) +
                                 getLanText("Text_StarFaceExchangeNode4") + piece->name_ + "?" +
                                 (isWanted ? "" : getLanText("Text_StarFaceExchangeNode7")));
}

void StarFaceExchangeConfirm::confirm() {
    const auto* piece = the<StarFaceData>().getAllUserStarFaceHeroById(starId_);
    // An unknown piece and too few souls get the same message: 59 souls do not buy a piece for 60.
    if (!piece || souls() < piece->cost_soul_) return showToast(getLanText("Text_StarFaceExchangeNode2"));
    send(Req::StarMakeStar, {{"star_id", starId_}});
}
