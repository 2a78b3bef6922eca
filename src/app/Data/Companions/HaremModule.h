#pragma once

#include <set>
#include <string>
#include <vector>

#include "app/Data/Rules/Cost.h"
#include "engine/base/Json.h"

// One effect of a companion's buff or of its pet's skill, at the present level.
struct HaremEffect {
    double addNum = 0;
    std::string myDesc;
};

// A companion's pet, which lends the leader a skill in battle while the companion follows.
struct HaremPetModule {
    struct Skill {
        std::string name;
        std::string myDesc;  // with the cooldown and the texts of all effects
        double cooldown = 0;
        std::vector<HaremEffect> skillInfo;
    };

    explicit HaremPetModule(std::string_view petId);
    HaremPetModule& update(int companionLevel);

    std::string haremPet_, name_;
    std::string headPic_, bodyPic_;
    std::string des_ = "Pet", desc_ = "Pet";
    int quality_ = 5, stage_ = 5, state_ = 0;
    int64_t num_ = 0;

    int lv_ = 0;  // of its skill
    std::string skill_;
    std::string petSkillId_, petSkillName_ = "Pet skill", petSkillDesc_;
    Skill petSkillData_;  // empty until the first update

private:
    void setSkillInfo();
};

// A companion: the player's, owned by `HaremData`, or an opponent's, built for a battle.
struct HaremModule {
    struct Buff {
        std::string name;
        std::vector<HaremEffect> buffInfo;
    };

    explicit HaremModule(std::string_view companionId);
    HaremModule& update(const Json& record);

    bool setGetOpenLv() const { return unlocked_; }
    bool isFollowing() const { return unlocked_ && status_ > 0; }

    std::string harem_, name_;
    std::string myName_;  // the one that the player gave, else `name_`
    std::string headPic_, bodyPic_;
    std::string desc_ = "harm";
    int quality_ = 5, stage_ = 5, state_ = 0;
    int64_t num_ = 0;
    Json get_way_, offer_, voice_;

    int open_lv_ = 0;  // the player level from which it can be unlocked
    Cost unlock_cost_;
    bool unlocked_ = false;
    int status_ = 0;

    std::vector<std::string> special_food_;  // its favourites
    std::set<std::string> foodKey_;          // the same
    std::string exp_table_;
    std::vector<int64_t> expData_;  // all the experience that each level needs, level 1 first
    int lv_ = 1, maxlv_ = 1;
    int64_t exp_ = 0, maxExp_ = 0;
    int64_t nowExp_ = 0, lvNeedExp_ = 0;  // the bar of this level; 1 of 1 at the highest

    std::string buff_;
    Buff buffData_;
    std::string pet_;
    HaremPetModule petData_;

private:
    HaremModule(std::string_view companionId, const Json& row);
    std::vector<int64_t> getExpLine() const;
    void setLv();
    void initBuffData();
};

// A food that gives companions experience.
struct HaremItemModule {
    explicit HaremItemModule(std::string_view foodId);
    HaremItemModule& update(const Json& count);

    std::string haremItem_, name_;
    std::string headPic_;
    std::string desc_;
    int stage_ = 0;
    int64_t exp_ = 0;
    int64_t num_ = 0;
};
