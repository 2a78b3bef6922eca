#pragma once

#include "app/Common/Toolkit.h"
#include "rules/leader/Companions.h"

class ComStuffHead;
class HaremBitNode;
struct HaremModule;

// The companions' court, where they are invited, fed, renamed and asked to follow. The city opens it once the store is
// filled.
class HaremLayer final : public CLayerBase {
private:
    // Food that is being served while a finger rests on it.
    struct Batch {
        std::string foodId;
        Feeding feeding;
        int64_t owned = 0, cap = 0;
        std::string capToast;
        int64_t count = 0;
        int ticks = 0;
        Weak<ComStuffHead> icon;
        Lock::Token listHold;
    };

    void initUI() override;
    void updateUI() override;
    void cbRequest(Request, const Json&) override;
    void cbRefused(Request) override { updateUI(); }

    const HaremModule* selected() const;
    void select(const HaremModule&);
    void showCompanion(const HaremModule&);
    void showGrowth(const HaremModule&);
    void toggleFollowing();
    void askToUnlock();
    void offerGuide();

    // In HaremLayerFeeding.cpp.
    void addFoodList();
    void showFoods(const HaremModule&);
    void fillFood(const Ui& cell, const std::string& foodId);
    ComStuffHead* firstOwnedFood() const;
    std::optional<Batch> batchOf(const std::string& foodId) const;  // none, with a toast, when she can't have any
    void tapFood(const std::string& foodId);
    void holdFood(const std::string& foodId, ComStuffHead& icon);
    void tickBatch();
    void endBatch();
    void dropBatch();
    void serve(const std::string& foodId, int64_t count);

    HaremBitNode* faces_ = nullptr;
    GridView* foodList_ = nullptr;
    std::string selectedId_;
    std::vector<std::string> foodIds_;
    std::optional<Batch> batch_;
    Handle batchTimer_;
    bool wasHeld_ = false;  // the lift of this touch is no tap
};
