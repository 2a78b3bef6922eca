/*
 * Puts the units of both sides on the field and brings the army in. The army is built from the
 * player's deck, while enemies, obstacles and traps come from curStepInfo, with slots counted from
 * 1; units and obstacles are then registered with the FightDirector, which other code asks for
 * them. Walking in is tracked by walkers_ and onAllArrived_, which the whole army uses first and a
 * lent hero later, so one walk must be over before the next begins. The rest handles what happens
 * around the start: the ready sign, boss introductions, story, guide and a hero's voice.
 */
#include "app/Common/Sound/MusicDirector.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/HFunc.h"
#include "app/Language/Language.h"
#include "app/scenes/Fight/FightCommon/BattleModes.h"
#include "app/scenes/Fight/FightCommon/Combatant.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/FightHud.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Fight/FightCommon/FightOpeners.h"
#include "app/scenes/Fight/FightCommon/FightScene.h"
#include "app/scenes/Fight/FightCommon/Stats/FightFactor.h"
#include "app/scenes/Fight/Soldier/Army.h"
#include "app/scenes/Fight/Soldier/BigBoss.h"
#include "app/scenes/Fight/Soldier/Hinder.h"
#include "app/scenes/Fight/Soldier/PitFall.h"
#include "app/scenes/Popups/CampaignStory.h"
#include "engine/base/Settings.h"
#include "engine/draw/Sprite.h"

namespace {

// A unit whose home is at x 600 waits at x 50.
constexpr Point waitingWay{550, 0};  // from where a unit waits to its home
constexpr double walkDelay = 0.8;
constexpr double lentHeroSpeed = 500;
constexpr const char* skillGuide = "2_4";
constexpr int trapZ = 100;
constexpr int mostIntroductions = 3;  // of one boss, in one area

void markAsLent(Node& head) {
    auto& badge = head.add<Sprite>("IMGUI/Common/asistFight.png");
    badge.pos = {0, 45};
    badge.z = 1000;
    badge.run(forever(seq(scaleTo(0.8, 1.2f), scaleTo(0.8, 0.8f))));
}

}  // namespace

void FightLayer::initStart() {
    initArmy();
    setUi();
    if (fightInfoUI) fightInfoUI->showHeroHeads();
}

// Units of both sides pass through here, by way of deploy or addEnemy, and this is where the layer
// gets to hear of their deaths. A unit put on the field without it wouldn't be reported to
// cbDeadNotify.
void FightLayer::place(BaseSoldier& unit, Point at) {
    unit.pos = at;
    unit.updateZorder(BaseSoldier::Refresh::always);
    unit.addCallback([this](BaseSoldier& dead) { cbDeadNotify(dead); });
}

// Home is kept as both origin and destination, even if the unit starts elsewhere; initTwoSide
// reads the origin again for later entries.
void FightLayer::deploy(BaseSoldier& unit, Cell cell, Entry entry) {
    const Point home = FightData::getRealPos(cell);
    unit.setOriAppearPt(home);
    unit.setDestinationPt(home);
    place(unit, entry == Entry::walksIn ? home - waitingWay : home);
}

void FightLayer::takeAsLeader(BaseSoldier& unit) {
    unit.setBLeader();
    unit.updateZorder(BaseSoldier::Refresh::always);
    the<FightDirector>().setFightLeader(unit);
}

void FightLayer::enlistArmy(const Soldiers& army) {
    the<FightDirector>().setArmyArr(army);
    FightDirector::initSide(army);
}

// The recruit callback only creates the node, so each side can choose its own class and tag. Card,
// leadership and position are filled in here, in that order, and the side is registered once it is
// complete.
void FightLayer::placeTeam(SoldierGroupType side, const std::vector<Combatant>& team, Entry entry,
                           const Recruit& recruit) {
    Soldiers units;
    for (const Combatant& fighter : team) {
        BaseSoldier& unit = recruit(fighter);
        unit.initCardInfo(fighter.info);
        // Only the army's leader is made known to the director; an enemy leader just carries the
        // flag.
        if (fighter.leads()) unit.isArmy() ? takeAsLeader(unit) : unit.setBLeader();
        deploy(unit, FightData::cellOf(fighter.slot, side), entry);
        units.push_back(&unit);
    }
    if (side == SoldierGroupType::Army) return enlistArmy(units);
    the<FightDirector>().setEnemyArr(units);
    FightDirector::initSide(units);
}

void FightLayer::initArmy() {
    const Deck& deck = the<DungeonData>().getNowDeck();
    std::vector<Combatant> team;
    // Slots start at 1, so 0 matches none and means that no hero is lent.
    int lentTo = 0;
    for (const int slot : FightData::slotsInSetUpOrder) {
        // The loan is tried before the player's own card, since the slot value of a lent hero
        // names a card he doesn't have.
        if (const Json lent = check31CardInfo(deck[slot]); lent.exists()) {
            const CardInfo info = CardInfo::ofLentHero(lent);
            team.push_back({lentTo = slot, info.cid, info});
        } else if (const auto own = Combatant::own(deck[slot], slot)) {
            team.push_back(*own);
        }
    }
    // Runs after the loop above, when lentTo has its final value, which is why it can be captured
    // by reference.
    const auto recruit = [&](const Combatant& fighter) -> BaseSoldier& {
        auto& unit = fightNode_->add<Army>(fighter.unitId, nextArmyTag());
        unit.setBChargeHelper(fighter.slot == lentTo);
        if (fighter.slot == lentTo) chargeArmy_ = unit;
        return unit;
    };
    placeTeam(SoldierGroupType::Army, team, Entry::walksIn, recruit);
}

// A player who has paid nothing yet is lent a hero for the first try at one room, unless she is his already.
Json FightLayer::check31CardInfo(std::string_view slotValue) const {
    const DungeonData& dungeon = the<DungeonData>();
    const bool lends = slotValue == "19_card" && BattleMode::current().isCampaign && dungeon.getCurRoomId() == "3_2" &&
                       dungeon.getMaxRoomId() == "3_1" && the<UserData>().getUserInfo().viplv_ < 1 &&
                       !the<CardData>().getAllUserCardsByUcid(slotValue);
    // An empty Json means no loan, and initArmy then treats the slot as one of the player's own
    // cards.
    return lends ? the<ConfigFunc>().getConfig("chargeheroconfig")[slotValue] : Json();
}

void FightLayer::initEnemy() {
    initNorEnemy();
}

Enemy& FightLayer::addEnemy(const WaveMonster& monster, Point at) {
    // A BigBoss is made only while the fight isn't running and for an id that begins with s. The
    // same id sent as a reinforcement in mid-fight becomes a plain Enemy.
    Enemy& enemy = getIsFightState() || !monster.cid.starts_with('s')
                       ? fightNode_->add<Enemy>(monster.cid, nextEnemyTag())
                       : fightNode_->add<BigBoss>(monster.cid, nextEnemyTag());
    enemy.initCardInfo(CardInfo::ofMonster(monster.cfg));
    enemy.setDropData(monster.monDrop);
    place(enemy, at);
    return enemy;
}

void FightLayer::initNorEnemy() {
    Soldiers enemies;
    for (const int slot : FightData::slotsInSetUpOrder) {
        // Slots count from 1 and the array from 0, so slot 1 reads element 0. An empty element
        // leaves its cell free.
        const std::optional<WaveMonster>& monster = curStepInfo.monArr[size_t(slot - 1)];
        if (!monster) continue;
        Enemy& enemy = addEnemy(*monster, FightData::getRealPos(FightData::cellOf(slot, SoldierGroupType::Enemy)));
        enemies.push_back(&enemy);
        // The extra soldiers a big boss brings are listed right behind it, so that the director
        // counts them as enemies. This comes before the bBoss check, as a BigBoss needn't be
        // marked as the boss.
        if (auto* big = dynamic_cast<BigBoss*>(&enemy))
            std::ranges::copy(big->setFakeBigBoss(), std::back_inserter(enemies));
        if (!monster->bBoss) continue;
        enemy.setBBoss();
        // With several bosses in one wave, the last one in set-up order is kept here and shown in
        // the HUD.
        bossEnemy = enemy;
        if (fightInfoUI) fightInfoUI->initBossUI(monster->cid, monster->hpLine, monster->cfg["name"].toText());
    }
    the<FightDirector>().setEnemyArr(enemies);
    FightDirector::initSide(enemies);
}

void FightLayer::initHinder() {
    Soldiers obstacles;
    for (const int slot : FightData::slotsInSetUpOrder) {
        const std::string& obstacleId = curStepInfo.hinderArr[size_t(slot - 1)];
        if (obstacleId.empty()) continue;
        auto& obstacle = fightNode_->add<Hinder>(obstacleId);
        obstacle.pos = FightData::getRealPos(FightData::cellOf(slot, SoldierGroupType::Hinder));
        obstacle.updateZorder();
        obstacles.push_back(&obstacle);
    }
    // Registered so that showOrHideDark and hideHinder can reach them later.
    the<FightDirector>().setHinderArr(obstacles);
}

void FightLayer::initPitfall() {
    for (const int slot : FightData::slotsInSetUpOrder) {
        const std::string& trapId = curStepInfo.pitfallArr[size_t(slot - 1)];
        // An id of one character, such as "0", counts as no trap, just like an empty one.
        if (trapId.size() < 2) continue;
        auto& trap = fightNode_->add<PitFall>(trapId);
        trap.pos = FightData::getRealPos(FightData::cellOf(slot, SoldierGroupType::Hinder));
        trap.z = trapZ;
    }
}

// Brings the living units back for another entry: each is set 550 to the left of its home and then
// walks there. A unit without an origin takes its present position as home.
void FightLayer::initTwoSide(Callback<> done) {
    for (BaseSoldier* unit : the<FightDirector>().getLiveArmyArr()) {
        const Point home = unit->getOriAppearPt().value_or(unit->pos);
        unit->setDestinationPt(home);
        unit->pos = home - waitingWay;
        unit->resetAmaturePos();
    }
    armyAppear(std::nullopt, std::move(done));
}

// With toX the units all head for the same x but keep their own y, so the rows stay apart. Without
// it each goes to the destination it already has. The army is read after the delay, so units that
// died meanwhile aren't waited for.
void FightLayer::armyAppear(std::optional<float> toX, Callback<> done) {
    after(walkDelay, [=, this] {
        const Soldiers army = the<FightDirector>().getLiveArmyArr();
        if (army.empty()) return done();
        // The list and the callback are complete before anyone sets out. Filled one by one, the
        // list could run empty at the first arrival and end the walk too early.
        walkers_.assign(army.begin(), army.end());
        onAllArrived_ = done;
        for (BaseSoldier* unit : army) {
            if (toX) unit->setDestinationPt({*toX, unit->pos.y});
            if (!unit->getBDead()) unit->appearSide([this, unit] { noteArrival(*unit); }, curFightStep_);
        }
    });
}

// A death on the way is an arrival too.
void FightLayer::noteArrival(const BaseSoldier& unit) {
    // Nothing erased means that the unit isn't awaited, for example one that dies after it has
    // arrived. Ignoring it keeps the callback from running a second time.
    if (std::erase(walkers_, &unit) == 0) return;
    BaseSoldier* leader = the<FightDirector>().getFightLeader();
    if (leader && (leader == &unit || walkers_.empty())) leader->removeLeaderArrow();
    // The member is emptied before the call, so the callback can set up a new walk without having
    // it wiped afterwards.
    if (walkers_.empty()) std::exchange(onAllArrived_, nullptr)();
}

void FightLayer::playReadyAnim() {
    playFightTip("ready go", [this] { checkShow31Succor([this] { do1stRoundStartFight(); }); });
}

// Without a valid lent hero the fight starts at once. Otherwise he walks in alone as the only
// walker, and the start waits for him; the badge on his head appears when the words are over.
void FightLayer::checkShow31Succor(Callback<> done) {
    if (!HFunc::isSoldierValid(chargeArmy_.get())) return done();
    BaseSoldier& hero = *chargeArmy_;
    playFightTip("MyReinforce", [&hero] {
        if (HeroHead* head = hero.getFightHead()) markAsLent(*head);
    });
    walkers_ = {&hero};
    onAllArrived_ = [&hero, done] {
        // The round starts first, and only then does the hero get energy for his super skill.
        done();
        hero.addEnergyBySkill(hero.getSuperSkillType(), enumEnergyAddType::Skill);
    };
    hero.runAppearMove([this, &hero] { noteArrival(hero); }, lentHeroSpeed);
}

void FightLayer::showNewCardBossAnim(Callback<> done) {
    FightDirector& director = the<FightDirector>();
    if (!bossEnemy || director.bForbidNewHeroTint || !BattleMode::current().introducesBosses ||
        !the<DICT>().getBaseCardByCid(bossEnemy->initId).exists())
        return done();
    // The count is kept for each pair of boss and area, so the same boss is introduced anew in
    // another area.
    const std::string key = bossEnemy->initId + "newCard" + the<UserData>().getUserInfo().areaid_;
    const int64_t shown = the<Settings>().getInt(key);
    // Stored counts of 0, 1 and 2 still show the introduction; from 3 on it is skipped. The count
    // is raised before the window opens, so leaving in the middle uses up one showing.
    if (shown >= mostIntroductions) return done();
    the<Settings>().set(key, shown + 1);
    FightScene& scene = *director.getFightScene();
    FightDirector::pauseNode(scene);
    openNewHeroEnter(*this, bossEnemy->initId, whileAlive([&scene, done] {
        FightDirector::resumeNode(scene);
        done();
    }));
}

void FightLayer::checkStory() {
    const std::string room = the<DungeonData>().getCurRoomId();
    if (!BattleMode::current().isCampaign || room.empty()) return;
    // The field stands still until the dialog calls back; that call is what resumes it.
    FightDirector::pauseNode(*this);
    ComFunc::showFightDialog(room, StoryTime::before, *this, [this] { FightDirector::resumeNode(*this); });
}

void FightLayer::checkOpenNewbie() {
    if (NewbieDialog::getOpenStep() != skillGuide || NewbieDialog::getMyOpenStep() != 1) return;
    NewbieDialog::showOpenNewbieDelay(*this, 0.2, [this] {
        // Looked up when the delay is over, not before, as the board may have changed by then.
        Node* button = fightUIBoard ? fightUIBoard->kongSkBtn() : nullptr;
        if (button) FightDirector::pauseNode(*this);  // without one, the guide ends unheard
        NewbieDialog::showOpenNewbie(*this, {.serverStep = skillGuide,
                                             .myStep = 2,
                                             .touchNode = button,
                                             .text = getLanText("Text_NewTip225"),
                                             .callback = [this] { FightDirector::resumeNode(*this); },
                                             .myPotEnd = true});
    });
}

void FightLayer::playHeroVoice() {
    const Soldiers army = the<FightDirector>().getArmyArr();
    if (army.empty() || FightRules::current().firstBattle) return;
    // The number goes behind a 0 after the unit's id: id 7 with number 2 gives sound/hero/702.mp3.
    MusicDirector::playEffectCV(formatText("sound/hero/%s0%d.mp3", the<Random>().pick(army)->id, HFunc::random(1, 2)));
}
