#pragma once

#include "app/Common/Toolkit.h"

struct ArmorModule;
struct CardModule;

// What a hero must be to wear armour of that position and stage; empty where anyone can.
std::string armorRequirement(int pos, int stage);

// What a piece of armour would give a hero, line by line, over its buttons. It hangs from its origin.
class HeroArmorAttributeDetailNode final : public Node {
public:
    static constexpr float width = 380;

    enum Tag { infoTag = 101, eqTag };
    enum class Buttons { detail, detailAndWear };

    void show(const ArmorModule&, const CardModule& hero, Buttons, Callback<Tag> onButton);
    float height() const { return height_; }

private:
    void showWearer(const ArmorModule&, Buttons);
    void addLine(const std::string& text, Color = {});
    void addDivider();
    void addButtons(Buttons, std::optional<std::string> unmet, Callback<Tag> onButton);

    Ui ui_;
    float height_ = 100;
};

// A tapped piece of armour, beside the one that the hero wears in its place. Its opener hears `Changed::yes` when the
// hero has put it on.
class HeroArmorAttributeTontrol final : public CLayerBase {
public:
    HeroArmorAttributeTontrol(std::string uaid, std::string ucid, Callback<std::string> onDetail)
        : uaid_(std::move(uaid)), ucid_(std::move(ucid)), onDetail_(std::move(onDetail)) {}

private:
    void initUI() override;
    void touchedOutside() override { dismiss(); }
    void cbRequest(Request, const Json&) override { deleteMe(Changed::yes); }
    float addBox(Node& holder, const ArmorModule&, const CardModule&);  // answers its height

    std::string uaid_, ucid_;
    Callback<std::string> onDetail_;
};
