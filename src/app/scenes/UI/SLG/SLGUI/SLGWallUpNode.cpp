/*
 * Lets the player confirm that the wall is to be raised. It lists what the next level costs,
 * coloured where he owns too little, and what the level adds to protection and daily produce. Both
 * rows come in through the constructor, while the amounts owned are read from the user and
 * SLGData.
 */
#include "app/scenes/UI/SLG/SLGUI/SLGWallUpNode.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Player/User.h"
#include "app/Data/WorldMap/SLGData.h"

namespace {

constexpr std::array resources{"wood", "stone", "iron", "gold"};

// A price missing from the row counts as 99999 and not as 0, so incomplete data never makes a
// level look free.
int64_t costOf(const Json& next, std::string_view resource) {
    constexpr int64_t unknown = 99999;
    return next["wall_resource"][resource].toInt(unknown);
}

// Gold is kept with the user, the other resources with the map's data.
int64_t ownedOf(std::string_view resource) {
    return resource == "gold" ? user().gold_ : the<SLGData>().getMySGRes(resource);
}

}  // namespace

bool SLGWallUpNode::canPay(const Json& next) {
    return std::ranges::all_of(resources,
                               [&](const char* resource) { return ownedOf(resource) >= costOf(next, resource); });
}

void SLGWallUpNode::initUI() {
    constexpr Color lacking{255, 90, 70}, gain{0, 255, 0};
    loadDialog("CSB/SLG/SLGWallUpNode.csb");
    ui_.text("tip1", getLanText("SLGThrTop2", now_["wall_lv"].toInt()));
    for (const char* resource : resources) {
        const int64_t cost = costOf(next_, resource);
        ui_.text(std::string(resource) + "Num", cost, ownedOf(resource) < cost ? lacking : Color::white);
    }
    // With 100 now and 130 at the next level the line reads "100 +30".
    const auto line = [&](const char* node, const char* text, const char* field) {
        const int64_t value = now_[field].toInt();
        ColorLabel& label = ui_.put<ColorLabel>(node);
        label.addString(getLanText(text) + std::to_string(value), {}, 26);
        label.addString(" +" + std::to_string(next_[field].toInt() - value), gain, 26);
        label.setCenter();
    };
    line("protect", "SLGThrTop3", "wall_protect");
    line("produce", "SLGThrTop4", "wall_day_produce");
    ui_.button("leftBtnNode", {anniu(3), getLanText("T_cancel"), 35, Click::close}, [this] { dismiss(); });
    // Whether he can pay is settled as the dialog is built, so the answer agrees with the colours
    // he sees.
    ui_.button("rightBtnNode", {anniu(2), getLanText("T_sure"), 35}, [this, isOk = canPay(next_)] {
        if (!isOk) return showToast(getLanText("notEnough"));
        deleteMe();
        onRaise_();
    });
}
