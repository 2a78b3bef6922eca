#pragma once

#include "app/Common/Toolkit.h"

// The card of another player: his leader, stats, god weapon and best heroes, and the ways to befriend him, give him
// something and find his city. Given his name it only shows him.
class PlayerInfoNode final : public CLayerBase {
public:
    explicit PlayerInfoNode(std::string uid, std::string name = {})
        : CLayerBase{{.bDark = true, .animType = LBAnimType::SCALEOUT}}, uid_(std::move(uid)), name_(std::move(name)) {}

private:
    void initUI() override;
    void cbRequest(Request, const Json& reply) override;
    void build();
    void showTexts();
    void showGodWeapon();
    void createHero();
    void showHeroes();
    void showButtons();
    void upDateBtn();
    void goToCity();
    bool showsOnly() const { return !name_.empty(); }

    std::string uid_, name_;
    Json player_;  // none before the reply
    int cityX_ = 0, cityY_ = 0;
};
