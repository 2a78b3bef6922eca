#pragma once

#include <set>

#include "app/Common/Screens/BaseScene.h"

class FightLayer;

// The scene of every battle. Who starts one sets the mode in `DungeonData`, makes the scene, hands the director and the
// scene what else the battle needs, and pushes it; the result screens pop it. It loads the battle's figures behind a
// cover, then makes the layer of the mode.
class FightScene final : public BaseScene {
public:
    using LayerMaker = std::function<Owned<FightLayer>()>;

    FightScene();
    explicit FightScene(LayerMaker);  // in place of the mode's layer
    ~FightScene() override;

    void setBFBuffId(int buffId) { bfBuffId_ = buffId; }
    void goFight();    // another battle in this scene, as `DungeonData` describes it now
    void initLayer();  // once the figures are loaded
    void dropAtExit(const std::vector<std::string>& figureFiles);
    void dropFigures();  // those, and the pictures that nothing shows any more, at once: between two rounds

    // The battle clock, in seconds. It follows the battle's speed, stands while the scene is paused, and is never
    // reset.
    double time() const { return double(ticks_) * tickTime; }
    FightLayer* fightLayer() const { return fightLayer_.get(); }

private:
    static constexpr double tickTime = 0.02;

    void init() override;
    void onEnter() override;
    void onExit() override;
    bool backKeyPressed() override;
    void startClock();

    LayerMaker makeLayer_;
    Weak<FightLayer> fightLayer_;
    Weak<Node> fightPreload_;
    std::set<std::string> figureFiles_;
    std::optional<int> bfBuffId_;
    int64_t ticks_ = 1;
    Handle clock_;
};
