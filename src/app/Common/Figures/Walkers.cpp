/*
 * Fills a place with walking figures and keeps their name plates readable. `show` stores the
 * walkers and loads their armatures; `addFigures` then builds the figures, sorts them by nearness
 * and starts `animate`, which fades covered plates. `showOthers` hides or shows everybody but the
 * player, by a choice kept in the settings, and is applied again whenever figures or buttons are
 * added.
 */
#include "app/Common/Figures/Walkers.h"

#include "app/Common/Figures/ComHeroArmature.h"
#include "app/Common/Figures/TitleNode.h"
#include "engine/base/Random.h"
#include "engine/base/Settings.h"

namespace {

constexpr Size platesSize{170, 75};
constexpr double fadeSeconds = 0.3;

}  // namespace

void fadeCovered(const std::vector<NamePlates>& nearestFirst, double seconds) {
    std::vector<Point> shown;
    for (const auto& [plates, feet] : nearestFirst) {
        // Only plates that are themselves shown can cover others. With feet at x = 0, 100 and 200
        // on one height, the second is covered by the first, but the third stays, being 200 from
        // the first.
        const bool covered = std::ranges::any_of(shown, [feet](Point other) {
            return std::abs(feet.x - other.x) < platesSize.width && std::abs(feet.y - other.y) < platesSize.height;
        });
        if (!covered) shown.push_back(feet);
        // A full fade takes `fadeSeconds` at any frame rate: a frame of 0.1 s moves the opacity by
        // 85.
        const double step = 255 * seconds / fadeSeconds;
        plates->opacity = uint8_t(std::clamp(plates->opacity + (covered ? -step : step), 0.0, 255.0));
    }
}

void Walkers::show(std::vector<Walker> walkers) {
    removeChildren();
    figures_.clear();
    walkers_ = std::move(walkers);
    std::vector<std::string> ids;
    for (const Walker& walker : walkers_)
        if (!std::ranges::count(ids, walker.armatureId)) ids.push_back(walker.armatureId);
    // Each armature is requested once, however many walkers share it. The figures wait for the
    // load, which is why they are made with `isload` off.
    ComHeroArmature::proLoad(
        ids, *this, [this] { addFigures(); }, ComHeroArmature::WithTitle::yes);
}

// Who stands lower is nearer, the player himself in front of all.
void Walkers::addFigures() {
    // Cleared again, because two calls of `show` may both see their loads finish, and the crowd
    // must not double.
    removeChildren();
    figures_.clear();
    const auto somewhere = [](float from, float to) {
        return float(the<Random>().between(int64_t(from), int64_t(to)));
    };
    for (const Walker& walker : walkers_) {
        auto& figure = add<ComHeroArmature>(walker.armatureId, ComHeroArmature::Options{.isload = false});
        figure.pos = {somewhere(place_.start.left(), place_.start.right()),
                      walker.isMe ? place_.start.bottom() : somewhere(place_.start.bottom(), place_.start.top())};
        // A lower y gives a higher z: 912 at y = 88, but 840 at y = 160.
        figure.z = 1000 - int(figure.pos.y);
        figure.changeWeapon(walker.lgwid);
        figure.setPet(walker.pet);
        figure.setPatrol(place_.left, place_.right);

        auto& plates = figure.add<Node>();
        plates.z = 1;
        plates.passesOpacity = true;
        Ui::load(plates, "CSB/Common/WalkerName.csb").text("name", walker.name);
        auto& title = plates.add<TitleNode>();
        title.pos = {0, 215};
        title.show(walker.useTitle, walker.guild_name);
        figures_.push_back({&figure, &plates, walker.isMe});
    }
    // Ascending y is the nearest-first order that `fadeCovered` relies on.
    std::ranges::sort(figures_, {}, [](const Figure& figure) { return figure.body->pos.y; });
    showOthers();
    setAnimating(true);
}

void Walkers::animate(double seconds) {
    std::vector<NamePlates> shown;
    // Hidden figures are left out, or their unseen plates would make others fade.
    for (const auto& [body, plates, isMe] : figures_)
        if (body->visible) shown.push_back({plates, body->pos});
    fadeCovered(shown, seconds);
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
    // Without an argument the stored number decides; whatever isn't `hidden` counts as shown.
    const bool hides = others.value_or(Others(settings.getInt(settingsKey_))) == Others::hidden;
    settings.set(settingsKey_, int(hides ? Others::hidden : Others::shown));
    if (switch_) {
        // The button on view is the one that undoes the present state.
        switch_->show("showOthers", hides);
        switch_->show("hideOthers", !hides);
    }
    for (const Figure& figure : figures_) figure.body->visible = figure.isMe || !hides;
}
