#pragma once

#include "app/scenes/UI/HeroSys/HeroLayerNew.h"

struct ArmorModule;
struct EquipModule;
struct UserModule;
struct WeaponBabyModule;

// The piece that a popup shows: what a hero wears, or, without a hero, one by its unique id.
struct GearShown {
    std::string ucid;
    std::string uid;
    bool isSmithy = false;  // no change button and no red dots
    Callback<> onJump;      // closes the hero list or the smithy when the player leaves to get a material
};

// What the pages of a weapon, a treasure or a piece of armour and their dialogs have in common. Their host's arrows
// turn them to another piece, and the dialog that is open on them with them.
//     open<WeaponInfoLayer>(*this, GearShown{.uid = uwid, .isSmithy = true, .onJump = close}).showPiece(nextUwid);
class GearPopup : public CLayerBase, public HeroPage {
public:
    void showHero(const std::string& ucid) override;
    void showPiece(const std::string& uid);

protected:
    explicit GearPopup(GearShown shown, LBAnimType entry = LBAnimType::SCALEOUT)
        : CLayerBase{{.bDark = true, .animType = entry}}, shown_(std::move(shown)) {}

    // Each lasts until the next reply, and is null when there is none.
    const CardModule* hero() const;
    const EquipModule* weapon() const;
    const WeaponBabyModule* treasure() const;
    const ArmorModule* armor() const;

    static const UserModule& user();
    static int levelCap();  // of weapons and treasures
    // Whether the player may refine; if not, a toast says from when on.
    static bool mayRefineWeapons();
    static bool mayRefineTreasures();

    // A dialog that takes this popup along when it closes, and a list that only has it redrawn.
    template <class Dialog, class... A>
    void openDialog(A&&... args) {
        openOnTop<Dialog>(std::forward<A>(args)...).onClose = [this](Changed changed) { deleteMe(changed); };
    }
    template <class List>
    void openList() {
        openOnTop<List>().onClose = [this](Changed changed) {
            if (changed == Changed::yes) markChanged();
            updateUI();
        };
    }

    void centreButtons() const;  // of a page: those of its three that show
    void showRedTip(std::string_view button, bool due) const;
    virtual void turned() {}  // to another piece, before the redraw

    GearShown shown_;

private:
    template <class T, class... A>
    T& openOnTop(A&&... args) {
        T& opened = open<T>(*this, shown_, std::forward<A>(args)...);
        onTop_ = static_cast<GearPopup&>(opened);
        return opened;
    }
    void turnTo(const std::string& ucid, const std::string& uid);

    Weak<GearPopup> onTop_;
};
