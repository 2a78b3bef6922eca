#pragma once

#include "app/Data/Heroes/CardModule.h"
#include "app/Data/Heroes/KarmaOrigin.h"
#include "app/scenes/UI/HeroSys/HeroLayerNew.h"
#include "rules/heroes/HeroGrowth.h"

// What the stage and star pages of the growth tab share: the cost of the next step, its request, and after the reply
// the animation and the popup that compares the hero before and after.
class HeroStepNode : public HeroTab {
public:
    void showHero(const std::string&) final { redraw(); }
    void storesChanged() final { redraw(); }

protected:
    struct Kind {
        std::string_view layout, resultLayout;
        Request request;
        KarmaOrigin::Method method;
        int CardModule::*reached;
        Cost CardModule::*cost;
        std::string_view animation, sound;
    };

    HeroStepNode(const Kind& kind, HeroLayerNew& screen, Callback<> onChange)
        : HeroTab(kind.layout, screen), kind_(kind), onChange_(std::move(onChange)) {}

    virtual void updateLabelString() = 0;
    void initUI() override { redraw(); }
    void cbRequest(Request, const Json&) override;

    HeroGrowth::Materials missing() const;
    int64_t goldCost() const;
    bool hasGold() const;
    void showPrice(std::string_view resource, int64_t price) const;
    void showNeededLevel(int level) const;

    // Each says what is in the way, if anything is.
    bool lacksLevel(int needed, std::string_view toastKey) const;
    bool lacksGold();
    bool lacksMaterials() const;

    void takeStep();

private:
    void redraw();
    void updateCostGoods();
    void showResult();

    const Kind kind_;
    Callback<> onChange_;
    std::optional<CardModule> oldData;  // as it was when the request went out
    Lock::Token cover_;
};
