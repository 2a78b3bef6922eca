#pragma once

#include <map>
#include <optional>

#include "app/scenes/Fight/FightCommon/Stats/CardInfo.h"

// The damage that each unit of a battle has dealt, for the statistics after it. Units are known by their side and data
// tag; those without a tag (0: summons) and obstacles are not recorded. The director owns it.
class FightHurtRecord {
public:
    struct Entry {
        int64_t totalHurt = 0;
        int tag = 0;
        std::optional<CardInfo> cardInfo;
    };

    void setCardInfo(SoldierGroupType, int tag, CardInfo);  // the tag keeps its total
    void addData(SoldierGroupType, int tag, double hurt);

    // A side's five best, the largest total first; but its leader leads when it is among them.
    std::vector<Entry> getFinalData(SoldierGroupType) const;
    std::optional<int64_t> getMaxHurt() const;  // of both sides

private:
    struct Dealer {
        double total = 0;
        std::optional<CardInfo> cardInfo;
    };

    Dealer* dealer(SoldierGroupType, int tag);

    std::map<std::pair<SoldierGroupType, int>, Dealer> dealers_;
};
