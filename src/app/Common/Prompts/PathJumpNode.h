#pragma once

#include "app/Common/Screens/Ui.h"

// One row of a where-to-obtain list, around its origin: a campaign room or a feature, to which a tap leads. Whoever
// shows it has said by `setClearCityFunc` how its screens are closed.
class PathJumpNode final : public UiNode {
public:
    static constexpr float width = 475, height = 107;

    struct Params {
        int64_t neededCount = 0;
        std::optional<std::string> itemId;  // what a sweep in that room counts
        Callback<> onJumped;                // a feature has opened
        Callback<> onDungeonJump;           // a room was tapped, open or not
        Callback<> beforeJump;
    };

    // Fills a node that has a size with a list of them, scaled to its width. `sourceKeys` is a member of the screen.
    static GridView& list(const Ui&, std::string_view holder, const std::vector<std::string>& sourceKeys, Params);

    static std::string nameOf(std::string_view sourceKey);  // the key itself when it is a plain text

    PathJumpNode() : UiNode("CSB/Common/PathJumpNode.csb") {}

    void show(std::string_view sourceKey, Params);  // a room id, or a jump word

private:
    void initUI() override;
    void jump();

    std::string key_;
    Params params_;
};
