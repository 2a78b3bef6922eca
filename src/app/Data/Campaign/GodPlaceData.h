#pragma once

#include <map>
#include <set>
#include <vector>

#include "app/Data/Leader/LGWeaponModule.h"
#include "app/Data/Player/Walker.h"
#include "app/Data/Rules/StuffInfo.h"
#include "engine/base/Weak.h"

// One of the area's two best god weapons, with its owner.
struct BestGodWeapon : LGWeaponModule {
    explicit BestGodWeapon(const Json& entry);

    std::string payerName_, payerLeader_, payeruid_, shaper_;
    Json owner_;  // a record of the player, for heads and menus
};

// One difficulty of a palace. Its key, "2_3", is the palace's number and its own.
struct PalaceRoom {
    void update(const Json& row);

    std::string room_id, name;
    int64_t s_stamina = 0;               // of a whole run
    std::vector<int64_t> multiple_coin;  // the diamonds of a run, by its multiplier
    int need_lv = 0;
    std::vector<StuffInfo> awardList;   // god weapons first, then the best
    std::vector<std::string> cid_list;  // its guards

    int64_t coin() const { return multiple_coin.empty() ? 0 : multiple_coin.front(); }
};

// The god palace: its rooms, how far the player has come in them, and whom he meets in its hall. The session owns it.
class GodPlaceData : public virtual Mortal {
public:
    GodPlaceData();

    // Blocks that the reply lacks stay as they were; only the awards are always its own.
    void setGodPlaceInfo(const Json& data);

    // For the hall's two pedestals. A single one stands on that of its owner's leader, and the other has a copy of
    // level 1, which isn't shown.
    const std::vector<BestGodWeapon>& getGodWepaonInfo() const { return bestGodWeapon_; }
    const std::vector<Walker>& getPlayerAnmin() const { return walkers_; }  // the player first

    const std::map<std::string, PalaceRoom>& getRoomCfg() const { return rooms_; }
    const PalaceRoom* room(std::string_view key) const;  // null for one that no reply has named
    bool isPassed(std::string_view key) const;           // then it can be swept
    int64_t getLeft() const;                             // free runs: their guards take no star stamina
    int beatenGuards(std::string_view key) const;
    bool getGodWeaponGungeonRoomInfo(std::string_view key, int guard) const;

    const std::vector<StuffInfo>& getAwardInfo() const { return awardList_; }  // of the last palace reply
    const Json& getGodPalceOpenBoxInfo() const { return boxAward_; }

    bool getGodWeaponStaminaRed() const { return stamina_ >= 12; }
    bool getRedTip() const;

    // What the palace does once it shows again, after a battle or on the way out of a room.
    enum class Return { nothing, leave, goOn, close };
    Return GodPalace = Return::nothing;

private:
    void takeBestWeapons(const Json& entries);

    std::vector<BestGodWeapon> bestGodWeapon_;
    std::vector<Walker> walkers_;
    std::map<std::string, PalaceRoom> rooms_;
    Json progress_;
    std::vector<StuffInfo> awardList_;
    Json boxAward_;
    int64_t stamina_ = 0;
    bool red_ = false;
};
