// Casts every hero's skill. SKILLS is a pattern that picks some of them; with SHOTS_DIR each is pictured as it strikes.

#include <gmock/gmock.h>

#include <regex>

#include "app/Common/Figures/ArmatureFile.h"
#include "app/Data/Dict/DICT.h"
#include "app/scenes/Fight/Crystals/EnergyData.h"
#include "app/scenes/Fight/Skill/CfgSkill.h"
#include "app/scenes/Fight/Skill/SkillRow.h"
#include "app/scenes/Fight/Skills/SkillStage.h"
#include "app/scenes/Fight/Soldier/CallSoldier.h"
#include "engine/figure/Figures.h"

using namespace testing;

namespace {

// Hero 31 belongs to the scripted first battle.
std::vector<SkillId> heroSkills() {
    const char* pattern = std::getenv("SKILLS");
    std::vector<SkillId> ids = CfgSkill::allIds();
    // The pattern is compiled once, in the capture, and regex_search looks anywhere in the id:
    // with SKILLS set to 7_b, 17_b is cast as well as 7_b. Ids without a letter are dropped too.
    std::erase_if(ids, [wanted = std::regex(pattern ? pattern : "")](SkillId id) {
        return !id.letter() || id.number() == "31" || !std::regex_search(id.text(), wanted);
    });
    return ids;
}

int heroOf(SkillId id) {
    return std::stoi(std::string(id.number()));
}

// A field on which each skill finds somebody to strike, heal or shield, and no buff is left to chance.
class Trial {
public:
    // row_ is a reference to the table's own row, so a skill without a row must not get here:
    // rowOf() is dereferenced at once.
    Trial(SkillStage& stage, SkillId id) : stage_(stage), id_(id), row_(*CfgSkill::rowOf(id)) {
        const Json levels{{"skill1", 20}, {"skill2", 20}, {"skill3", 20}, {"skill4", 20}};
        const Json armoured{{"defence", 8}, {"mdefence", 8},    {"hit_void", 10},
                            {"belong", 2},  {"countryType", 2}, {"sex", 1}};
        std::vector<Fighter> enemies;
        // The order matters to provoke(), which asks for enemies by index: enemy(3) is the one at
        // {8, 2}. Four stand in the caster's row, the others in the rows beside it.
        for (const Cell cell : {Cell{4, 2}, {5, 2}, {6, 2}, {8, 2}, {4, 3}, {6, 1}, {8, 3}})
            enemies.push_back(dummy(cell, armoured));
        // The caster comes first, so army() is the caster and army(1) and army(2) are the two
        // allies.
        stage.setUp({hero(heroOf(id), {3, 2}, armoured.with("skLvArr", levels)), dummy({2, 1}, armoured, "M01"),
                     dummy({1, 3}, armoured, "M03")},
                    enemies);
        // With 30 percent missing from everybody on this side, a heal shows in standing().
        for (BaseSoldier* ally : stage.director().getArmyArr()) ally->setCurrentHp(ally->hp * 0.7);
        // A skill of letter a may begin by itself during setUp(), so its events are kept. For the
        // others, whatever is under way is stopped and forgotten, and the counts belong to the
        // release in run() alone.
        if (id.letter() == 'a') return;
        caster().interrupt();
        stage.events.clear();
    }

    void run() {
        if (id_ == "17_a") return rises();
        if (id_.letter() == 'a')
            provoke();
        else
            stage_.release(id_);
        // ASSERT leaves just this function, so a skill that never starts is reported and the loop
        // in the test goes on to the next.
        ASSERT_TRUE(count(SkillEvent::start)) << "it was never released";
        // Taken after the start, so that the lost hit points and laid buffs of provoke() do not
        // pass for an effect of the skill.
        const std::vector<double> before = standing();
        playOut();
        EXPECT_NE(standing(), before) << "it has changed nothing";
        expectItsEvents();
        expectNothingLeftOver();
    }

private:
    static BaseSoldier& caster() { return SkillStage::army(); }
    // Asking for a kind of event that has not come yields 0.
    int count(SkillEvent event) { return stage_.events[{id_, event}]; }

    // 17_a skips the checks of events and leftovers: its trigger is the caster's own death, and
    // what is awaited is that the caster is no longer dead.
    void rises() {
        caster().kill();
        stage_.playUntil([] { return !caster().getBDead(); }, 5);
    }

    // Brings about what its trigger waits for.
    void provoke() {
        // A failure returns to run(), which then finds no start event. The lines below need
        // row_.kong.
        ASSERT_TRUE(row_.kong);
        const std::vector<BuffType>& buffs = row_.kong->buffs;
        BaseSoldier &foe = stage_.enemy(), &ally = stage_.army(1);
        // The giver is taken from the opposite side: the first enemy for a unit of the army, the
        // first ally for an enemy.
        const auto lay = [&](BaseSoldier& unit, BuffType id, double seconds) {
            unit.addBuff({.buffId = id, .buffTime = seconds, .atker = unit.isArmy() ? &foe : &ally});
        };
        switch (row_.kong->kongType) {
        case KongSkillType::HpChange:
            // Low health comes first and the blow second, so that both are present when the
            // trigger looks.
            caster().setCurrentHp(caster().hp * 0.2);
            caster().doNormalBeaten(foe);
            break;
        case KongSkillType::BuffCombo: lay(foe, buffs.at(0), 3); break;
        case KongSkillType::AlliesBuffCombo:
            lay(ally, buffs.at(0), 3);
            // The second buff lasts longer than the first, 4 against 3, and is laid only if the
            // first has not started the skill.
            if (!count(SkillEvent::start)) lay(ally, buffs.at(0), 4);
            break;
        case KongSkillType::CallCombo:
            // The enemies get a copy of the foe, called by the one at {8, 2}. Its attacks are
            // locked, so its arrival is all it contributes.
            CallSoldier::showSoldier({.cardInfo = foe.getFightFactor().getModuleData(), .caller = stage_.enemy(3)})
                .setAtkUpdateLock(true);
            break;
        // Several conditions are offered at once: a caster free to attack, four units at 15
        // percent of their hit points, and a buff on either side. The list of buffs may be empty
        // here, hence the fallback to Menace instead of at(0).
        case KongSkillType::Listen:
            caster().setAtkUpdateLock(false);
            caster().getBaseSkill().setShaSkOddsLock(true);
            stage_.wait(0.6);
            for (BaseSoldier* unit : {&caster(), &ally, &stage_.army(2), &foe}) unit->setCurrentHp(unit->hp * 0.15);
            lay(foe, BuffType::HitRightUp, 9);
            lay(ally, buffs.empty() ? BuffType::Menace : buffs[0], 9);
            break;
        case KongSkillType::CDStep:
            caster().setAtkUpdateLock(false);
            caster().getBaseSkill().setShaSkOddsLock(true);
            break;
        default: break;
        }
        // Triggers that need time get up to 1200 frames. The loop ends with the first start event,
        // and is not entered if the setup or the switch has already brought it.
        for (int frame = 0; frame < 1200 && !count(SkillEvent::start); ++frame) stage_.frame();
        // Locked again, so that the caster's ordinary attacks do not add to the changes run()
        // measures.
        caster().setAtkUpdateLock(true);
    }

    void playOut() {
        int shots = 0;
        Handle pending;
        if (std::getenv("SHOTS_DIR"))
            stage_.onEvent = [&](SkillEvent) {
                // Events that come while a picture is pending share it. With events at 0, 0.1 and
                // 0.2 seconds there are two pictures, at 0.16 and 0.36.
                if (!pending.running())
                    pending = the<Director>().background().after(
                        0.16, [&] { stage_.shot(id_.text() + "-" + std::to_string(++shots)); });
            };
        stage_.playOut();
        // A banishment, a summon's delay or a totem's first blow may be under way still.
        stage_.wait(2.5);
        // Both the callback and the pending picture hold references to locals of this method, so
        // they must be gone before it returns.
        stage_.onEvent = {};
        pending.stop();
    }

    // A flat snapshot for run() to compare. A change of length counts as well as a changed number,
    // so a unit that joins the list is noticed even if nobody is hurt.
    std::vector<double> standing() {
        std::vector<double> all{double(stage_.laid.size()), double(the<EnergyData>().getEnergyArr().size())};
        for (const BaseSoldier* unit : stage_.director().getAllSoldierArr()) {
            all.push_back(unit->curHp);
            std::ranges::copy(SkillStage::statsOf(*unit), std::back_inserter(all));
        }
        return all;
    }

    void expectItsEvents() {
        // awaited says that the skill's row has such a part, and cycle how often it must come. A
        // cycle of 0 leaves the number open.
        const struct {
            SkillEvent event;
            const char* name;
            bool awaited;
            int cycle;
        } kinds[] = {{SkillEvent::shot, "SHOT", bool(row_.shot), row_.shot.cycle},
                     {SkillEvent::attack, "ATTACK", bool(row_.attack), row_.attack.cycle},
                     {SkillEvent::recover, "RECOVER", bool(row_.recover), row_.recover.cycle},
                     {SkillEvent::buff, "BUFF", bool(row_.buffs), row_.buffs.cycle}};
        for (const auto& [event, name, awaited, cycle] : kinds) {
            // An awaited kind with cycle 3 must come exactly three times, one with cycle 0 at
            // least once. A kind that is neither awaited nor counted may come or not.
            EXPECT_TRUE(!awaited || count(event) > 0) << "no " << name << " has come";
            EXPECT_TRUE(cycle == 0 || count(event) == cycle) << count(event) << " times " << name << ", not " << cycle;
        }
        // The buff's id has to be among the keys of laid. On whom it landed is not looked at.
        if (const std::optional<SkillBuff>& buff = SkillStage::record(id_).buff)
            EXPECT_THAT(stage_.laid, Contains(testing::Key(buff->buffId))) << "its buff has never landed";
    }

    void expectNothingLeftOver() {
        EXPECT_FALSE(stage_.scene().paused());
        EXPECT_FALSE(caster().getBaseSkill().getSkillBRunning());
        // Just the living are checked, since the dead may well be hidden.
        for (BaseSoldier* unit : stage_.director().getLiveSoldierArr()) {
            EXPECT_TRUE(unit->visible && unit->armature->visible && unit->cell())
                << unit->initId << " is not to be seen";
            // The order is recomputed before z is read, so a stale value cannot decide. A unit
            // still held in front would keep a z of at least the design height.
            unit->updateZorder(BaseSoldier::Refresh::always);
            EXPECT_LT(unit->z, designSize.height) << unit->initId << " is locked in front";
        }
    }

    SkillStage& stage_;
    SkillId id_;
    const SkillRow& row_;
};

// Heroes 1 to 10, 11 to 20 and so on, side by side.
using HeroSkills = TestWithParam<int>;
// Range leaves out its end, so the groups are 0 to 5 and reach hero 60: (60 - 1) / 10 is 5, while
// hero 10 falls into group 0 and hero 11 into group 1.
INSTANTIATE_TEST_SUITE_P(Catalogue, HeroSkills, Range(0, 6));

TEST_P(HeroSkills, EachIsCastToItsEnd) {
    // One stage serves the whole group; each Trial sets up its own field on it.
    SkillStage stage;
    for (const SkillId id : heroSkills()) {
        if ((heroOf(id) - 1) / 10 != GetParam()) continue;
        SCOPED_TRACE(id.text());
        Trial(stage, id).run();
    }
}

TEST(Catalogue, EachHeroSkillHasItsTextAndItsLook) {
    TestStage stage;
    for (const SkillId id : heroSkills()) {
        SCOPED_TRACE(id.text());
        const Json row = the<DICT>().getBaseSkillCfgById(id.view());
        EXPECT_NE(row["desc1"].toText(), "");
        // value() throws if the skill has no record, which fails the test.
        const SkillRecord skill = CfgSkill::getSkCfgById(id).value();
        // 2_b lays its buff without a roll as well.
        const bool needsLuck =
            skill.buff && CfgBuff::isBad(skill.buff->buffId) && skill.buffRate.value_or(1) < 1 && id != "2_b";
        // A missing buffRate counts as 1. A bad buff at a rate of 0.6 needs luck; the same buff
        // without a rate, or a good buff at 0.6, needs none.
        EXPECT_EQ(row["desc3"].toText() != "", needsLuck) << "desc3 tells against whom its effect needs no luck";
        const auto art = the<Figures>().get(ArmatureFile::skill(id.number()));
        // Letters a, b, c and d stand for the animations skill1, skill2, skill3 and skill6.
        const std::string animation = std::string("skill") + "1236"[id.letter() - 'a'];
        // The names are ordered, so the first one not below the wanted name is the one that
        // carries it as a prefix, if there is any. A longer name with that beginning is enough.
        const auto first = art->animations.lower_bound(animation);
        EXPECT_TRUE(id == "17_a" || (first != art->animations.end() && first->first.starts_with(animation)));
    }
}

}  // namespace
