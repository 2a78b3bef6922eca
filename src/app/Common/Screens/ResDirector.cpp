/*
 * Loads the images and armatures of two screens behind a waiting dialog, and drops armatures once
 * they are no longer needed. A load runs in steps: missing files are sorted out, the images come
 * first, then the armatures, and at the end the dialog goes and the caller's callback runs.
 * Dropping rebuilds the same armature paths from the same names, so both sides must agree on them.
 */
#include "app/Common/Screens/ResDirector.h"

#include <span>

#include "CommDef.h"
#include "app/Common/Screens/CLayerBase.h"
#include "engine/base/Files.h"
#include "engine/draw/Pictures.h"
#include "engine/figure/Figures.h"
#include "engine/scene/Director.h"

namespace {

using Names = std::span<const std::string_view>;

// Holds views only, so the names must outlive it, as the constants below do. Armatures don't lie
// in `folder`; their paths start from `uiFigures`.
struct ResSet {
    std::string_view folder;  // of the images
    Names images, armatures;
};

constexpr std::string_view killGeneralImages[]{"killGeneralBG1.jpg", "killGeneralBG2.jpg"};
constexpr std::string_view killGeneralArmatures[]{"killGeneral", "1idle"};
constexpr ResSet killGeneral{"IMGUI/MainCityRes/KillGeneralRes/", killGeneralImages, killGeneralArmatures};

constexpr std::string_view guildHallImages[]{"nBg.jpg",       "unAftBg1.jpg",     "unAftBg2.jpg",
                                             "unGateBtn.png", "unMessageBtn.png", "unPerBtn.png",
                                             "unProBg1.png",  "unProBg2.png",     "perHeadBg.png"};
constexpr std::string_view guildHallArmatures[]{"LaborUnion"};
constexpr ResSet guildHall{"IMGUI/MainCityRes/LaborUnionRes/", guildHallImages, guildHallArmatures};

constexpr std::string_view uiFigures = "Img/UiSpine/";

// "Img/UiSpine/" and "LaborUnion" give "Img/UiSpine/LaborUnion/LaborUnion.ExportJson". The folder
// must end in a slash.
std::string armatureFile(std::string_view folder, std::string_view name) {
    return std::string(folder).append(name).append("/").append(name).append(".ExportJson");
}

void dropFightFigure(std::string_view kind, std::string_view name) {
    the<Figures>().drop(armatureFile("Img/Fight/armature/" + std::string(kind) + "/", name));
}

// Keeps the player waiting; the load that opened it removes it.
class LoadingDialog final : public CLayerBase {
public:
    LoadingDialog() : CLayerBase{{.bDark = true}} {}

private:
    void initUI() override {
        z = LAYER_ZODER::QuickAlert;
        // The dialog is added to the scene itself rather than to its content, so it brings its own
        // vertical offset.
        pos.y = SCALEOFFSET();
        loadCsbFile("CSB/Common/LoadingDialog.csb").get("loadingCircle").run(forever(rotateBy(1, 360)));
    }
};

void loadSet(const ResSet& set, Owner owner, Callback<> done) {
    std::vector<std::string> images, armatures;
    for (const std::string_view name : set.images) images.push_back(std::string(set.folder).append(name));
    for (const std::string_view name : set.armatures) armatures.push_back(armatureFile(uiFigures, name));
    const auto missing = [](const std::string& file) { return !the<Files>().exists(file); };
    std::erase_if(images, missing);
    std::erase_if(armatures, missing);
    // With no file left to load, `done` runs before this function returns and no dialog appears.
    // Otherwise it runs later, from `finish`.
    if (images.empty() && armatures.empty()) return done();

    // Added directly and not through `open`, so it has no opener to tell. The weak reference
    // covers a scene that takes the dialog along before the load ends.
    const Weak<Node> dialog = the<Director>().running().add<LoadingDialog>();
    const auto finish = [dialog, owner, done] {
        if (dialog) dialog->remove();
        // The dialog is removed in either case, but a caller that is gone by now is not called
        // back.
        if (owner) done();
    };
    // The load outlives both its owner and its dialog: either may go first.
    const Owner session = the<Director>().background();
    // The armatures wait for the images, so `finish` runs once, after both. The inner lambda
    // captures by copy because this function has returned by then.
    the<Pictures>().load(std::move(images), session, [=] { the<Figures>().load(armatures, session, finish); });
}

void unloadSet(const ResSet& set) {
    // Only armatures are dropped here; the set's images are not touched.
    for (const std::string_view name : set.armatures) the<Figures>().drop(armatureFile(uiFigures, name));
}

}  // namespace

void ResDirector::loadKillGeneralRes(Owner owner, Callback<> done) {
    loadSet(killGeneral, std::move(owner), std::move(done));
}

void ResDirector::unLoadKillGeneralRes() {
    unloadSet(killGeneral);
}

void ResDirector::loadUnRes(Owner owner, Callback<> done) {
    loadSet(guildHall, std::move(owner), std::move(done));
}

void ResDirector::unLoadUnRes() {
    unloadSet(guildHall);
}

void ResDirector::unLoadFightRes(const std::vector<std::string>& armatureIds) {
    for (const std::string& id : armatureIds) {
        dropFightFigure("Hero", id);
        // An id "x" drops both "Hero/x/x.ExportJson" and "Skill/xskill/xskill.ExportJson" below
        // the fight folder.
        dropFightFigure("Skill", id + "skill");
    }
    for (const char* effect : {"bHit", "FB001", "flashlight", "touchArrow", "extra", "blast", "effect"})
        dropFightFigure("Common", effect);
    dropFightFigure("Buff", "dizzy");
    dropFightFigure("FightItem", "fightItem1");
    // Stands last, so that pictures are judged after all the figures above have been dropped.
    the<Pictures>().dropUnused();
}
