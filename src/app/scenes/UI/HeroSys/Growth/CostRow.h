#pragma once

#include "app/Common/Toolkit.h"
#include "app/Data/Rules/StuffInfo.h"

class ComStuffHead;

// Up to five materials side by side around the node, each with "owned/needed". One that is short is dimmed under a
// plus. A tap says where it is to be had.
class CostRow final : public Node {
public:
    struct Cell {
        StuffInfo stuff;  // its `num_` is what the player has
        int64_t needed = 0;
        std::optional<std::string> itemId;  // what a sweep for it counts

        bool isShort() const { return stuff.num_ < needed; }
    };

    explicit CostRow(Callback<> onJump) : onJump_(std::move(onJump)) {}  // closes the screens that a jump leaves

    void show(std::vector<Cell>);
    void showNames();  // under the icons, from now on

private:
    void init() override;

    Callback<> onJump_;
    std::vector<Cell> cells_;
    std::vector<ComStuffHead*> icons_;
    float pitch_ = 136;
};
