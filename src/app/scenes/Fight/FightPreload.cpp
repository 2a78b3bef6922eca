/*
 * Lists the figure files that a battle can need, loads them one by one and lifts the cover. init()
 * makes the list that onEnter() loads from; the last file and the timer both end in finish().
 */
#include "app/scenes/Fight/FightPreload.h"

#include <algorithm>

#include "app/Common/Figures/ArmatureFile.h"
#include "app/Common/Screens/BaseScene.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Rules/HFunc.h"
#include "engine/base/Files.h"
#include "engine/figure/Figures.h"

FightPreload::Cast FightPreload::Cast::of(std::vector<std::string> units, const std::vector<std::string>& godIds) {
    Cast cast{.units = std::move(units)};
    // A skill_anim of "2" gives "Templeskill02".
    for (const std::string& god : godIds)
        cast.templeSkills.push_back("Templeskill0" + the<DICT>().getBaseTempleById(god)["skill_anim"].toText());
    return cast;
}

FightPreload::Cast FightPreload::Cast::ofTutorial() {
    return of({"2", "13", "14", "a01", "a01C", "a02", "a02C", "1", "27", "31", "s06"}, {"3_god", "2_god"});
}

FightPreload::FightPreload(Cast cast, Callback<> callback, double longestWait)
    : ColorLayer(Color::black), cast_(std::move(cast)), callback_(std::move(callback)), longestWait_(longestWait) {}

void FightPreload::init() {
    listFiles();
    // With nothing to load, fileLoaded() would never run, so the timer ends the cover without the
    // long wait.
    after(files_.empty() ? 0 : longestWait_, [this] { finish(); });
}

void FightPreload::listFiles() {
    const auto want = [this](const std::string& file) {
        // Duplicates and files that do not exist are dropped here, which lets the loops below ask
        // for forms that many units lack.
        if (std::ranges::count(files_, file) == 0 && the<Files>().exists(file)) files_.push_back(file);
    };
    // Joins the cast before the loops, so that the leader's figure gets its skill and other forms
    // as well.
    cast_.units.push_back(HFunc::getMyLeaderArmId() + "C");
    for (const std::string& id : cast_.units)
        for (const auto fileOf : {ArmatureFile::unit, ArmatureFile::skill, ArmatureFile::shapeshift}) want(fileOf(id));
    for (const std::string& id : cast_.units)
        for (const char* form : {"C3", "C6"}) want(ArmatureFile::unit(id + form));
    for (const char* effect : {"bHit", "FB001", "flashlight", "touchArrow", "extra", "blast", "effect", "Zdzz"})
        want(ArmatureFile::common(effect));
    want(ArmatureFile::buff("dizzy"));
    for (const std::string& skill : cast_.templeSkills) want(ArmatureFile::templeSkill(skill));
}

void FightPreload::onEnter() {
    // A second entry must not load again: loaded_ would count past the size of the list.
    if (std::exchange(started_, true)) return;
    for (const std::string& file : files_) the<Figures>().load({file}, *this, [this] { fileLoaded(); });
}

void FightPreload::fileLoaded() {
    ++loaded_;
    // The share is of files, not bytes: 3 of 12 show 25.
    if (auto* scene = running() ? BaseScene::current() : nullptr)
        scene->loadProgress(100.0 * double(loaded_) / double(files_.size()));
    // By a timer, which waits for a scene that is covered.
    if (loaded_ == files_.size()) after(0, [this] { finish(); });
}

void FightPreload::finish() {
    if (auto* scene = BaseScene::current()) scene->loadEnd();
    remove();
    callback_();
}
