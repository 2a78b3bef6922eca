/*
 * Keeps one side's crystals by working off a queue of commands. Requests to add or remove become
 * commands, and checkAddOrRm takes the next one only while `isLock` is off. animate sets the lock,
 * and its callback opens it and carries on with the queue. `energyArr` holds the crystals that
 * have arrived, while `energyCnt` also counts the one on its way. setEnergyArr goes round the
 * queue and takes effect at once.
 */
#include "app/scenes/Fight/Crystals/ComCrystalData.h"

#include "app/Common/Sound/MusicDirector.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Dict/ConfigFunc.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"

using enum enumCrystalType;

namespace {

constexpr double unseenChangeTime = 0.5;

bool holds(const Crystals& crystals, enumCrystalType colour) {
    return std::ranges::count(crystals, colour) > 0;
}

Soldiers livingOf(SoldierGroupType side) {
    const FightDirector& director = the<FightDirector>();
    Soldiers units = side == SoldierGroupType::Army ? director.getArmyArr() : director.getEnemyArr();
    std::erase_if(units, [](const BaseSoldier* unit) { return unit->getBDead(); });
    return units;
}

// Kind 0 has no row of its own here and reads that of kind 1.
Json weightsOfThisBattle() {
    const int64_t kind = the<DungeonData>().getCrystalType().toInt();
    return the<ConfigFunc>().getConfig("crystalcolorconfig")[std::to_string(kind == 0 ? 1 : kind)];
}

}  // namespace

void ComCrystalData::addEnergy(enumEnergyAddType cause, std::optional<enumCrystalType> colour) {
    const Crystals valid = getValidEnergyArr();
    // Queued ahead of the new crystal, so that its place is free when doAddEnergy looks.
    if (energyCnt >= capacity && !energyArr.empty()) removeEnergy(energyArr.front());
    if (valid.empty()) return;
    if (!colour) colour = getCrystalId(valid);
    if (colour) queue({.colour = *colour, .addType = cause});
}

void ComCrystalData::addEnergyRandom() {
    FightDirector& director = the<FightDirector>();
    // The flag is exchanged only once the step matches, so kills before that step don't use up the
    // tutorial's crystal.
    if (director.getFightNewbieStep() == FightDirector::crystalTutorialStep && !std::exchange(bGive, true))
        return addEnergy(enumEnergyAddType::Kill, yellow);
    // Numbers 1 to 99 of 1000 pass.
    if (director.random(1, 1000) < 100) addEnergy(enumEnergyAddType::Kill);
}

void ComCrystalData::removeUselessCrystal() {
    Crystals usable{colorful};
    for (const BaseSoldier* unit : livingOf(side_)) usable.push_back(unit->getSuperSkillType());
    // The loop runs over a copy, since queue may erase from `energyArr` at once. `bOnly` keeps a
    // colourful crystal from being taken instead.
    for (const enumCrystalType colour : Crystals(energyArr))
        if (!holds(usable, colour)) queue({.colour = colour, .bOnly = true});
}

// Of seven crystals the first five stay.
void ComCrystalData::setEnergyArr(Crystals crystals) {
    energyArr = std::move(crystals);
    energyCnt = std::min(energyArr.size(), capacity);
    energyArr.resize(energyCnt);
}

bool ComCrystalData::getContainCrystal(enumCrystalType colour) const {
    return holds(energyArr, colour) || holds(energyArr, colorful);
}

Crystals ComCrystalData::getValidEnergyArr() const {
    Crystals valid;
    for (const BaseSoldier* unit : livingOf(side_)) {
        const auto colour = unit->getSuperSkillType();
        if (!unit->getBChargeHelper() && colour != none && !holds(valid, colour)) valid.push_back(colour);
    }
    return valid;
}

// By the weights of the usable colours; when those have none, the first colour that has.
std::optional<enumCrystalType> ComCrystalData::getCrystalId(const Crystals& valid) const {
    // Say blue weighs 30, yellow 20, red 50 and colorful 0, and the side uses blue and red. `upTo`
    // then holds blue 30 and red 80, and a number from 1 to 80 is drawn: up to 30 gives blue, the
    // rest red. Colorful takes part without being in `valid`. If no colour has a weight the result
    // is empty, and addEnergy queues nothing.
    const std::pair<enumCrystalType, const char*> columns[] = {
        {blue, "blue"}, {yellow, "yellow"}, {red, "red"}, {colorful, "colorful"}};
    const Json weights = weightsOfThisBattle();
    std::optional<enumCrystalType> weighted;
    std::vector<std::pair<enumCrystalType, int64_t>> upTo;  // with the sum of the weights so far
    for (int64_t sum = 0; const auto& [colour, key] : columns) {
        const int64_t weight = weights[key].toInt();
        if (weight <= 0) continue;
        if (!weighted) weighted = colour;
        if (colour == colorful || holds(valid, colour)) upTo.emplace_back(colour, sum += weight);
    }
    if (upTo.empty()) return weighted;
    const int64_t drawn = the<FightDirector>().random(1, upTo.back().second);
    return std::ranges::find_if(upTo, [&](const auto& entry) { return drawn <= entry.second; })->first;
}

void ComCrystalData::queue(Command command) {
    cmdArr.push_back(command);
    checkAddOrRm();
}

// Without a target the callback runs at once and enters this again from within the command. The
// command is therefore copied and popped before it is carried out.
void ComCrystalData::checkAddOrRm() {
    while (!isLock && !cmdArr.empty()) {
        const Command command = cmdArr.front();
        cmdArr.pop_front();
        command.addType ? doAddEnergy(command) : doRemoveEnergy(command);
    }
}

void ComCrystalData::doAddEnergy(const Command& command) {
    MusicDirector::playUIAward();
    // Checked again, because the row may have filled up while the command waited.
    if (energyArr.size() >= capacity) return;
    energyCnt = energyArr.size() + 1;
    animate([&](Callback<> done) { target_->addEnergyAnim(command.colour, *command.addType, done); }, command.colour);
}

void ComCrystalData::doRemoveEnergy(const Command& command) {
    auto spent = std::ranges::find(energyArr, command.colour);
    if (spent == energyArr.end() && !command.bOnly) spent = std::ranges::find(energyArr, colorful);
    if (spent == energyArr.end()) return;
    // Taken before the erase, since the animation needs the place where the crystal was.
    const size_t index = spent - energyArr.begin();
    energyArr.erase(spent);
    energyCnt = energyArr.size();
    animate([&](Callback<> done) { target_->removeEnergyAnim(index, done); });
}

void ComCrystalData::animate(const std::function<void(Callback<>)>& show, std::optional<enumCrystalType> joining) {
    // Locked before `show`, as the callback may come at once. There the crystal joins before the
    // lock opens, so the next command already sees it.
    isLock = true;
    auto done = whileAlive([this, joining] {
        if (joining) energyArr.push_back(*joining);
        isLock = false;
        checkAddOrRm();
    });
    if (!target_)
        done();
    else if (side_ == SoldierGroupType::Army)
        show(done);
    else
        target_->after(unseenChangeTime, done);
}
