/*
 * Fills the skill part of the team setup and offers the tutorial's pointers on this screen. Three
 * buttons show the leader's own skill, that of the temple and that of the god weapon; the last two
 * redraw themselves through callbacks given to the screens they open. The lights show which skill
 * types the line-up covers, so setSkLight() has to follow a change of the team. The tutorial is
 * driven by one table, which offerSteps() goes through again after a step that names a delay.
 */
#include "app/Common/Figures/ComHeroArmature.h"
#include "app/Common/Icons/ComHeroHead.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Heroes/CardModule.h"
#include "app/Data/Leader/LeaderGodData.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/HFunc.h"
#include "app/Data/Rules/LeaderLook.h"
#include "app/Data/Rules/Unlocks.h"
#include "app/Data/Temple/TempleData.h"
#include "app/Openers/LeaderSkills.h"
#include "app/scenes/Fight/TeamSetup/FightChooseLayer.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "engine/figure/Particles.h"

namespace {

constexpr int skillTypes = 3;
constexpr char noSkill[] = "Img/Fight/ui/defaultSkill.png";

std::string skillPicture(const std::string& skill) {
    return skill.empty() ? noSkill : "IMGUI/Stuff/Skill/" + skill + ".png";
}

// What the tutorial points at, in the order in which its steps are offered.
struct TutorialStep {
    // `serverStep` is compared with the tutorial's main step, `myStep` with the sub-step that
    // comes after the one already reached.
    int serverStep, myStep;
    std::string_view target;  // the fight button, a hero of the list, or "#" and his place in it
    std::string_view textKey;
    double nextAfter = 0;  // seconds until the next sub-step is offered, if that is this screen's too
};
// Within a server step the later sub-steps stand first, as 8, 7, 6 for step 16. A new row needs a
// target of at least two characters, because offerSteps() reads the second one of each.
constexpr TutorialStep tutorialSteps[]{
    {1, 4, "fight", "DungeonSceneTip8"},
    {3, 6, "fight"},
    {3, 5, "21_card", "FightChooseLayerTip4", 0.3},
    {5, 4, "fight"},
    {6, 4, "fight"},
    {8, 4, "fight"},
    {10, 5, "fight"},
    {10, 4, "20_card", "", 0.3},
    {15, 4, "fight"},
    {16, 8, "fight"},
    {16, 7, "#1", "", 0.3},
    {16, 6, "#0", "CityTipAEx6", 0.1},
};

}  // namespace

void FightChooseLayer::setSkills() {
    ui_.show("skills");
    updateTempleSkill();
    updateGodWeaponSkill();
    const UserModule& user = the<UserData>().getUserInfo();
    const Json text = Language::getLanTable("TextShaDesc")[ComFunc::getShowLeader(user.leader_id_, user.shaper_)];
    const std::string picture = formatText("Img/Fight/ui/%sskill1.png", HFunc::getMyLeaderArmId());
    ui_.button("leaderSkill", {picture, "", 30, Click::silent, 0.9f},
               [this, text] { showLine(*this, "CSB/BattleField/LeaderSkillTip.csb", text); });
    initSkLight();
}

void FightChooseLayer::updateTempleSkill() {
    const std::vector<std::string>& deck = the<TempleData>().getTempleDeck();
    // Only the first entry of the temple deck counts. An empty deck, or an id that finds nothing,
    // leads to the picture for no skill.
    const TempleModule* god = deck.empty() ? nullptr : the<TempleData>().getAllUserTempleByUtid(deck.front());
    ui_.button("templeSkill", {skillPicture(god ? god->gskid_ : ""), "", 30, Click::sure, 0.84f}, [this] {
        if (ComFunc::checkOpen(Feature::temple)) openHeroTempleCfg(*this, [this] { updateTempleSkill(); });
    });
}

void FightChooseLayer::updateGodWeaponSkill() {
    std::string skill;
    if (const LGWeaponModule* weapon = the<LeaderGodData>().getLeaderGInfo().lgw_deck_data()) {
        const auto inForm =
            ComFunc::getGodWeaponShowInfo(weapon->lg_id_, weapon->lv_, the<UserData>().getUserInfo().shaper_);
        // The weapon's own skill stands in where there is no information for the leader's present
        // form.
        skill = inForm ? inForm->lg_skill_ : weapon->lg_skill_;
    }
    ui_.button("godWeaponSkill", {skillPicture(skill), "", 30, Click::sure, 0.84f}, [this] {
        if (!ComFunc::checkOpen(Feature::godWeapon)) return;
        openGodWeapons(*this, [this] {
            updateGodWeaponSkill();
            // The leader is first in `deckArr` if he is there at all; in a mode without him the
            // first member is a hero, whose weapon must stay.
            if (Member* leader = deckArr.empty() ? nullptr : &deckArr.front(); leader && leader->id == Deck::leader)
                leader->figure->changeWeapon(HFunc::getMyLeaderWeaponId());
            setBottomDeck();
        });
    });
}

// Starts endless animations, so it is meant to run once; setSkLight() merely shows or hides the
// nodes they run on.
void FightChooseLayer::initSkLight() {
    ui_.get("allTypes").add<Particles>("Particle/skillpist.plist").setScale(1.3f);
    ui_.get("hideSkill").run(forever(seq(scaleTo(0.5, 0.8f), scaleTo(0.5, 1))));
    for (int type = 1; type <= skillTypes; ++type)
        ui_.get(formatText("guang%d", type)).run(forever(seq(fadeIn(0.5), fadeOut(0.5))));
}

void FightChooseLayer::setSkLight() {
    const std::vector<const CardModule*> heroes = ownedMembers();
    int lit = 0;
    for (int type = 1; type <= skillTypes; ++type) {
        // Asks whether the type occurs, not how often. Heroes of types 1, 1 and 3 light two of the
        // three, and "allTypes" stays hidden.
        const bool there = std::ranges::count(heroes, type, &CardModule::super_skill_type_) > 0;
        UISpriteEx::setDimmed(ui_.get<Sprite>(formatText("ji%d", type)), !there);
        ui_.show(formatText("guang%d", type), there);
        lit += there;
    }
    ui_.show("allTypes", lit == skillTypes);
}

void FightChooseLayer::myNewBie() {
    // On the visit with the lent hero a single hint at the fight button takes the place of the
    // tutorial's steps.
    if (!getBFirst31()) return offerSteps(0.3);
    after(0.3, [this] {
        NewbieDialog::showTint(*this, {.touchNode = ui_.get("fightBtn"), .text = getLanText("FightChooseLayerTip3")});
    });
}

void FightChooseLayer::offerSteps(double delay) {
    NewbieDialog::showNewbieDelay(*this, delay, [this] {
        for (const TutorialStep& step : tutorialSteps) {
            Node* target = step.target == "fight" ? &ui_.get("fightBtn") : getHeroHeadByUcid(step.target);
            // "#1" means the second head of the list, counting from 0. If the list is too short,
            // the target stays what the search by id gave.
            if (const size_t place = step.target[1] - '0'; step.target[0] == '#' && place < listHeadArr.size())
                target = listHeadArr[place];
            // Capturing the step by reference is sound although the callback runs after the loop,
            // because the table has static storage.
            const auto taken = [this, &step] {
                if (step.serverStep == 16 && step.myStep == 7) NewbieDialog::setOpenStep("2_2_2");
                if (step.nextAfter > 0) offerSteps(step.nextAfter);
            };
            // On a second try the hero may stand in the team already, and a tap would send him away.
            const auto stands = [&](const Member& member) { return getHeroHeadByUcid(member.id) == target; };
            // Such a step counts as done without a tap. At server step 3 with sub-step 4 reached
            // and "21_card" in the team, sub-step 5 is set at once and the table is offered again
            // after 0.3 seconds, when 6, the fight button, is next. The test for a null target
            // matters, since a member without a head in the list would equal it.
            if (target && std::ranges::any_of(deckArr, stands) && step.serverStep == NewbieDialog::getServerStep() &&
                step.myStep == NewbieDialog::getMyStep() + 1) {
                NewbieDialog::setMyStep(step.myStep);
                return taken();
            }
            NewbieDialog::showNewbieT(*this, {.serverStep = step.serverStep,
                                              .myStep = step.myStep,
                                              .touchNode = target,
                                              .text = step.textKey.empty() ? "" : getLanText(step.textKey),
                                              .callback = taken});
        }
    });
}
