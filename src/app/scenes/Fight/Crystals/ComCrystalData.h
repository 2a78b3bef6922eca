#pragma once

#include <deque>
#include <optional>
#include <vector>

#include "app/scenes/Fight/FightCommon/FightEnums.h"
#include "engine/scene/Node.h"

using Crystals = std::vector<enumCrystalType>;

// The node that shows a side's crystals. Each animation calls `done` at its end.
class CrystalTarget : public Node {
public:
    virtual void addEnergyAnim(enumCrystalType, enumEnergyAddType cause, Callback<> done) = 0;
    virtual void removeEnergyAnim(size_t index, Callback<> done) = 0;  // from 0; the crystal has gone already
};

// The crystals that one side spends on its heroes' super skills: five at most, the oldest first. Changes queue up and
// are made one at a time, so that each can be seen: a crystal leaves before its animation, and joins after it. The
// enemy's take half a second each; without a target they take no time.
class ComCrystalData : public virtual Mortal {
public:
    static constexpr size_t capacity = 5;

    explicit ComCrystalData(SoldierGroupType side) : side_(side) {}
    void setTarget(CrystalTarget& target) { target_ = target; }

    // Without a colour, one is drawn. A sixth pushes the oldest out; a side without heroes gets none.
    void addEnergy(enumEnergyAddType cause, std::optional<enumCrystalType> colour = {});
    void addEnergyBySkill(enumCrystalType colour, enumEnergyAddType cause) { addEnergy(cause, colour); }
    void addEnergyRandom();  // for a kill: one time in ten
    // A colourful one pays for a colour that isn't there.
    void removeEnergy(enumCrystalType colour) { queue({.colour = colour}); }
    void removeUselessCrystal();  // those whose colour no living unit has

    const Crystals& getEnergyArr() const { return energyArr; }
    void setEnergyArr(Crystals);
    bool getContainCrystal(enumCrystalType) const;  // or a colourful one
    Crystals getValidEnergyArr() const;             // the colours of the living heroes, but for one that is lent
    bool getB3Color() const { return getValidEnergyArr().size() == 3; }

private:
    struct Command {
        enumCrystalType colour;
        std::optional<enumEnergyAddType> addType;  // none: it removes
        bool bOnly = false;                        // that very colour
    };

    std::optional<enumCrystalType> getCrystalId(const Crystals& valid) const;
    void queue(Command);
    void checkAddOrRm();
    void doAddEnergy(const Command&);
    void doRemoveEnergy(const Command&);
    void animate(const std::function<void(Callback<>)>& show, std::optional<enumCrystalType> joining = {});

    SoldierGroupType side_;
    Weak<CrystalTarget> target_;
    Crystals energyArr;
    std::deque<Command> cmdArr;
    size_t energyCnt = 0;  // with the one that is arriving
    bool isLock = false;
    bool bGive = false;  // the tutorial's crystal has been given
};
