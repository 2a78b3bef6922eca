/*
 * Looks up the hero's row by its id and builds the reveal from it: pictures set into the bones of
 * one shared figure, then stars, partners, role and a voice line. Touches count only after a short
 * wait. A tap then closes the layer, directly or by way of the split package check.
 */
#include "app/Common/Awards/PrayGodShowLayer.h"

#include <algorithm>

#include "app/Common/Figures/ArmatureFile.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Rules/HFunc.h"
#include "app/Openers.h"
#include "engine/figure/Bone.h"
#include "engine/figure/Figure.h"

namespace {

// The heroes whose art even an edition with split packages ships.
constexpr std::string_view ResCCardArr[]{"1_card",  "2_card",  "9_card",  "10_card", "13_card",
                                         "14_card", "19_card", "27_card", "29_card", "31_card"};

std::string partnersOf(const Json& row) {
    std::string names;
    for (const Json& partner : row["together_list"].items()) {
        const std::string id = partner.toText();
        // A partner whose row has no name appears under its id.
        names += (names.empty() ? "" : ", ") + the<DICT>().getBaseCardByCid(id)["name"].toText(id);
    }
    return names;
}

}  // namespace

void PrayGodShowLayer::initUI() {
    const Json row = the<DICT>().getBaseCardByCid(cid_);
    // Both conditions must hold: a qualification of 13 or more, and an id outside the shipped
    // ones. "2_card" never needs the package, whatever its qualification.
    needsSplitRes_ = row["qualification"].toInt() >= 13 && std::ranges::count(ResCCardArr, cid_) == 0;

    loadCsbFile("CSB/MainCity/PrayGod/PrayGodShowLayer.csb");
    showCard(row);
    // Keeps a faulty table value from drawing a negative or endless row: 12 becomes 10.
    showStars(int(std::clamp<int64_t>(row["init_star"].toInt(), 0, 10)));
    const std::string partners = partnersOf(row);
    ui_.text("partners", partners);
    ui_.show("together", !partners.empty());
    ui_.text("role", row["card_desc2"]);

    // One of two voice lines is drawn. Number 27 with a draw of 2 plays "sound/hero/2702.mp3".
    MusicDirector::playEffectCV(formatText("sound/hero/%d0%d.mp3", HFunc::checkCidInt(cid_), HFunc::random(1, 2)));
    after(0.3, [this] { awake_ = true; });
}

void PrayGodShowLayer::showCard(const Json& row) {
    auto& card = ui_.put<Figure>("cardNode", ArmatureFile::ui("NewCardShow"));
    const std::pair<const char*, std::string> pictures[]{
        {"card", formatText("IMGUI/Card/Body/%s.png", cid_)},
        {"title", formatText("IMGUI/Card/NameEx/%s_title.png", cid_)},
        {"name", formatText("IMGUI/Card/Name/%s.png", cid_)},
        {"guojia", formatText("IMGUI/MainCityRes/PrayGodRes/bg%d.jpg", row["belong"])}};
    for (const auto& [boneName, picture] : pictures) {
        Bone* bone = card.bone(boneName);
        // A bone that the figure lacks is skipped, and the other pictures are still set.
        if (!bone) continue;
        bone->setDisplay(1, picture);
        // Holds the bone on the display that has just been replaced.
        bone->force(1);
    }
    card.play("NewCardShow");
}

void PrayGodShowLayer::showStars(int count) {
    Node& row = ui_.get("stars");
    // Stars stand 34 points apart around the middle: three at -34, 0 and 34, two at -17 and 17.
    for (int i = 0; i < count; ++i) row.add<Sprite>("IMGUI/Common/star_01.png").pos = {17 * (2 * i + 1 - count), 0};
    row.run(seq(delay(0.5), fadeIn(0.3)));
}

bool PrayGodShowLayer::touchBegan(const Touch&) {
    // What counts is when the touch began, so one that started too early doesn't close the layer
    // even if it ends later.
    touchCounts_ = awake_;
    return true;
}

void PrayGodShowLayer::touchEnded(const Touch&) {
    if (!touchCounts_) return;
    if (!needsSplitRes_) return deleteMe();
    // The answer may come when the layer is already gone, so the callback is bound to its life.
    checkDownloadSplitRes(whileAlive([this] { deleteMe(); }), SplitDownload::gacha);
}
