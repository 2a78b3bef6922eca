#pragma once

#include <vector>

#include "engine/scene/Node.h"

// Kezhi: the attacker's country restrains the unit's; Beikezhi: it is restrained. Debuff: damage over time.
enum class enHurtNumType { Normal = 1, Critical, Kezhi, Beikezhi, Debuff, Recover, Anger, SecKill };

// The number that leaps from a unit that is hit, or rises from one that is healed. It removes itself.
class HurtNum final : public Node {
public:
    struct Params {
        double num = 0;  // above 0 a loss, else a gain
        enHurtNumType hurtType = enHurtNumType::Normal;
        bool bCritical = false;  // half as large again
    };

    explicit HurtNum(Params params) : params_(params) {}

    std::vector<std::string> pictures() const;  // from left to right
    static std::vector<std::string> allPictures();

private:
    void init() override;
    void catchUp() override;

    Params params_;
    Node* number_ = nullptr;
    bool written_ = false;
};
