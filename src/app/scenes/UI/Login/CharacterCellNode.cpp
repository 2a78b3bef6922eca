/*
 * Fills a cell with one character's head, badge, name and server. The parts are made once in init,
 * which must have run before updateUI fills a visible cell.
 */
#include "app/scenes/UI/Login/CharacterCellNode.h"

#include "app/Common/Icons/ComLeaderHead.h"
#include "app/Common/Icons/ComVipNode.h"
#include "app/Data/Rules/Colors.h"
#include "app/scenes/UI/Login/AreaLook.h"

void CharacterCellNode::init() {
    ui_ = Ui::load(*this, "CSB/Logon/CharacterCellNode.csb");
    head_ = &ui_.get("headNode").add<ComLeaderHead>();
    head_->setBtnDisable(true);
    vip_ = &ui_.get("vipNode").add<ComVipNode>(0, Align::left);
}

void CharacterCellNode::updateUI(const OwnCharacter* character) {
    visible = character && character->areaInfo;
    if (!visible) return;
    name = "character" + character->area_id;
    head_->updateUI(PlayerHead{character->avatar_info, character->lv});
    vip_->setString(character->vip_lv);
    ui_.text("nameLb", character->username);
    Node& areaLine = ui_.get("areaLine");
    // The cell may be filled again for another character, and the title is added as a new child,
    // so the old one goes first.
    areaLine.removeChildren();
    AreaLook::addTitle(areaLine, *character->areaInfo, QualityColor::yellow, 244);
}
