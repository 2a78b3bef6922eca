/*
 * Plays a short toast for one changed bond. openHeroKarmaUp checks the entry and adds the node;
 * initUI fills in the bond's levels and bonuses, then what was done to the hero or gear, and
 * starts the fade. The old values come from the entry and the origin, the new ones for hero and
 * gear from the stores, so these must already be up to date. `next` is called on either path,
 * whether the toast plays or is skipped.
 */
#include "app/scenes/UI/HeroSys/Bonds/HeroKarmaUp.h"

#include "app/Common/Icons/ComHeroHead.h"
#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Gear/EquipData.h"
#include "app/Data/Gear/WeaponBabyData.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Openers/KarmaUp.h"
#include "app/scenes/UI/HeroSys/Bonds/BondBonus.h"

namespace {

using Method = KarmaOrigin::Method;

std::string levelText(int64_t level) {
    return "Lv." + std::to_string(level);
}

// As an icon shows it, with its name bare.
template <class Gear>
StuffInfo infoOf(const Gear* gear) {
    if (!gear) return {};
    StuffInfo info(*gear);
    info.name_ = gear->orname_;
    return info;
}

}  // namespace

void openHeroKarmaUp(const Json& entry, const KarmaOrigin& origin, Callback<> next) {
    const CardModule* hero = the<CardData>().getAllUserCardsByUcid(origin.karmaChangeCard);
    const int64_t index = entry["index"].toInt();
    // The index counts from 1, so with five bonds 1 to 5 pass. A skipped entry must still call
    // `next`, or whatever waits for it would stall.
    if (!hero || index < 1 || index > std::ssize(hero->karmaCfg_)) return next();
    auto& toast = the<Director>().running().content().add<HeroKarmaUp>(entry, origin, std::move(next));
    toast.pos = designSize.center();
    toast.z = Over::loading;
}

void HeroKarmaUp::initUI() {
    const CardModule& hero = the<CardData>().getAllUserCards().at(origin_.karmaChangeCard);
    const Bond& bond = hero.karmaCfg_.at(entry_["index"].toInt() - 1);
    ui_.text("karmaName", bond.name);
    showBonus(bond);
    if (origin_.karmaChangeType == KarmaOrigin::Type::card)
        showHero(hero);
    else
        showGear(bond);

    // Lets the fades below reach the children as well as this node.
    passesOpacity = true;
    opacity = 0;
    // Half a second in, one of rest and half a second out make the two seconds. removeSelf stays
    // last, because next_ is a member and has to run while the toast exists.
    run(seq(fadeIn(0.5), delay(1), fadeOut(0.5), call([this] { next_(); }), removeSelf()));
}

void HeroKarmaUp::showLine(int line, const std::string& before, const std::string& after) const {
    ui_.text("oldLb" + std::to_string(line), before);
    ui_.text("newLb" + std::to_string(line), after);
}

void HeroKarmaUp::showBonus(const Bond& bond) const {
    const int before = int(entry_["org_lv"].toInt()), after = int(entry_["new_lv"].toInt());
    // A level below 0 means the bond is not active, and gets a text instead of a number. Going
    // from -1 to 0 thus reads as that text, then "Lv.0".
    const auto levelOrNone = [](int level) { return level < 0 ? getLanText("HeroKarmaTip2") : levelText(level); };
    const BondBonus oldBonus = BondBonus::of(bond, before), newBonus = BondBonus::of(bond, after);
    showLine(2, levelOrNone(before), levelOrNone(after));
    showLine(3, oldBonus.text, newBonus.text);
    ui_.picture("oldProp", oldBonus.icon);
    ui_.picture("newProp", newBonus.icon);
}

void HeroKarmaUp::showHero(const CardModule& hero) {
    const int old = int(origin_.karmaChangeOld);
    ui_.keep<ComHeroHead>("icon", hero);
    ui_.text("myName", hero.orname_);
    if (origin_.karmaChangeMethod == Method::stage)
        return showLine(1, CardModule::stageDesc(old), CardModule::stageDesc(hero.stage_));
    // Whatever is neither a stage nor a star change is told as a level change.
    if (origin_.karmaChangeMethod != Method::star) return showLine(1, levelText(old), levelText(hero.lv_));
    ui_.show("stars");
    ComFunc::showStarNoParticle(ui_.part("oldStars").family<Sprite>("star", 5), old, false, 0);
    ComFunc::showStarNoParticle(ui_.part("newStars").family<Sprite>("star", 5), hero.star_, false, 0);
}

void HeroKarmaUp::showGear(const Bond& bond) {
    const bool ofWeapon = origin_.karmaChangeType == KarmaOrigin::Type::weapon;
    const std::string &wearer = origin_.karmaChangeCard, &takenOff = origin_.karmaChangeUnload;
    // The worn piece is found by its wearer, the former one by karmaChangeUnload. A piece that is
    // not found gives an empty StuffInfo.
    const StuffInfo worn = ofWeapon ? infoOf(the<EquipData>().getAllUserEquipsByUcid(wearer))
                                    : infoOf(the<WeaponBabyData>().getAllUserWeaponBabyByUcid(wearer));
    const StuffInfo former = ofWeapon ? infoOf(the<EquipData>().getAllUserEquipsByUWid(takenOff))
                                      : infoOf(the<WeaponBabyData>().getAllUserWeaponBabyByUWid(takenOff));
    const std::string& needed = ofWeapon ? bond.need_weapon : bond.need_treasure;
    const bool equips = origin_.karmaChangeMethod == Method::equip;
    // After an equip, `lost` means the hero now wears something other than the needed piece, and
    // `gained` that it wears the needed one and did not before. Swapping one copy for another of
    // the same id gives neither, so the level line at the end is used.
    const bool lost = equips && worn.id_ != needed, gained = equips && !lost && former.id_ != needed;

    // A loss shows the piece taken off, as that is the one the bond was about.
    const StuffInfo& piece = lost ? former : worn;
    ui_.keep<ComStuffHead>("icon", piece).showLv(levelText(piece.lv_));
    ui_.text("myName", piece.name_);

    if (lost || gained) {
        const auto wearing = [](bool on) {
            return on ? getLanText("Text_HeroInfoNode5") : getLanText("Text_HeroInfoNode6");
        };
        const auto activity = [](bool on) {
            return on ? getLanText("Text_StarFaceNode7") : getLanText("HeroKarmaTip2");
        };
        // `lost` is also the state before and `gained` the state after: a loss goes from true to
        // false, a gain from false to true.
        showLine(1, wearing(lost), wearing(gained));
        showLine(2, activity(lost), activity(gained));
    } else if (origin_.karmaChangeMethod == Method::refine) {
        const std::string refined = getLanText("HeroKarmaTip3") + "+";
        showLine(1, refined + std::to_string(origin_.karmaChangeOld), refined + std::to_string(piece.refinelv_));
    } else {
        showLine(1, levelText(origin_.karmaChangeOld), levelText(piece.lv_));
    }
}
