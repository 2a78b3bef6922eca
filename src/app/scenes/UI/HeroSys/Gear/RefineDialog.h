#pragma once

#include "app/Data/Heroes/KarmaOrigin.h"
#include "app/Data/Rules/Cost.h"
#include "app/scenes/UI/HeroSys/Gear/GearPopup.h"

class CostRow;

// Raises the refine level of a weapon or a treasure by one, for gold, items and spare pieces.
class RefineDialog : public GearPopup {
protected:
    // What differs between the two.
    struct Sort {
        std::string layout;
        std::string valueLabels;  // with "Now" and "Next"
        std::string rules;
        std::string typeWord;  // the materials whose ids hold it are spare pieces
        KarmaOrigin::Type karmaType;
        Request request;
        std::string uidField, sparesField;
        std::string doneText;
        bool (*mayRefine)();
    };
    // The piece as it is now.
    struct Step {
        std::string uid, used_by;
        int level = 0, top = 0;
        double rateNow = 1, rateNext = 1;
        Cost cost;
        int64_t gold = 0;
    };

    RefineDialog(GearShown shown, Sort sort) : GearPopup(std::move(shown)), sort_(std::move(sort)) {}

    virtual std::optional<Step> step() const = 0;
    virtual void showHead() = 0;
    virtual int64_t countSpares(std::string_view kind) const = 0;
    virtual std::optional<std::vector<std::string>> spareIds(size_t count) const = 0;  // of its own kind

private:
    void initUI() override;
    void updateUI() override;
    void onEnter() override { updateUI(); }  // back from a room, with more materials
    void cbRequest(Request, const Json&) override;
    void cbRefused(Request) override { updateUI(); }
    void showMaterials(const Cost&);
    void refine();

    Sort sort_;
    CostRow* materials_ = nullptr;
    int levelAsked_ = 0;
};

class WeaponRefineNew final : public RefineDialog {
public:
    explicit WeaponRefineNew(GearShown);

private:
    std::optional<Step> step() const override;
    void showHead() override;
    int64_t countSpares(std::string_view kind) const override;
    std::optional<std::vector<std::string>> spareIds(size_t count) const override;
};

class WeaponBabyRefineNew final : public RefineDialog {
public:
    explicit WeaponBabyRefineNew(GearShown);

private:
    std::optional<Step> step() const override;
    void showHead() override;
    int64_t countSpares(std::string_view kind) const override;
    std::optional<std::vector<std::string>> spareIds(size_t count) const override;
};
