/*
 * Shows the shards of one hero against the number needed, with the places that give more. initUI
 * draws what stays the same, and onEnter the count and the recruit button, so both are fresh each
 * time the layer is entered. The button leads to recruit in RecruitingLayer.
 */
#include "app/scenes/UI/HeroSys/Book/HeroPatchLayer.h"

#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Prompts/PathJumpNode.h"
#include "app/Common/Screens/JumpFunc.h"
#include "app/Data/Heroes/CardModule.h"
#include "app/Data/Items/ItemData.h"
#include "app/scenes/UI/HeroSys/HeroLayerNew.h"

void HeroPatchLayer::initUI() {
    loadDialog("CSB/HeroSysNew/HeroPatchLayer.csb", Outside::tap);
    ui_.keep<ComStuffHead>("eqIconNode", hero()).setPatchCover();
    ui_.text("messageText", getLanText("PacthTip1", hero().card_patch_, hero().orname_,
                                       hero().card_desc2_ + "\n" + hero().card_desc_));
    ui_.text("needNum", "/" + std::to_string(hero().card_patch_));
    ui_.amount("price", "gold", hero().patch_gold_);
    ui_.button("btnRecruit", {anniu(2), getLanText("Text_HeroTemplePathNode1"), 35}, [this] { recruit(); });

    ComFunc::setClearCityFunc({*this, closeHeroList});
    sources_ = hero().patch_getway_;
    PathJumpNode::list(ui_, "pathNode", sources_,
                       {.neededCount = hero().card_patch_, .itemId = cid_ + "_patch", .onJumped = closeHeroList});
    Node& list = ui_.get("pathNode");
    ComFunc::shwNoTip(list, list.size.center(), sources_.size());
}

// Also on the way back from a room.
void HeroPatchLayer::onEnter() {
    const Shards* shards = the<ItemData>().getAllUserCardPatchById(cid_);
    // Exactly the needed number is enough: 30 of 30 turns the count to the good colour and shows
    // the button.
    const bool enough = countOf(shards) >= hero().card_patch_;
    ui_.text("eqName", shards ? shards->fullName() : hero().name_);
    ui_.text("eqNum", countOf(shards), enough ? Palette::good : Color::white);
    // Placed after the count is written, since its width decides where the "/30" begins.
    ui_.get("needNum").pos.x = ui_.get("eqNum").pos.x + ui_.get("eqNum").size.width;
    ui_.show("eqBtnNode", enough);
}
