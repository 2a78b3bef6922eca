/*
 * Brings enemy units into the fight and settles what their death leaves behind. Both entrances set
 * the help flag, which makes startFight return at once, and clear it just before they call
 * startFight themselves. The arrival callback, the entry point and the drop list are each emptied
 * as they are used, so a death on the way, a revival or a second death can't use them twice.
 */
#include "app/scenes/Fight/Soldier/Enemy.h"

#include "app/Common/Figures/ArmatureFile.h"
#include "app/Common/Figures/ComArmature.h"
#include "app/Common/Icons/ComStuffHead.h"
#include "app/Data/Rules/HFunc.h"
#include "app/scenes/Fight/Crystals/EnergyData.h"
#include "app/scenes/Fight/FightCommon/Stats/CardInfo.h"
#include "app/scenes/Fight/Soldier/GreatBlow.h"

namespace {

constexpr int dropZ = 2000;
constexpr float fallHeight = 800;
constexpr double fallTime = 0.5;

// One alone lands nearly where it fell; of several, every other one goes to the left.
int64_t dropWay(size_t index, size_t count) {
    // The draw is multiplied by ten, so a single drop lands on a multiple of ten close to the
    // unit. With three drops, indexes 0 and 2 go left and index 1 goes right.
    if (count == 1) return HFunc::random(-2, 2) * 10;
    if (index % 2 == 0) return the<Random>().pick(std::array{-10, -70, -90, -110, -120, -140});
    return the<Random>().pick(std::array{50, 70, 90, 100, 110});
}

void toss(Node& icon, int64_t way) {
    icon.setScale(0.8f);
    icon.passesOpacity = true;
    icon.visible = false;
    const auto height = float(HFunc::random(10, 13) * 10);
    // The casts come before the division, so fractions survive: a draw of 3 waits 0.6 s before the
    // icon shows. The random waits keep several drops from jumping as one.
    const double before = double(HFunc::random(1, 5)) / 5, lying = double(HFunc::random(5, 8)) / 5;
    icon.run(seq(delay(before), show(), jumpBy(0.7, {way, 0}, height), delay(lying),
                 together(fadeOut(0.5), scaleTo(0.8, 0.32f, 1), moveBy(0.5, {0, 80})), removeSelf()));
}

}  // namespace

void Enemy::initCardInfo(const CardInfo& info) {
    BaseSoldier::initCardInfo(info);
    // The start value is capped, so a row with more than maxAnger begins with a full bar and no
    // more.
    resetAnger(std::min(double(info.record["base_anger"].toInt()), maxAnger));
    // The node tree owns the blow as a child of this unit. The pointer only borrows it and stays
    // null for rows without one.
    if (info.record["great_blow"].toInt() > 0) greatBlow_ = &add<GreatBlow>(*this);
}

// `dis` is signed and gives the walk's direction, so the time is taken from its absolute value.
// Half the usual time means that it walks in at double pace.
void Enemy::appearSide(float dis, Callback<> onArrival) {
    setHelp(true);
    onArrival_ = std::move(onArrival);
    entry_ = pos + Point{dis, 0};
    doEvent(SoldierEvent::tomove);
    setReverse(*entry_);
    run(seq(glide(walkingTime(std::abs(dis)) / 2, *entry_), call([this] {
                // Forgotten on arrival, or a later revival would put the unit back at this point.
                entry_.reset();
                doEvent(SoldierEvent::toidle);
                // The member is emptied before the call, so deadEv can't report the same arrival
                // again.
                std::exchange(onArrival_, nullptr)();
                // This must come before startFight, which does nothing while the help flag is set.
                setHelp(false);
                baseAi.addSelfPos();
                startFight();
            })));
}

void Enemy::appearDown() {
    setHelp(true);
    doEvent(SoldierEvent::toidle);
    auto& dust = add<ComArmature>(ArmatureFile::common("extra"));
    dust.z = 100;
    dust.playAnim("befall", 1);
    bAppearDown_ = true;
    baseAi.addSelfPos();
    // Reads the part's place before lifting it, so the glide ends exactly where the part stood.
    const auto fall = [](Node& part) {
        const Point place = part.pos;
        part.pos.y += fallHeight;
        return glide(fallTime, place);
    };
    // The body is left out here because it gets its own run below, which also ends the entrance.
    for (Node* part : armNode->children())
        if (part != armature) part->run(fall(*part));  // its bar
    armature->run(seq(fall(*armature), call([this] {
                          bAppearDown_ = false;
                          setHelp(false);
                          startFight();
                      })));
}

void Enemy::startFight(Start start) {
    if (isHelp()) return;
    BaseSoldier::startFight(start);
    // Only a fresh start sets the blow's first wait; any other start leaves its timer as it is.
    if (greatBlow_ && start == Start::fresh) greatBlow_->begin();
}

void Enemy::deadEv() {
    std::exchange(onArrival_, nullptr)();
    BaseSoldier::deadEv();
    showDrops();
    the<EnergyData>().addEnergyRandom();
}

void Enemy::reviveEv() {
    // Still set only if the unit died before the end of its side walk. It then comes back at the
    // goal of that walk.
    if (entry_) pos = *std::exchange(entry_, std::nullopt);
    setHelp(false);
    BaseSoldier::reviveEv();
}

Owned<Node> Enemy::makeDropIcon(std::string_view stuffId) {
    // An id with "patch" anywhere in it gets the one shared shard picture, not a picture of its
    // own.
    const bool shard = stuffId.find("patch") != stuffId.npos;
    auto icon = make<ComStuffHead>(shard ? StuffInfo::ofPicture("IMGUI/Stuff/Item/patch.png")
                                         : ComFunc::getStuffInfoById(stuffId));
    icon->setBgVisible(false);
    return icon;
}

void Enemy::showDrops() {
    // Taking the list out leaves it empty, so a unit that is revived and dies again drops nothing
    // more.
    const std::vector<Json> drops = std::exchange(dropData_, {}).items();
    for (size_t i = 0; i < drops.size(); ++i) {
        Node& icon = parent()->add(makeDropIcon(drops[i].toText()));
        icon.pos = pos;
        icon.z = dropZ;
        toss(icon, dropWay(i, drops.size()));
    }
}
