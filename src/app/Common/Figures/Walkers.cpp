#include "app/Common/Figures/Walkers.h"

#include "app/Common/Figures/ComHeroArmature.h"
#include "engine/base/Random.h"
#include "engine/base/Settings.h"

void Walkers::show(std::vector<Walker> walkers) {
    removeChildren();
    others_.clear();
    walkers_ = std::move(walkers);
    std::vector<std::string> ids;
    for (const Walker& walker : walkers_)
        if (!std::ranges::count(ids, walker.armatureId)) ids.push_back(walker.armatureId);
    ComHeroArmature::proLoad(
        ids, *this, [this] { addFigures(); }, ComHeroArmature::WithTitle::yes);
}

// Who stands lower is nearer.
void Walkers::addFigures() {
    removeChildren();
    others_.clear();
    const auto somewhere = [](float from, float to) {
        return float(the<Random>().between(int64_t(from), int64_t(to)));
    };
    for (const Walker& walker : walkers_) {
        auto& figure = add<ComHeroArmature>(walker.armatureId, ComHeroArmature::Options{.isload = false});
        figure.pos = {somewhere(place_.start.left(), place_.start.right()),
                      somewhere(place_.start.bottom(), place_.start.top())};
        figure.z = 1000 - int(figure.pos.y);
        figure.changeWeapon(walker.lgwid);
        figure.setPet(walker.pet);
        Ui::load(figure, "CSB/Common/WalkerName.csb").text("name", walker.name);
        figure.showTitleGuild({0, 215}, walker.useTitle, walker.guild_name);
        figure.setPatrol(place_.left, place_.right);
        if (!walker.isMe) others_.push_back(&figure);
    }
    showOthers();
}

void Walkers::addSwitch(const Ui& ui) {
    switch_ = ui;
    const std::string folder = "IMGUI/MainCityRes/GodWeaponPalaceRes/";
    ui.button("showOthers", {.picture = folder + "gPAShowBtn.png"}, [this] { showOthers(Others::shown); });
    ui.button("hideOthers", {.picture = folder + "gPAHideBtn.png"}, [this] { showOthers(Others::hidden); });
    showOthers();
}

void Walkers::showOthers(std::optional<Others> others) {
    Settings& settings = the<Settings>();
    const bool hides = others.value_or(Others(settings.getInt(settingsKey_))) == Others::hidden;
    settings.set(settingsKey_, int(hides ? Others::hidden : Others::shown));
    if (switch_) {
        switch_->show("showOthers", hides);
        switch_->show("hideOthers", !hides);
    }
    for (ComHeroArmature* figure : others_) figure->visible = !hides;
}
