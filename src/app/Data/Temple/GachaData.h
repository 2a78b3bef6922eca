#pragma once

#include <optional>

#include "app/Data/Rules/StuffInfo.h"
#include "app/Data/Temple/GachaModule.h"
#include "engine/base/Weak.h"

// The barracks, the temple gods that its progress unlocks, and the red tips of the gods' trial. The session owns it.
class GachaData : public virtual Mortal {
public:
    struct Unlock {
        std::string picture, name;
        int casern;
    };

    GachaData();

    void setGachaInfo(const Json& block);  // nothing changes nothing
    const GachaModule& getGachaInfo() const { return gachaInfo_; }
    const std::vector<StuffInfo>& getAwardList() const { return awardList_; }  // of the last hire
    // The first god's ritual that lies beyond that progress.
    static std::optional<Unlock> getWiilSp(int casern, int stage, int level);

    bool getRedTip() const;
    bool getFightRed() const { return fightRed_; }
    bool getClearRed() const { return clearRed_; }

private:
    GachaModule gachaInfo_;
    std::vector<StuffInfo> awardList_;
    bool fightRed_ = false, clearRed_ = false;
};
