#pragma once

#include "app/Common/Toolkit.h"
#include "app/Data/Leader/LWeaponModule.h"

// A worn piece and a loose one side by side, with their secondary attributes and the gold that it costs to move them.
class PiecePairDialog : public CLayerBase {
protected:
    PiecePairDialog(std::string wornId, std::string looseId)
        : CLayerBase{{.bDark = true}}, wornId_(std::move(wornId)), looseId_(std::move(looseId)) {}

    // The price is the higher of the two pieces'. False: one of them is gone, and the dialog closes.
    bool loadPair(std::string_view layout, int64_t LWeaponModule::*priceOfPiece);
    const LWeaponModule* worn() const;
    const LWeaponModule* loose() const;

    std::string wornId_, looseId_;
    int64_t price_ = 0;
};

// Swaps the secondary attributes of the two, once.
class MainHeroEqAttributeChangeNode final : public PiecePairDialog {
public:
    MainHeroEqAttributeChangeNode(std::string wornId, std::string looseId)
        : PiecePairDialog(std::move(wornId), std::move(looseId)) {}

private:
    void initUI() override;
    void updateUI() override;
    void cbRequest(Request, const Json&) override;
};

// Uses the loose piece up, and puts one of its attributes, drawn by lot, into the chosen row of the worn one.
class MainHeroEqAttributeWashNode final : public PiecePairDialog {
public:
    MainHeroEqAttributeWashNode(std::string wornId, std::string looseId)
        : PiecePairDialog(std::move(wornId), std::move(looseId)) {}

private:
    using Slots = std::vector<std::optional<LWeaponModule::Attribute>>;

    void initUI() override;
    void cbRequest(Request, const Json& reply) override;
    // Who left while the wash is under way would never be offered the old attribute back.
    bool letsTouchBelow(const Touch&) override { return !closing() && !isSending(Req::LeaderChooseSecondAttr); }

    void listWornRows();
    void choose(size_t row);
    void wash();
    void roll(size_t drawnSlot);
    void lightRow(std::string_view column, size_t row) const;
    void showResult(size_t slot);

    Slots before_;                       // of the worn piece
    std::vector<size_t> slotsOfRows_;    // what each row that can be chosen stands for
    std::vector<size_t> materialSlots_;  // the filled ones
    std::optional<size_t> chosenRow_;
    int materialStars_ = 0;
};

// The attribute before a wash and after it: the player keeps the new one, or pays to have the old one back.
class MainHeroEqAttributeWashSureNode final : public CLayerBase {
public:
    using Slot = std::optional<LWeaponModule::Attribute>;

    MainHeroEqAttributeWashSureNode(Slot before, Slot after)
        : CLayerBase{{.bDark = true}}, before_(std::move(before)), after_(std::move(after)) {}

private:
    void initUI() override;
    void cbRequest(Request, const Json&) override { deleteMe(Changed::yes); }
    void showSlot(std::string_view label, const Slot&) const;

    Slot before_, after_;
};
