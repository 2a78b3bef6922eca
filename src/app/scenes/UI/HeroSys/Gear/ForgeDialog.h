#pragma once

#include "app/Data/Heroes/KarmaOrigin.h"
#include "app/scenes/UI/HeroSys/Gear/GearPopup.h"
#include "rules/heroes/GearGrowth.h"

class ComUIArmature;

// A dialog that strengthens gear. A purchase is fixed when its forging starts and goes out when that ends; no other
// starts until it is answered.
class ForgeDialog : public GearPopup {
protected:
    using GearPopup::GearPopup;

    void forge(Request, Json data, std::optional<KarmaOrigin> = {});
    bool isBusy() const { return busy_; }
    virtual void forged() = 0;  // it has succeeded, and the redraw follows

private:
    void cbRequest(Request, const Json&) final;
    void cbRefused(Request) final;

    ComUIArmature* forging_ = nullptr;
    bool busy_ = false;
};

// One that sells levels for gold: one for a tap on "btnStrengthen", as many as were counted up while that was held, or
// all that can be had for "btnOne".
class LevelForge : public ForgeDialog {
protected:
    struct Ladder {
        GearGrowth::LevelPrices prices;
        int level = 1;
        int top = 1;            // of the piece
        int highest = 1;        // that the player can reach now
        std::string boundText;  // the key of what says so

        int64_t nextCost(int from) const { return from < top ? prices.of(from + 1).toInt() : 0; }
    };

    using ForgeDialog::ForgeDialog;

    virtual std::optional<Ladder> ladder() const = 0;  // nothing without a piece
    virtual void showLevel(int level) = 0;             // and the one after it, on a copy of the piece
    virtual void buy(int levels) = 0;

    void showButtons(const std::string& picture, std::string_view strengthenText, std::string_view oneKeyText);
    void showStep(const Ladder&, int level);  // the two levels, the price and the arrows
    int64_t showOneKeyCost(const Ladder&);    // answers it
    void turned() override;

private:
    enum class Levels { one, all };

    static GearGrowth::LevelPrices::Plan planOf(const Ladder&);
    void tapped(Levels);
    void beginHold();
    void endHold();

    Handle holding_;
    int held_ = 0;  // levels
};
