/*
 * Turns two replies into the list of leaderboards and the rows of a single one, and supplies
 * pictures and labels for their buttons. Each reply has its own setter, which leaves the held data
 * alone when its part is missing and otherwise replaces it whole.
 */
#include "app/Data/Social/OrderData.h"

#include "app/Data/Module/Fields.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/Awards.h"
#include "app/Language/Language.h"
#include "app/Network/Replies.h"
#include "engine/base/Services.h"

namespace {

// The casts keep the low eight bits, so the parts have to be 0 to 255; 256 would become 0.
Color colorOf(const Json& rgb) {
    return {uint8_t(rgb[0].toInt()), uint8_t(rgb[1].toInt()), uint8_t(rgb[2].toInt())};
}

}  // namespace

OrderData::CategoryIcons OrderData::iconsOf(std::string_view category) {
    if (category == "strength") return {"oPowerIcon.png", "oPowerOn.png", "oPowerOff.png"};
    if (category == "guilds") return {"oGHuiIcon.png", "oGHuiOn.png", "oGHuiOff.png"};
    if (category == "popular") return {"oPHotIcon.png", "oPHotOn.png", "oPHotOff.png"};
    if (category == "who") return {"oIcon.png", "oOn.png", "oOff.png"};
    return {"oVSIcon.png", "oVSOn.png", "oVSOff.png"};
}

OrderData::TypeLabel OrderData::labelOf(std::string_view type) {
    const Json row = Language::getLanTable("OrderDataTabText")[type];
    // A row holds the text, then the normal and the selected colour, each as three numbers.
    return row.exists() ? TypeLabel{row[0].toText(), colorOf(row[1]), colorOf(row[2])} : TypeLabel{};
}

OrderData::OrderData() {
    the<Replies>().on(*this, {Req::MainTotalTops}, [this](const Json& data) { setListInfo(data["tops"]); });
    the<Replies>().on(*this, {Req::MainSingleTop}, [this](const Json& data) { setSingleInfo(data["api_return"]); });
}

void OrderData::setListInfo(const Json& tops) {
    if (!tops.exists()) return;
    categories_.clear();
    for (const Json& entry : tops.items())
        for (const auto& [name, types] : entry.members())
            if (name != "who" || UserData::getShowFeaturesEN(3))
                categories_.push_back({name, taken<std::vector<std::string>>(types)});
}

void OrderData::setSingleInfo(const Json& board) {
    if (!board.exists()) return;
    // Naming just these two members leaves the rows and box awards empty, so nothing of the
    // previous board survives.
    board_ = {.me = board["me"], .me_rank = board["me_rank"].toInt(-1)};
    for (const Json& row : board["top50"].items())
        board_.top50.push_back(
            {row.with("pvp_fight_info", {}).with("pvp_defend_deck", {}), ComFunc::TidyAwardData(row["award"])});
    // The box awards come from the first row alone, and only if it has an award; otherwise they
    // stay empty.
    if (const Json first = board["top50"][0]; first["award"].exists()) {
        board_.guild_award = ComFunc::TidyAwardData(first["box"]["guild_award"]);
        board_.sepcial_award = ComFunc::TidyAwardData(first["box"]["sepcial_award"]);
    }
}
