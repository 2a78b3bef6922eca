#pragma once

#include "engine/scene/Node.h"

class ComProgress;

// The bar over a unit. It shows when it is made and at each change, and then fades. It never mirrors with the figure
// that carries it.
class HpBar final : public Node {
public:
    enum BarType { BarTypeGreen = 111, BarTypeRed = 222 };

    explicit HpBar(BarType type) : type_(type) {}

    void setHp(double share);
    double getHp() const { return share_; }
    void setHpOpacity(double fadeSeconds = 2);

private:
    void init() override;
    void animate(double dt) override;
    void catchUp() override;

    BarType type_;
    ComProgress* bar_ = nullptr;
    double share_ = 1;
    double fadeTime_ = 0, timeLeft_ = 0;
};
