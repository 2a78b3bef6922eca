#pragma once

#include "app/Data/Gear/ArmorModule.h"
#include "app/Data/Heroes/SkillModule.h"
#include "app/Data/Rules/Cost.h"
#include "rules/heroes/HeroRules.h"

// A hero's bond with other heroes, a weapon or a treasure. A place whose bond the tables lack has no name.
struct Bond {
    std::string name;
    std::vector<std::string> need_cards;
    std::string need_weapon, need_treasure;
    Json attr_bonus;  // by bond level: shares of stats
};

struct Talent {
    std::string talent_id, name, desc;
};

// What the player has beside the heroes, and that counts for all of them.
struct ArmyBonus {
    static ArmyBonus current();

    std::map<int, Stats> gems;  // shares, by the crystal colour of those who gain them
    Stats starFaces;
    Json beauty;
};

// What a hero would be at another level, stage or star.
struct HeroOverrides {
    std::optional<int> stage, star, level;
};

enum class WithWeapon { no, yes };

// One hero: its row of the tables and the player's progress with it. The player's own belong to `CardData`.
struct CardModule {
    static constexpr int armorSlots = 6;

    struct OfficeRecord {
        int lv = 1;
        int64_t up_time = 0;  // of the last promotion
    };

    explicit CardModule(std::string_view cid);  // throws a DataError for an id that the tables lack
    CardModule& update(const Json& record);

    // With the gear that it wears and all else that the player has, as the stores have them now.
    HeroAttributes getAttributes(const HeroOverrides& = {}, WithWeapon = WithWeapon::no,
                                 const ArmyBonus& = ArmyBonus::current()) const;
    void updateAttributes(const ArmyBonus& = ArmyBonus::current());

    static std::string stageDesc(int stage);   // "Purple+2"; empty for what is no stage
    const SkillModule* skill(int slot) const;  // 1 to 4; null where it has none
    Stats heroFate(size_t place) const;        // the shares that this bond gives at its level; places count from 0
    Stats getFateAdd() const;

    const ArmorModule* armorData(int pos) const;  // the piece worn there, or null
    bool getMyArmorByUaidPos(std::string_view uaid, int pos) const;
    bool canWear(const ArmorModule&) const;
    const ArmorModule* getCanEquipArmor(int pos) const;  // the best free piece that it can wear there, or null
    Stats getArmorAdd() const;
    // The suit's bonus when all six pieces share a stage above 1, else null. `tried` takes the place of a worn piece.
    const std::vector<ArmorBonus>* checkArmorSuit(const ArmorModule* tried = nullptr) const;
    Stats getArmorSuitAdd() const;

    // Who the hero is.
    std::string cid_, name_, orname_;
    std::string card_desc_, card_desc2_;  // its story, and its role in a few words
    int belong_ = 0, sex_ = 0;
    int profession_ = 0;
    std::string professionName_;
    int qualification_ = 1, init_star_ = 1;
    std::string card_lv_type_;
    int64_t card_patch_ = 0, patch_gold_ = 0;  // what recruiting it takes
    std::vector<std::string> patch_getway_;
    int64_t message_soul_ = 0;  // what breaking up one of its tokens yields

    // How it fights.
    Stats growth_;                     // of the main stats, for each level
    Stats secondary_;                  // the other four
    std::map<int, Stats> star_offer_;  // the luck and critical rate that each star adds
    int ctype_ = 0;
    int super_skill_type_ = 2;  // its crystal colour
    int left_weapon_ = 0, right_weapon_ = 0;
    std::string default_weapon_;
    int range_ = 0;
    double move_speed_ = 100, attack_speed_ = 99;
    std::vector<std::string> feature_;
    std::vector<SkillModule> skills_;
    std::array<std::optional<Talent>, 4> talent_skill_;
    std::vector<std::string> together_list_;  // the partners of its joint skill: card ids, or plain texts
    std::vector<Bond> karmaCfg_;

    // The player's progress. In costs the key "message" means this hero's tokens.
    std::string ucid_;
    std::string newname_;  // with the stage's number
    int lv_ = 1;
    int64_t exp_ = 0, next_lv_gap_ = 0;
    int64_t now_lv_exp_ = 0;  // -1 at the highest level
    int stage_ = 1, stageNew_ = 1, stageAdd_ = 0, need_card_lv_ = 1;
    Cost stageCostGoods_;
    int star_ = 1, need_card_lv_star_ = 1;
    Cost starCostGoods_;
    int64_t attack_know_ = 0, defence_know_ = 0, hp_know_ = 0, mdefence_know_ = 0;  // potential put into each stat
    int64_t understandin_ = 0, exchange_understandin_ = 0;                          // potential left, and bought
    std::string use_weapon_stage_ = "E";
    std::string default_weapon_id_;                          // the unique id of the weapon that it came with
    std::vector<int> karmaStatus_;                           // each bond's level; below 0 while it is not active
    std::map<std::string, std::string, std::less<>> armor_;  // unique ids by position; empty where none is worn
    OfficeRecord office_system_;

    HeroAttributes attributes_;  // as last computed; all 0 before the login ends
    bool armorRedTip_ = false;

private:
    void readPerson(const Json& row);
    void readFighting(const Json& row);
    void readAbilities(const Json& row);
    void takeGrowth(const Json& record);
    void takePotential(const Json& block);
    void takeSkills(const Json& records);
    void takeBonds(const Json& levels);
    HeroRules::Makings makings(const HeroOverrides&, const ArmyBonus&) const;
};
