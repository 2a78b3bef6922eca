/*
 * Shows a hero or leader with its weapon, pet and title. init() picks the weapon and gets the
 * file; dataLoaded() then makes the figure and catches up on what was asked meanwhile: the last
 * animation, the patrol and the pet. Until then, play(), changeWeapon() and setPet() only store
 * their wishes in members. Each play() also puts on the weapon and tells the pet which animation
 * has begun.
 */
#include "app/Common/Figures/ComHeroArmature.h"

#include "app/Common/Figures/ArmatureFile.h"
#include "app/Common/Figures/PetFigure.h"
#include "app/Common/Figures/ReplaceEquip.h"
#include "app/Common/Figures/TitleNode.h"
#include "app/Data/Gear/EquipData.h"
#include "app/Data/Player/UserData.h"
#include "engine/base/Services.h"
#include "engine/figure/Figures.h"

// ucid_ reads the parameter before options_ is moved from it, because members are set in the order
// of their declaration.
ComHeroArmature::ComHeroArmature(std::string_view id, Options options)
    : initId_(id), id_(setRealId(id)), ucid_(options.bUser ? id : ""), options_(std::move(options)) {}

std::string ComHeroArmature::setRealId(std::string_view id) {
    constexpr std::string_view prefix = "cid_";
    if (const size_t at = id.find(prefix); at != id.npos) return std::string(id.substr(at + prefix.size()));
    // Without the suffix, find() answers npos and substr() returns the whole id, so "a01" stays
    // "a01".
    return std::string(id.substr(0, id.find("_card")));
}

void ComHeroArmature::proLoad(const std::vector<std::string>& ids, Owner owner, Callback<> done, WithTitle title) {
    std::vector<std::string> files;
    for (const std::string& id : ids) files.push_back(ArmatureFile::unit(setRealId(id)));
    if (title == WithTitle::yes) files.push_back(TitleNode::file());
    if (!files.empty()) the<Figures>().load(std::move(files), std::move(owner), std::move(done));
}

void ComHeroArmature::proLoadNoAsync(const std::vector<std::string>& ids) {
    for (const std::string& id : ids) the<Figures>().get(ArmatureFile::unit(setRealId(id)));
}

void ComHeroArmature::init() {
    passesOpacity = passesTint = true;
    // The weapon is chosen first, since dataLoaded() may run at once and its play() puts it on.
    wid_ = wornWeapon();
    if (!options_.isload) return dataLoaded();
    the<Figures>().load({ArmatureFile::unit(id_)}, *this, [this] { dataLoaded(); });
}

void ComHeroArmature::onExit() {
    // Pairs with the load in init() and so has the same condition.
    if (options_.isload) the<Figures>().drop(ArmatureFile::unit(id_));
}

void ComHeroArmature::dataLoaded() {
    armature_ = &add<Figure>(ArmatureFile::unit(id_));
    armature_->scaleX = -1;
    armature_->onComplete = [this](const std::string&) { animationEnded(); };
    play();
    if (bPatrol_) doPatrol();
    // A delay that still runs will show the pet itself. One that ran out during the loading found
    // no figure, and this call makes up for it.
    if (!petDelay_.running()) showPet();
    options_.loadok();
}

void ComHeroArmature::play(std::string_view name) {
    if (!name.empty()) playName_ = name;
    if (!armature_) return;
    ReplaceEquip::changeWeapon(*armature_, wid_, id_);
    armature_->play(playName_);
    if (pet_) pet_->followOwner(playName_);
}

// A figure whose file is missing ends even its idling, in every frame.
void ComHeroArmature::animationEnded() {
    // Going on from here would call doPatrol() each time, which restarts its wait, so a city
    // figure without a file would never start walking.
    if (playName_ == "idle") return;
    if (returnsToIdle_ || bCityType_) idle();
    // cityHeroCall() stops the walk for its trick; this takes it up again when the trick has
    // ended.
    if (bCityType_) doPatrol();
}

void ComHeroArmature::changeWeapon(std::string_view wid) {
    if (!wid.empty()) wid_ = wid;
    play();
}

void ComHeroArmature::autoChangeWeapon() {
    if (options_.bUser) changeWeapon(wornWeapon());
}

std::string ComHeroArmature::wornWeapon() const {
    const EquipModule* weapon = options_.bUser ? the<EquipData>().getAllUserEquipsByUcid(ucid_) : nullptr;
    return weapon ? weapon->wid_ : "";
}

void ComHeroArmature::showTitleGuild(Point place, std::optional<std::string> useTitle,
                                     std::optional<std::string> guildName) {
    if (!titleNode_) {
        titleNode_ = &add<TitleNode>();
        titleNode_->pos = place;
        titleNode_->z = 1;
    }
    const UserModule& user = the<UserData>().getUserInfo();
    // An empty string counts as given and does not fall back to the player's own title or guild.
    titleNode_->show(useTitle.value_or(user.use_title_), guildName.value_or(user.guild_name_));
}

void ComHeroArmature::setPet(std::string_view petId) {
    // The same pet again changes nothing. Another one within the half second restarts the wait, so
    // a quick series of changes builds only the last pet.
    if (std::exchange(myPetid_, petId) == petId) return;
    petDelay_.stop();
    petDelay_ = after(0.5, [this] { showPet(); });
}

void ComHeroArmature::showPet() {
    if (pet_) pet_->remove();
    // The old pet is gone by now, so an empty id ends here with none shown.
    if (!armature_ || myPetid_.empty() || !isLeader()) return;
    pet_ = add<PetFigure>(myPetid_, [this] { return armature_; });
    pet_->z = 100;
}
