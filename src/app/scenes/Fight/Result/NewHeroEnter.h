#pragma once

#include "app/Common/Screens/CLayerBase.h"

class Figure;

// Introduces a hero in the middle of a battle, over the whole screen. It closes at its animation's end; with
// information about him, that waits for a touch.
class NewHeroEnter final : public CLayerBase {
public:
    enum class Info { without, with };

    NewHeroEnter(std::string cid, Info info) : cid_(std::move(cid)), info_(info) {}

private:
    void initUI() override;
    void touchEnded(const Touch&) override;
    void showInfo();

    std::string cid_;
    Info info_;
    Figure* armature_ = nullptr;
};
