/*
 * Compares who stands at one place with whom the store has there, and brings the picture in line.
 * updateData() decides: an empty place gets a figure, the same enemy gets his marks refreshed, and
 * one who is gone or replaced dies first. While busy_ is set, updates and taps are turned away, so
 * die() calls updateData() itself at its end to catch up with the store.
 */
#include "app/scenes/UI/MainCity/LaborUnion/Loong/LoongArmature.h"

#include "app/Common/Figures/ComHeroArmature.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Dict/DICT.h"

namespace {

constexpr double untilTheNext = 0.5;

// By kind, from 1. Two kinds share name and colour.
constexpr Color colors[]{{255, 200, 0}, {255, 0, 255},   {255, 0, 255}, {0, 200, 255},
                         {0, 255, 0},   {255, 255, 255}, {255, 255, 0}};

}  // namespace

void LoongArmature::initUI() {
    ui_.show("marks", false);
    ui_.onTap("touch", [this] {
        if (!busy_) onTap(pos_);
    });
    ui_.show("touch", false);  // it would lie over the legs of the one behind
    ui_.get("marks/engaged").run(forever(seq(fadeTo(1, 100), fadeTo(1, 255))));
}

// Points into the store's own list, so use the result at once and don't keep it. Null means that
// nobody has this place.
const LoongData::Monster* LoongArmature::stored() const {
    const auto& field = the<LoongData>().getLoongInfo().current_monster;
    const auto found = std::ranges::find(field, pos_, &LoongData::Monster::pos);
    return found == field.end() ? nullptr : &*found;
}

void LoongArmature::updateData() {
    if (busy_) return;
    const LoongData::Monster* monster = stored();
    if (monster && id_.empty()) return show(*monster);
    if (monster && id_ == monster->loong_monster) return applyState(*monster);
    if (!id_.empty()) die();
}

void LoongArmature::show(const LoongData::Monster& monster) {
    const Json row = the<DICT>().getLoongMonsterCfgById(monster.loong_monster);
    // Without a row id_ stays empty, so the place counts as free and the next update tries again.
    if (!row.exists()) return;
    id_ = monster.loong_monster;
    ui_.show("touch");
    auto& figure = ui_.put<ComHeroArmature>("figure", row["cid"].toText(),
                                            ComHeroArmature::Options{.loadok = [this] { raiseMarks(); }});
    figure.changeWeapon(row["wid"].toText());
    figure.idle();
    figure_ = figure;
    applyState(monster);
}

// To over his head, where a battle has his health.
void LoongArmature::raiseMarks() {
    const Figure& body = *figure_->getArmature();
    if (const auto place = body.bonePoint("HP")) ui_.get("marks").pos = body.toNode(ui_.root(), *place);
}

void LoongArmature::applyState(const LoongData::Monster& monster) {
    const bool free = monster.state == 1;
    ui_.show("marks");
    ui_.show("marks/engaged", !free);
    ui_.show("marks/plate", free);
    ui_.show("marks/name", free);
    // Keeps a kind outside the table usable: 0 becomes 1, and 9 becomes 7, the last colour.
    const int kind = std::clamp<int>(monster.loong_monster_type, 1, std::size(colors));
    const std::string name = Language::getLanTable("UnLoongTip1")[size_t(kind - 1)].toText();
    ui_.text("marks/name", formatText("Lv.%d %s", the<DICT>().getLoongMonsterCfgById(id_)["mlv"].toInt(), name),
             colors[kind - 1]);
}

void LoongArmature::die() {
    busy_ = true;
    ui_.show("marks", false);
    Figure* body = figure_ ? figure_->getArmature() : nullptr;
    if (body) figure_->play("dead");
    // Without a loaded body there is nothing to play, and the place is cleared with no wait.
    after(body ? body->lengthOf("dead") : 0, [this] {
        ui_.get("figure").removeChildren();
        id_.clear();
        ui_.show("touch", false);
        // Asks the store anew, as it may have changed during the death: the pause is only for a
        // successor who is already there.
        after(stored() ? untilTheNext : 0, [this] {
            busy_ = false;
            updateData();
        });
    });
}
