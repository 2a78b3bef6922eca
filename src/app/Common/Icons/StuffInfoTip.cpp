/*
 * Builds the card in one pass of init: the icon first, then title, count and description, and last
 * the sizes, which depend on the height of the description. titleColor and isCounted choose by the
 * stuff's kind and by whether it is a portrait's hero or a shard. The card works on its own
 * stuff_, so init may overwrite the texts in it.
 */
#include "app/Common/Icons/StuffInfoTip.h"

#include "app/Common/Icons/ComStuffHead.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/Colors.h"
#include "engine/base/Services.h"
#include "engine/text/Label.h"
#include "engine/widgets/Layout.h"

namespace {

// Takes name and description from the look for this level and the player's shaper_; without a look
// the weapon keeps its own. It must run before the title and the description are set.
void takeFormsLook(StuffInfo& weapon) {
    const auto look = ComFunc::getGodWeaponShowInfo(weapon.id_, weapon.lv_, the<UserData>().getUserInfo().shaper_);
    if (!look) return;
    weapon.name_ = look->name_;
    weapon.desc_ = look->desc_;
}

}  // namespace

void StuffInfoTip::init() {
    const Layout ui = Layout::load(*this, "CSB/Common/StuffInfoTip.csb");
    Node& holder = ui.get("Node_3");
    (head_ ? holder.add(std::move(head_)) : holder.add<ComStuffHead>(stuff_)).touch = TouchMode::off;
    if (stuff_.kind_ == StuffKind::godWeapon) takeFormsLook(stuff_);

    auto& title = ui.get<Label>("eTitle");
    title.setText(mine_ == MyHero::yes ? stuff_.newname_ : stuff_.exPatch_ ? stuff_.fullName() : stuff_.name_);
    title.setColor(titleColor());

    ui.get("hideNode").visible = isCounted();
    auto& count = ui.get<Label>("eNum");
    count.setText(std::to_string(stuff_.myNum_));
    // Placed from the right edge of the caption, so the number follows a caption of any width.
    count.pos.x = ui.get("numLabel").box().right() + 8;

    auto& description = ui.get<Label>("desc");
    description.setText(stuff_.isCard() ? stuff_.card_desc2_ + "\n" + stuff_.desc_ : stuff_.desc_);
    Node &panel = ui.get("Image_1"), &card = ui.get("bg");
    // The panel's old height is needed here, so the card is resized before the panel. With a panel
    // of 100 and a description of 140 the card grows by 55 and the panel becomes 160.
    card.size.height += 15 + description.size.height - panel.size.height;
    panel.size.height = 20 + description.size.height;

    size = card.size;
    anchor = {0.5, 1};
    // The layout's root goes to the same point of the new size that the anchor names, so the
    // contents hang from `pos` however tall the card is.
    ui.root().pos = {size.width / 2, size.height};
}

Color StuffInfoTip::titleColor() const {
    if (mine_ == MyHero::yes) return HeroStageColor[stuff_.quality_];
    return stuff_.kind_ == StuffKind::weapon ? WeaponStageColor[stuff_.quality_] : StageColor[stuff_.quality_];
}

// Things that are owned one by one, each with a level of its own, have no count; their shards do.
bool StuffInfoTip::isCounted() const {
    using enum StuffKind;
    for (const StuffKind single :
         {hero, weapon, leaderEquipment, godWeapon, armor, treasure, skill, decoration, pet, templeGod, picture})
        if (stuff_.kind_ == single) return stuff_.exPatch_;
    return true;
}
