#pragma once

#include "engine/draw/ColorLayer.h"

// The black cover before a battle. It loads every figure that the battle can need, with the progress on the scene's
// loading display; then, or after so many seconds at the latest, it calls back once and removes itself.
class FightPreload final : public ColorLayer {
public:
    // Who takes part.
    struct Cast {
        std::vector<std::string> units;         // armature ids; the player's shapeshifted leader comes by itself
        std::vector<std::string> templeSkills;  // armature ids

        static Cast of(std::vector<std::string> units, const std::vector<std::string>& godIds);
        static Cast ofTutorial();
    };

    FightPreload(Cast, Callback<> callback, double longestWait = 8);

    // Those that exist, each once: for the scene to drop when the battle is over.
    const std::vector<std::string>& files() const { return files_; }

private:
    void init() override;
    void onEnter() override;
    void listFiles();
    void fileLoaded();
    void finish();

    Cast cast_;
    Callback<> callback_;
    double longestWait_;
    std::vector<std::string> files_;
    size_t loaded_ = 0;
    bool started_ = false;
};
