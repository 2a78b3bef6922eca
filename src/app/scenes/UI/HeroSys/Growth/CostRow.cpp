/*
 * Builds five icons once and refills them on each `show()`, so that only their contents, places
 * and visibility change.
 */
#include "app/scenes/UI/HeroSys/Growth/CostRow.h"

#include "app/Common/Icons/ComStuffHead.h"
#include "app/Openers/Heroes.h"

namespace {

constexpr size_t places = 5;
constexpr float nameScale = 1.3f, pitchWithNames = 190;

}  // namespace

void CostRow::init() {
    for (size_t i = 0; i < places; ++i) {
        auto& icon = add<ComStuffHead>();
        icon.name = "cost" + std::to_string(i + 1);
        icon.visible = false;
        icon.noShowCardStar();
        auto& plus = icon.add<Sprite>("IMGUI/HeroSys/newHeroRes/expAdd.png");
        plus.name = "plus";
        plus.pos = {0, 8};
        plus.z = 100;
        // Looks its cell up at the time of the tap, so it follows the latest `show()`. Hidden
        // icons have no cell.
        icon.onClick = [this, i] {
            MusicDirector::playUISure();
            const Cell& cell = cells_.at(i);
            openGetWay(*this, cell.stuff, {cell.needed, cell.itemId, onJump_});
        };
        icons_.push_back(&icon);
    }
}

void CostRow::show(std::vector<Cell> cells) {
    cells_ = std::move(cells);
    // Cells beyond the fifth are left out.
    const size_t shown = std::min(cells_.size(), places);
    for (size_t i = 0; i < places; ++i) {
        ComStuffHead& icon = *icons_[i];
        icon.visible = i < shown;
        if (!icon.visible) continue;
        const Cell& cell = cells_[i];
        // Centres the row on the node: at a pitch of 136, three icons stand at -136, 0 and 136,
        // and two at -68 and 68.
        icon.pos.x = pitch_ * (float(i) - float(shown - 1) / 2);
        icon.updateUI(cell.stuff).showNum(cell.needed).setNumScale(1.25f).setDarkEx(cell.isShort());
        icon.childByName("plus")->visible = cell.isShort();
    }
}

void CostRow::showNames() {
    // Moves nothing yet; the wider pitch takes effect at the next `show()`.
    pitch_ = pitchWithNames;
    for (ComStuffHead* icon : icons_) icon->showName().setNameScale(nameScale);
}
