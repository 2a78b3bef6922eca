/*
 * Lets the player swap a hero's weapon or treasure for another piece. The base class holds the
 * grid and the ids behind it, and owns the drawing and the replies as private overrides. The two
 * final classes supply only content, through three pure virtuals: the worn piece, the candidates
 * and the look of a cell.
 */
#pragma once

#include "app/Data/Heroes/KarmaOrigin.h"
#include "app/scenes/UI/HeroSys/Gear/GearPopup.h"

class SmithyCellNode;

// A hero with what it wears, beside a list of what it could wear instead. A tap on a piece puts that on.
class GearChange : public GearPopup {
protected:
    GearChange(GearShown shown, std::string layout)
        : GearPopup(std::move(shown), LBAnimType::DEFAULT), layout_(std::move(layout)) {}

    virtual void showWorn() = 0;
    virtual std::vector<std::string> candidates() const = 0;  // unique ids, in their order
    virtual void fill(SmithyCellNode&, const std::string& uid) = 0;

    void equip(Request, std::string field, const std::string& uid, KarmaOrigin);

    GridView* list_ = nullptr;

private:
    void initUI() override;
    void updateUI() override;
    void touchedOutside() override { dismiss(); }
    void cbRequest(Request, const Json&) override;

    std::string layout_;
    std::vector<std::string> uids_;
};

class WeaponChange final : public GearChange {
public:
    explicit WeaponChange(GearShown shown) : GearChange(std::move(shown), "CSB/HeroSys/WeaponChange.csb") {}

private:
    void showWorn() override;
    std::vector<std::string> candidates() const override;
    void fill(SmithyCellNode&, const std::string& uid) override;
    // Needs the grid to exist already, as list_ starts out null and isn't checked here. GearPopup
    // calls this before its redraw, and only if the hero or piece has really changed.
    void turned() override { list_->reload(); }
};

class WeaponBabyChange final : public GearChange {
public:
    explicit WeaponBabyChange(GearShown shown) : GearChange(std::move(shown), "CSB/HeroSys/WeaponBabyChange.csb") {}

private:
    void showWorn() override;
    std::vector<std::string> candidates() const override;
    void fill(SmithyCellNode&, const std::string& uid) override;
};
