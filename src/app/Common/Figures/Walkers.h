#pragma once

#include <optional>

#include "app/Common/Screens/Ui.h"
#include "app/Data/Player/Walker.h"

class ComHeroArmature;

// The name, title and guild over a figure that stands at `feet`.
struct NamePlates {
    Node* node;
    Point feet;
};
// In a crowd, plates that a nearer one would cover fade away until there is room for them. Call it each frame.
void fadeCovered(const std::vector<NamePlates>& nearestFirst, double seconds);

// Players who walk about in a place: the player himself, and others whom he may hide. The device remembers that by the
// place's settings key.
//     walkers_ = &scroll.add<Walkers>(Walkers::Place{.start = {{700, 88}, {800, 160}}, .left = 200, .right = 1524},
//     "AUNMapU"); walkers_->addSwitch(ui_.part("toggle"));
class Walkers final : public Node {
public:
    struct Place {
        Rect start;                 // where each of them first stands
        float left = 0, right = 0;  // between which they wander
    };
    enum class Others { shown = 1, hidden };

    Walkers(const Place& place, std::string_view settingsKey) : place_(place), settingsKey_(settingsKey) {}

    void show(std::vector<Walker>);               // in place of those before
    void showOthers(std::optional<Others> = {});  // none: as the device remembers
    void addSwitch(const Ui&);                    // the buttons on its nodes "showOthers" and "hideOthers"

private:
    struct Figure {
        ComHeroArmature* body;
        Node* plates;  // name, title and guild
        bool isMe;
    };

    void addFigures();
    void animate(double seconds) override;

    const Place place_;
    const std::string settingsKey_;
    std::vector<Walker> walkers_;
    std::vector<Figure> figures_;  // the nearest first
    std::optional<Ui> switch_;
};
