#pragma once

#include <string>
#include <string_view>

#include "rules/StuffId.h"

struct ArmorModule;
struct CardModule;
struct DecorationModule;
struct EquipModule;
struct HaremItemModule;
struct HaremModule;
struct HaremPetModule;
struct ItemModule;
struct LGWeaponModule;
struct LWeaponModule;
struct SkillModule;
struct StarFaceHeroModule;
struct TempleItemModule;
struct TempleModule;
struct WeaponBabyModule;

enum class StuffKind {
    none,
    resource,  // gold, stamina, tokens, wood
    item,      // also ores, boxes, gems, fashions and titles
    hero,
    skill,
    weapon,
    treasure,
    armor,
    leaderEquipment,
    decoration,
    godWeapon,
    templeGod,
    templeItem,
    starPiece,
    companion,
    pet,
    companionFood,
    picture,  // nothing but a picture
};

// Anything that can be shown as an icon, as it is at this moment: all that icons, lists, tooltips and popups read.
// Every data class turns into one where one is asked for; ids and award maps do by `getStuffInfoById` and
// `TidyAwardData`. It is a value, so changing it changes no store.
struct StuffInfo {
    StuffInfo() = default;
    StuffInfo(const ItemModule&);
    StuffInfo(const CardModule&);
    StuffInfo(const SkillModule&);
    StuffInfo(const EquipModule&);
    StuffInfo(const WeaponBabyModule&);
    StuffInfo(const ArmorModule&);
    StuffInfo(const LWeaponModule&);
    StuffInfo(const DecorationModule&);
    StuffInfo(const LGWeaponModule&);
    StuffInfo(const HaremModule&);
    StuffInfo(const HaremPetModule&);
    StuffInfo(const HaremItemModule&);
    StuffInfo(const TempleModule&);
    StuffInfo(const TempleItemModule&);
    StuffInfo(const StarFaceHeroModule&);
    static StuffInfo ofPicture(std::string_view path);
    void becomeAward(const StuffCount& entry);  // so many of it, or of its shards or tokens

    bool exists() const { return kind_ != StuffKind::none; }
    bool isCard() const { return kind_ == StuffKind::hero; }  // a whole hero, its shards or its tokens
    bool isWholeCard() const { return isCard() && !exPatch_ && !exMessage_; }
    std::string fullName() const;  // with the word for shards or tokens
    std::string exText() const;    // "Lu Bu Shard x 5"

    StuffKind kind_ = StuffKind::none;
    std::string id_;    // of its kind: "19_card"; for a resource its picture word
    std::string myId_;  // as an award map names it: "19_card_patch"
    std::string name_;
    std::string newname_;  // of a hero: with its stage, "Lu Bu+2"
    std::string desc_;
    std::string card_desc2_;            // of a hero: its role in a few words
    std::string picture_;               // of the icon; the file may be missing
    int quality_ = 1;                   // of a hero: its stage, and 1 in an award
    std::vector<std::string> get_way_;  // where to obtain it, or its shards: room ids and jump words

    int64_t num_ = 0;                           // how many an award holds; otherwise the same as `myNum_`
    int64_t myNum_ = 0;                         // how many the player owns, where that is counted
    bool exPatch_ = false, exMessage_ = false;  // shards of it, tokens of it

    // The marks on the icon; 0 where a kind has none.
    int lv_ = 0;
    int star_ = 0;
    int init_star_ = 0;  // that a hero is recruited with
    int refinelv_ = 0;
    int left_weapon_ = 0;

private:
    StuffInfo(StuffKind, std::string_view id, std::string_view name, std::string_view desc, int quality);
    void setOwned(int64_t count) { num_ = myNum_ = count; }
};

namespace ComFunc {

// What a bare stuff id names, with the count that the player owns now. For an unknown id it doesn't `exist()`.
StuffInfo getStuffInfoById(std::string_view stuffId);

}  // namespace ComFunc
