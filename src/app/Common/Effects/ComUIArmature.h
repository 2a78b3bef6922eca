#pragma once

#include <map>

#include "engine/figure/Figure.h"
#include "engine/figure/Particles.h"

// Plays a one-off animation over a screen, and keeps all touches from that screen until the play is finished.
//     auto& burst = add<ComUIArmature>("Img/UiSpine/forge/forge.ExportJson");
//     burst.setPosition(GS_SCREEN_CENTER);
//     burst.doPlay({.playerName = "hit", .canTouch = true, .playCb = [this](bool) { strengthen(); }});
class ComUIArmature : public Layer {
public:
    struct Burst {
        std::string event;  // a frame event, and a bone of that name
        std::string particleFile;
    };
    struct Play {
        std::string playerName;  // the animation; a looping one ends only by a tap
        double speed = 1;
        double delaytime = 0;  // from the animation's end to the finish
        std::vector<Burst> plistTab;
        bool canTouch = false;  // a tap finishes the play
        // Called once for a play, with true after a tap; later plays keep it. Without any, the layer removes itself.
        Callback<bool> playCb;
    };

    explicit ComUIArmature(std::string_view filePath);  // loads it in the background

    Callback<> loadback;

    void setPosition(Point);                 // of the figure and its particles; the layer stays
    void doPlay(Play);                       // one that is asked for during the loading starts after it
    void deleteMe(bool isTouchEnd = false);  // finishes the play; nothing when it is finished already

    bool hits(Point) const override { return true; }

private:
    void init() override;
    bool touchBegan(const Touch&) override;
    void loaded();
    void start();
    void frameEvent(const std::string& event);

    std::string filePath_;
    Point point_;
    std::optional<Play> play_;
    Callback<bool> onFinish_;
    Figure* armature_ = nullptr;
    Handle outDelay_;
    std::map<std::string, Particles*> particles_;  // by event
};
