/*
 * Flattens the data classes of items, heroes, gear, companions and temple things into one value
 * for display. Each public constructor first hands kind, id, texts and quality to the private one,
 * then adds the picture and whichever levels, stars, sources and counts its class has. Fields that
 * a class lacks keep their defaults. becomeAward can afterwards turn the value into an award
 * entry, and fullName and exText read the marks it sets.
 */
#include "app/Data/Rules/StuffInfo.h"

#include "app/Data/Companions/HaremModule.h"
#include "app/Data/Gear/EquipModule.h"
#include "app/Data/Gear/WeaponBabyModule.h"
#include "app/Data/Heroes/CardModule.h"
#include "app/Data/Items/ItemModule.h"
#include "app/Data/Leader/DecorationModule.h"
#include "app/Data/Leader/LGWeaponModule.h"
#include "app/Data/Leader/LWeaponModule.h"
#include "app/Data/Module/Fields.h"
#include "app/Data/StarSigns/StarFaceModule.h"
#include "app/Data/Temple/TempleModule.h"
#include "app/Language/Language.h"
#include "engine/base/Files.h"
#include "engine/base/Services.h"

namespace {

constexpr char itemFolder[] = "IMGUI/Stuff/Item/";
constexpr char companionFolder[] = "IMGUI/Stuff/HaremBit/";

// Gems share a picture by type and quality, and other items that are no boxes go by their id. A
// box uses its own picture if it names one, else that of its quality; quality 0 falls back to
// "box3.png".
std::string pictureOf(const ItemModule& item) {
    if (item.isGem()) return formatText("%s%s_%d.png", itemFolder, item.type_, item.quality_);
    if (!item.isBox()) return ImgGet::getStuffImg(item.item_id_);
    if (!item.boxpic_.empty()) return formatText("%s%s.png", itemFolder, item.boxpic_);
    return formatText("%sbox%d.png", itemFolder, item.quality_ > 0 ? item.quality_ : 3);
}

std::string headOf(std::string_view cid) {
    return formatText("IMGUI/Card/Head/%s.png", cid);
}

}  // namespace

// Both ids start out equal. They part only in becomeAward, when an award names shards or tokens.
StuffInfo::StuffInfo(StuffKind kind, std::string_view id, std::string_view name, std::string_view desc, int quality)
    : kind_(kind), id_(id), myId_(id), name_(name), desc_(desc), quality_(quality) {}

StuffInfo::StuffInfo(const ItemModule& item)
    : StuffInfo(StuffKind::item, item.item_id_, item.name_, item.desc_, item.quality_) {
    picture_ = pictureOf(item);
    get_way_ = item.get_way_;
    // Sets the award count and the owned count together; kinds that skip this call leave both at
    // 0.
    setOwned(item.num_);
}

StuffInfo::StuffInfo(const CardModule& hero)
    : StuffInfo(StuffKind::hero, hero.cid_, hero.orname_, hero.card_desc_, hero.stage_) {
    newname_ = hero.newname_;
    card_desc2_ = hero.card_desc2_;
    picture_ = headOf(id_);
    // These are the sources of the hero's shards, not of the whole hero.
    get_way_ = hero.patch_getway_;
    lv_ = hero.lv_;
    star_ = hero.star_;
    init_star_ = hero.init_star_;
    left_weapon_ = hero.left_weapon_;
}

StuffInfo::StuffInfo(const SkillModule& skill)
    : StuffInfo(StuffKind::skill, skill.skid_, skill.name_, skill.rDesc1_, 1) {
    // The private constructor has finished by now, so id_ is already filled.
    picture_ = formatText("IMGUI/Stuff/Skill/%s.png", id_);
    lv_ = skill.lv_;
}

StuffInfo::StuffInfo(const EquipModule& weapon)
    : StuffInfo(StuffKind::weapon, weapon.wid_, weapon.name_, weapon.desc_, weapon.quality_) {
    picture_ = ImgGet::getStuffImg(id_);
    get_way_ = weapon.patch_getway_;
    lv_ = weapon.lv_;
    refinelv_ = weapon.refinelv_;
    left_weapon_ = weapon.left_weapon_;
}

StuffInfo::StuffInfo(const WeaponBabyModule& treasure)
    : StuffInfo(StuffKind::treasure, treasure.tid_, treasure.name_, treasure.desc_, treasure.quality_) {
    picture_ = ImgGet::getStuffImg(id_);
    get_way_ = treasure.get_way_;
    lv_ = treasure.lv_;
    refinelv_ = treasure.refinelv_;
}

StuffInfo::StuffInfo(const ArmorModule& armor)
    : StuffInfo(StuffKind::armor, armor.armor_id_, armor.name_, armor.desc_, armor.quality_) {
    // The picture follows stage and position, not the id, so pieces that agree in both look alike:
    // stage 2, position 3 gives "armor_2_3.png".
    picture_ = formatText("IMGUI/Stuff/Armor/armor_%d_%d.png", armor.stage_, armor.pos_);
    lv_ = armor.lv_;
    setOwned(armor.num_);
}

StuffInfo::StuffInfo(const LWeaponModule& piece)
    : StuffInfo(StuffKind::leaderEquipment, piece.lwid_, piece.name_, piece.desc_, piece.quality_) {
    // Suit and position choose the picture, so two pieces of different quality may share one.
    picture_ = formatText("IMGUI/Stuff/HeroWeapon/%d_%d.png", piece.suit_, piece.pos_);
    star_ = piece.star_;
}

StuffInfo::StuffInfo(const DecorationModule& decoration)
    : StuffInfo(StuffKind::decoration, std::to_string(decoration.ldid_), decoration.name_, "", decoration.stage_) {
    picture_ = decoration.picture();
    lv_ = decoration.lv_;
}

StuffInfo::StuffInfo(const LGWeaponModule& weapon)
    : StuffInfo(StuffKind::godWeapon, weapon.lg_id_, weapon.name_, weapon.desc_, weapon.quality_) {
    picture_ = ImgGet::getStuffImg(id_);
    lv_ = weapon.lv_;
    left_weapon_ = weapon.left_weapon_;
}

StuffInfo::StuffInfo(const HaremModule& companion)
    : StuffInfo(StuffKind::companion, companion.harem_, companion.name_, companion.desc_, companion.quality_) {
    picture_ = companionFolder + companion.headPic_;
    take(get_way_, companion.get_way_);
    lv_ = companion.lv_;
    setOwned(companion.num_);
}

StuffInfo::StuffInfo(const HaremPetModule& pet)
    : StuffInfo(StuffKind::pet, pet.haremPet_, pet.name_, pet.desc_, pet.quality_) {
    picture_ = companionFolder + pet.headPic_;
    lv_ = pet.lv_;
}

StuffInfo::StuffInfo(const HaremItemModule& food)
    : StuffInfo(StuffKind::companionFood, food.haremItem_, food.name_, food.desc_, food.stage_) {
    // Companion food takes its picture from the item folder, unlike companions and pets.
    picture_ = itemFolder + food.headPic_;
    setOwned(food.num_);
}

StuffInfo::StuffInfo(const TempleModule& god)
    : StuffInfo(StuffKind::templeGod, god.god_id_, god.name_, god.desc_, god.stage_) {
    picture_ = formatText("IMGUI/MainCityRes/HeroTempleRes/%s_head.png", id_);
    lv_ = god.lv_;
    star_ = god.star_;
}

StuffInfo::StuffInfo(const TempleItemModule& item)
    : StuffInfo(StuffKind::templeItem, item.gitem_id_, item.name_, item.gitem_explain_, item.stage_) {
    picture_ = ImgGet::getStuffImg(id_);
    get_way_ = item.get_way_;
    setOwned(item.num_);
}

StuffInfo::StuffInfo(const StarFaceHeroModule& piece)
    : StuffInfo(StuffKind::starPiece, piece.star_id_, piece.name_, piece.desc_, piece.stage_) {
    picture_ = piece.card_id_.empty() ? ImgGet::getStuffImg(id_) : headOf(piece.card_id_);
    // A piece that belongs to a hero shows the hero's head. If that file is missing, a general
    // picture takes its place; the picture of a piece without a hero isn't checked.
    if (!piece.card_id_.empty() && !the<Files>().exists(picture_)) picture_ = "IMGUI/Stuff/Fashion/1_treasure.png";
    setOwned(piece.num_);
}

StuffInfo StuffInfo::ofPicture(std::string_view path) {
    StuffInfo info;
    // Setting the kind makes exists() true, although there is no id or name.
    info.kind_ = StuffKind::picture;
    info.picture_ = path;
    return info;
}

// Kind, id, name, picture and owned count stay as they were. For the entry "19_card_patch" with 5,
// myId_ takes that text and num_ becomes 5, while id_ is still "19_card".
void StuffInfo::becomeAward(const StuffCount& entry) {
    const StuffId id(entry.id);
    myId_ = entry.id;
    num_ = entry.num;
    exPatch_ = id.isPatch;
    exMessage_ = id.isMessage;
    // The stage that the constructor put here belongs to the player's own hero, not to the award.
    // This holds for shards and tokens too, since isCard covers them.
    if (isCard()) quality_ = 1;
}

std::string StuffInfo::fullName() const {
    if (!exPatch_ && !exMessage_) return name_;
    // The word is added without a space, so the language text must bring its own. If both marks
    // were set, the one for shards would win.
    return name_ + Language::getLanText(exPatch_ ? "ComFuncPatch" : "ComFuncMessage");
}

std::string StuffInfo::exText() const {
    return fullName() + " x " + std::to_string(num_);
}
