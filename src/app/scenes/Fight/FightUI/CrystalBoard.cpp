/*
 * Shows a crystal store as a row of slots and animates what comes and goes. Crystal i of the store
 * hangs in slot i of slots_, so the slots are reordered whenever one is emptied. watch() has to
 * come before an add, which asks the store for the next free slot. Each animation reports its end
 * through its callback.
 */
#include "app/scenes/Fight/FightUI/CrystalBoard.h"

#include "app/Common/Figures/ArmatureFile.h"
#include "app/Common/Figures/ComArmature.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/ProgressBar.h"

namespace {

constexpr float slotGap = 26.5f;
constexpr double frame = 1.0 / 30;
// Tells the crystal from the sparkles that hang in the same slot.
constexpr const char* crystalName = "crystal";

std::string pictureOf(enumCrystalType colour) {
    return "Img/Fight/ui/crystal" + std::to_string(int(colour)) + ".png";
}

const char* pictureOf(enumEnergyAddType cause) {
    switch (cause) {
    case enumEnergyAddType::Time: return "Img/Fight/ctrlBoard/timeGet.png";
    case enumEnergyAddType::Kill: return "Img/Fight/ctrlBoard/killGet.png";
    case enumEnergyAddType::Skill: return "Img/Fight/ctrlBoard/skillGet.png";
    default: return "Img/Fight/ctrlBoard/giftGet.png";
    }
}

std::string pictureOfCount(size_t count) {
    return "Img/Fight/hp/debuff/" + std::to_string(count) + ".png";
}

// Relies on four consecutive values in each enum, from blue and from Time on. The counts run from
// 0 up to and including the capacity, since an empty and a full tray show a number too.
std::vector<std::string> allPictures() {
    std::vector<std::string> all;
    for (int i = 0; i < 4; ++i) {
        all.push_back(pictureOf(enumCrystalType(int(enumCrystalType::blue) + i)));
        all.push_back(pictureOf(enumEnergyAddType(int(enumEnergyAddType::Time) + i)));
    }
    for (size_t count = 0; count <= ComCrystalData::capacity; ++count) all.push_back(pictureOfCount(count));
    return all;
}

void sparkle(Node& slot, std::string_view animation) {
    auto& effect = slot.add<ComArmature>(ArmatureFile::common("Zdzz"));
    effect.pos = slot.size.center();
    effect.z = 100;
    effect.playAnim(animation);
}

}  // namespace

void CrystalBoard::init() {
    ui_ = Ui::load(*this, "CSB/Fight/CrystalBoard.csb");
    the<Pictures>().load(allPictures(), *this, {});
    time_ = &ui_.get<ProgressBar>("time");
    for (size_t i = 0; i < ComCrystalData::capacity; ++i) {
        slots_.push_back(&ui_.get("slots").add<Sprite>("Img/Fight/ui/crystalDefault.png"));
        slots_.back()->pos.x = slotGap * float(i);
    }
}

void CrystalBoard::watch(ComCrystalData& store) {
    store_ = store;
    store.setTarget(*this);
    // Clears what an earlier store has left; the new one's crystals then appear without animation.
    for (Node* slot : slots_) slot->removeChildren();
    for (size_t i = 0; const enumCrystalType colour : store.getEnergyArr()) putCrystal(i++, colour);
    refreshEnergyBoard();
}

void CrystalBoard::setProgress(double share) {
    time_->setPercent(share * 100);
}

Node& CrystalBoard::putCrystal(size_t index, enumCrystalType colour) {
    Node& slot = *slots_.at(index);
    Node& crystal = slot.add<Sprite>(pictureOf(colour));
    crystal.name = crystalName;
    crystal.pos = slot.size.center();
    return crystal;
}

void CrystalBoard::addEnergyAnim(enumCrystalType colour, enumEnergyAddType cause, Callback<> done) {
    showAddType(colour, cause);
    // The store must not count the new crystal yet: with two in it, the new one goes to index 2,
    // the third slot. A full store has no slot for it, and at() would throw.
    Node& crystal = putCrystal(store_->getEnergyArr().size(), colour);
    crystal.setScale(2);
    crystal.opacity = 0;
    sparkle(*crystal.parent(), "ZzCome");
    // The crystal stays unseen for 6 frames while the sparkle starts, then shrinks into place: 15
    // frames, half a second in all.
    crystal.run(seq(delay(6 * frame), together(scaleTo(5 * frame, 0.9f), fadeIn(5 * frame)), scaleTo(4 * frame, 1),
                    call([this, done] {
                        done();
                        // After the callback, so that the number shows what the store holds by
                        // then.
                        refreshEnergyBoard();
                    })));
}

void CrystalBoard::showAddType(enumCrystalType colour, enumEnergyAddType cause) {
    // One word at a time: a new crystal cuts short the word before it, which would otherwise take
    // 1.6 seconds to rise and fade.
    if (popup_) popup_->remove();
    Node& word = add<Sprite>(pictureOf(cause));
    word.pos = {-15, 48};
    word.passesOpacity = true;
    word.add<Sprite>(pictureOf(colour)).pos = {word.size.width + 15, word.size.height / 2};
    word.run(seq(moveBy(0.8, {0, 50}), fadeOut(0.8), removeSelf()));
    popup_ = word;
}

void CrystalBoard::removeEnergyAnim(size_t index, Callback<> done) {
    refreshEnergyBoard();
    Node* crystal = slots_.at(index)->childByName(crystalName);
    // Without a crystal there is nothing to animate, but the caller still gets its answer.
    if (!crystal) return done();
    sparkle(*slots_[index], "ZzGo");
    crystal->run(seq(scaleTo(2 * frame, 0.9f), together(scaleTo(4 * frame, 1.2f), fadeOut(4 * frame)), delay(0.3),
                     call([this, crystal, index, done] {
                         // The crystal goes before the reordering, since its slot is used again at
                         // the right end and fades in there.
                         crystal->remove();
                         reorderEnergyPos(index);
                         done();
                     })));
}

// The emptied slot comes back as the last.
void CrystalBoard::reorderEnergyPos(size_t emptied) {
    // Emptying index 1 of A, B, C, D gives A, C, D, B.
    std::rotate(slots_.begin() + emptied, slots_.begin() + emptied + 1, slots_.end());
    slots_.back()->pos.x = slotGap * float(slots_.size() - 1);
    slots_.back()->opacity = 0;
    for (size_t i = emptied; i < slots_.size(); ++i) {
        // A slide still running from an earlier removal would pull the slot towards its old place.
        // The new target comes from the index, so it is right wherever the slot was stopped.
        slots_[i]->stopAllActions();
        slots_[i]->run(together(moveTo(0.4, {slotGap * float(i), 0}), fadeIn(0.4)));
    }
}

void CrystalBoard::refreshEnergyBoard() {
    if (!store_) return;
    const size_t count = store_->getEnergyArr().size();
    ui_.picture("count", pictureOfCount(count));
    Node& full = ui_.get("full");
    full.visible = count >= ComCrystalData::capacity;
    if (!full.visible) full.stopAllActions();
    // Blinks only if it is not blinking already; otherwise each refresh of a full tray would add
    // another loop.
    if (full.visible && !full.hasActions()) full.run(forever(seq(fadeOut(1), fadeIn(1))));
    onChange(*store_);
}
