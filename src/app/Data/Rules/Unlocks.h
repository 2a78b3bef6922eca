#pragma once

// What opens as the player follows the guide, each with its guide number.
enum class Feature {
    prayGod = 1,  // hero draws
    hero,
    leaderEquip,
    award,
    heroUp,
    heroCompound,  // recruiting from shards
    temple,
    heroStage,
    barrack,
    skillUp = 10,
    smithy,
    dailyTask,
    heroPos1,  // the first extra place in the team
    friend_,
    chat,
    leaderDec,  // decorations and worship
    pvp,
    rank,
    elite,
    union_ = 20,  // the guild
    gift,
    ticket,
    fly = 24,  // the daily special dungeons; "sky", "party" and "food" are their later kinds
    templeSkill1,
    sky,
    party,
    star,
    food,
    godWeaponPalace = 30,
    godWeapon,
    heroPos2,
    who,  // the jump into the expedition
    templeSkill2,
    killGeneral,
    heroPratice,  // potential training
    gemDig,
    SLG,         // the world map
    corwAttack,  // the expedition hub
};

// A feature that is closed tells the player in a toast what opens it, unless it is asked quietly.
enum class Quiet { no, yes };

namespace ComFunc {

// Whether the guide has passed the feature, or is over.
bool checkOpen(Feature, Quiet = Quiet::no);

// For features that open with a campaign room: whether the player has won a star in it.
bool getIsOpen(Feature, Quiet = Quiet::no);

// Whether this edition has it at all: some come with a later one.
bool isInEdition(Feature);

}  // namespace ComFunc
