#pragma once

#include "app/Common/Toolkit.h"

class ComUIArmature;
struct LWeaponModule;

// Forges stars into the worn pieces: one attempt, or one after the other until a star holds. Tells its opener whether
// any was gained.
class MainHeroEqAUpStarNode final : public CLayerBase {
public:
    explicit MainHeroEqAUpStarNode(std::string wornId) : CLayerBase{{.bDark = true}}, id_(std::move(wornId)) {}

private:
    enum class Mode { once, automatic };

    void initUI() override;
    void updateUI() override;
    void onEnter() override { updateUI(); }  // he may have been away for stones
    void cbRequest(Request, const Json&) override;
    void cbRefused(Request) override { busy_ = false; }

    void showAttempt(const LWeaponModule&);
    void turn(int way);
    void attempt(Mode);
    void forge();
    void seekStones();
    const LWeaponModule* piece() const;
    Json nextCost() const;

    std::string id_;
    std::vector<std::string> eligible_;
    ComUIArmature* forging_ = nullptr;
    int starsBefore_ = 0;
    Mode mode_ = Mode::once;
    bool busy_ = false;  // from an attempt's first blow to its answer
};
