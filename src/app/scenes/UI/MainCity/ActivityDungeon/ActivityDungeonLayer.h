#pragma once

#include "app/Common/Screens/CLayerBase.h"

enum class Feature;
struct SpecialDungeon;

// One of the daily trials. Their index, from 1, is their place on the screen.
struct DailyTrial {
    std::string_view world;  // of "sepcialdungeonworldconfig"
    Feature feature;
    std::string_view guide;  // the room whose first win leads the player here

    static const DailyTrial& at(int index);

    Json config() const;
    const SpecialDungeon& course() const;
    int64_t triesLeft() const;
    int64_t restLeft() const;  // seconds until the army may fight there again
    Json difficulty(int number) const;
};

// The four daily trials: each with its tries, its rest after a win, and the sweep of all the tries that are left.
class ActivityDungeonLayer final : public CLayerBase {
public:
    ActivityDungeonLayer() : CLayerBase{{.bDark = true, .animType = LBAnimType::SCALEOUT}} {}

private:
    void initUI() override;
    void updateUI() override;
    void onEnter() override;
    void cbRequest(Request, const Json&) override;
    void show(int index);
    void showTries(int index);
    bool mayPlay(const DailyTrial&) const;  // tells the player why not
    void play(int index);
    void sweep(int index);
    void offerGuides();
};
