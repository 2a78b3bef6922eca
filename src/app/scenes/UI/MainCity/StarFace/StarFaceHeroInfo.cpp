/*
 * Shows one kind of star piece and, in manage mode, lets the player break copies of it up for
 * souls. The info window opens the second window, where a counter sets the number and the souls it
 * yields. That window sends the request and closes with `Changed::yes` on the reply, which closes
 * the info window too. Both look the piece up by id whenever they need it.
 */
#include "app/scenes/UI/MainCity/StarFace/StarFaceHeroInfo.h"

#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Labels/ComImgLabel.h"
#include "app/Common/Labels/NumAddNode.h"
#include "app/Common/Screens/AfterMerge.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Module/Catalogue.h"
#include "app/Data/StarSigns/StarFaceData.h"

namespace {

const StarFaceHeroModule* pieceOf(const std::string& starId) {
    return the<StarFaceData>().getAllUserStarFaceHeroById(starId);
}

}  // namespace

void StarFaceHeroInfo::initUI() {
    loadDialog("CSB/MainCity/StarFace/StarFaceHeroInfo.csb");
    afterMerge(*this, {Req::StarMakeSoul}, [this] { updateUI(); });
    // The mode decides which single button is set up: one to break up, or one that merely closes.
    const bool manages = mode_ == Mode::manage;
    if (manages)
        ui_.button("btnDecompose", {.picture = anniu(2), .text = getLanText("gwdFenjie"), .sound = Click::silent},
                   [this] { decompose(); });
    else
        ui_.button("btnClose", {anniu(2), getLanText("T_sure")}, [this] { dismiss(); });
}

void StarFaceHeroInfo::updateUI() {
    const StarFaceHeroModule* piece = pieceOf(starId_);
    if (!piece) return;
    ui_.keep<ComStuffHead>("head").updateUI(*piece);
    // A piece without a name gets a general text instead, still in the colour of its stage.
    ui_.text("heroName", piece->name_.empty() ? getLanText("Text_StarFaceHeroInfo5") : piece->name_,
             StageColor[piece->stage_]);
    ui_.text("getWayText", getLanText("StarFaceTip10", piece->get_way_name_));
    ui_.text("heroNum", getLanText("Text_StarFaceHeroInfo6") + std::to_string(piece->num_));
    ui_.text("heroDesc", piece->desc_);
    const StarProgress* progress = findIn(the<StarFaceData>().starProgress, starId_);
    // A piece without a progress entry shows 0/0.
    ui_.text("activeNum", formatText("%d/%d", progress ? progress->got : 0, progress ? progress->all : 0));
}

void StarFaceHeroInfo::decompose() {
    MusicDirector::playUIEffect("fenjieBtn");
    // With no copy held there is nothing to choose from, so the counter window is not opened.
    if (the<StarFaceData>().returnStarHeroNumById(starId_) < 1) return showToast(getLanText("Text_StarFaceHeroInfo2"));
    open<StarFaceDecompose>(*this, starId_).onClose = [this](Changed done) {
        // After a cancel the info window stays open.
        if (done == Changed::yes) deleteMe();
    };
}

void StarFaceDecompose::initUI() {
    loadDialog("CSB/MainCity/StarFace/StarFaceDecompose.csb");
    ui_.text("decomposeDesc", getLanText("WStar1"));
    // The counter runs from 0 to the number of copies held when the window opens.
    ui_.keep<NumAddNode>("count", int64_t(0), the<StarFaceData>().returnStarHeroNumById(starId_),
                         [this](int64_t count) { showCount(count); });
    ui_.button("btnConfirm", {anniu(2), getLanText("T_sure")}, [this] { confirm(); });
    ui_.button("btnCancel", {.picture = anniu(3), .text = getLanText("T_cancel"), .sound = Click::recall},
               [this] { dismiss(); });
}

void StarFaceDecompose::showCount(int64_t count) {
    // confirm() sends this number, so it has to follow each change of the counter.
    count_ = count;
    const StarFaceHeroModule* piece = pieceOf(starId_);
    // Three copies at 20 souls each show 60; an unknown piece shows 0.
    ComImgLabel::create(ui_.get("souls"), {.text = getLanText("Text_StarFaceDecompose4") +
                                                   std::to_string(piece ? count * piece->provide_ssoul_ : 0),
                                           .imgPath = "IMGUI/MainCityRes/StarFaceRes/starSoulIcon.png"});
}

void StarFaceDecompose::confirm() {
    // The counter can stand at 0, which is not worth a request.
    if (count_ < 1) return showToast(getLanText("Text_StarFaceDecompose2"));
    if (!isSending(Req::StarMakeSoul)) send(Req::StarMakeSoul, {{"star_id", starId_}, {"num", count_}});
}
