// Who stands and walks in the city.

#include "app/Common/Figures/LordFigure.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Companions/HaremData.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Events/WorshipData.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Data/Rules/HFunc.h"
#include "app/Data/Rules/LeaderLook.h"
#include "app/scenes/UI/MainCity/City/CityMap.h"

namespace {

// The number of points also limits how many heroes are chosen, so `setMoveGuy` finds a point for
// each of them.
constexpr Point heroStarts[] = {{500, 120}, {700, 100}, {900, 105}, {1100, 110}};
constexpr float figureScale = 0.7f;
constexpr int TagMoveGuyBase = 1000, statueZ = 1;

std::vector<std::string> strongestHeroes() {
    std::vector<std::string> ids;
    // Relies on the store's order and takes the first four. With fewer cards the list is shorter.
    for (const CardModule& hero : the<CardData>().getAllUserCardsSort())
        if (ids.size() < std::size(heroStarts)) ids.push_back(hero.ucid_);
    return ids;
}

}  // namespace

ComHeroArmature& CityMap::addWalker(Owned<ComHeroArmature> walker, Point start) {
    walker->name = "walker";
    walker->pos = start;
    // Whoever stands lower is drawn in front: y 100 gives 1900, y 120 gives 1880.
    walker->z = 2000 - int(start.y);
    walker->setScale(figureScale);
    walker->setPatrol();
    walker->setCityType();
    return n1Node->add(std::move(walker));
}

void CityMap::setMoveGuy() {
    bSetMoveGuy = true;
    // Stopped before the old heroes go. Steps still waiting would otherwise add heroes of the old
    // list to the new ones and run past the last start.
    placing_.stop();
    for (ComHeroArmature* hero : std::exchange(curArmTb, {})) hero->remove();
    walkerIds_ = strongestHeroes();
    std::vector<Action> steps;
    for (const std::string& ucid : walkerIds_) {
        steps.push_back(call([this, ucid] {
            // Counted when the step runs, not when it is made, so the heroes get places 0 to 3 in
            // turn and tags from 1001 to 1004.
            const size_t place = curArmTb.size();
            auto hero = make<ComHeroArmature>(ucid, ComHeroArmature::Options{.bUser = true});
            hero->tag = TagMoveGuyBase + int(place) + 1;
            curArmTb.push_back(&addWalker(std::move(hero), heroStarts[place]));
        }));
        // Spreads the making of the figures over time instead of doing it in one frame.
        steps.push_back(delay(0.5));
    }
    placing_ = run(seq(std::move(steps)));
}

void CityMap::refreshMoveGuy() {
    if (!bSetMoveGuy) return;
    // The order does not matter: if the same heroes have only changed ranks, they walk on and just
    // their weapons are refreshed.
    if (!std::ranges::is_permutation(strongestHeroes(), walkerIds_)) return setMoveGuy();
    for (ComHeroArmature* hero : curArmTb) hero->autoChangeWeapon();
}

void CityMap::createHero() {
    if (!GAME_OPEN) createWorshipHero();
    createCityMoveHero();
}

void CityMap::createCityMoveHero() {
    const std::string id = HFunc::getMyLeaderAnimIdByFashion();
    // The figure is made anew only when its id changes, and then starts from its first point.
    // Weapon and pet are set every time.
    if (!leaderArm || leaderArm->getId() != id) {
        if (leaderArm) leaderArm->remove();
        leaderArm = &addWalker(make<ComHeroArmature>(id), {750, 125});
    }
    leaderArm->changeWeapon(HFunc::getMyLeaderWeaponId());
    leaderArm->setPet(the<HaremData>().getMyPetId().value_or(""));
}

void CityMap::createWorshipHero() {
    const std::vector<Json>& greatest = the<WorshipData>().getOrderInfo();
    if (leaderArmWorshSp) leaderArmWorshSp->remove();
    // With nobody to honour, the statue is hidden rather than removed, and can be shown again
    // later.
    if (leaderArmWorsh) leaderArmWorsh->visible = !greatest.empty();
    if (greatest.empty()) {
        leaderArmWorshSp = n1Node->add<Sprite>("IMGUI/MainCityRes/WorshipRes/worshipBB.png");
        leaderArmWorshSp->name = "emptyAltar";
        leaderArmWorshSp->pos = {1053, 315};
        return;
    }
    const Json& lord = greatest.front();
    const std::string id = lordArmatureId(lord), uid = lord["uid"].toText();
    // Kept only if both the person and the look are the same. A new look for the same lord needs a
    // new statue.
    if (leaderArmWorsh && std::exchange(statueOf_, uid) == uid && leaderArmWorsh->getId() == id) return;
    if (leaderArmWorsh) leaderArmWorsh->remove();

    auto& statue = addLord(*n1Node, lord, {0, 240}, {.isload = false});
    leaderArmWorsh = &statue;
    statueOf_ = uid;
    statue.name = "statue";
    statue.pos = {1050, 250};
    statue.z = statueZ;
    statue.setScale(figureScale);
    Ui::load(statue, "CSB/MainCity/City/StatueName.csb").text("statueName", lord["name"].toText());
    statue.tint = {146, 150, 146};
    statue.passesTint = true;
    if (Figure* body = statue.getArmature()) body->grey = Grey::stone;
    // A statue made while the scene is already running gets no `onEnter`, so it is stilled here.
    doMyPause();
}

// Entering a scene resumes what was paused.
void CityMap::doMyPause() {
    // Only the figure inside is paused, not the statue node around it.
    if (leaderArmWorsh && leaderArmWorsh->getArmature()) pauseTree(*leaderArmWorsh->getArmature());
}
