/*
 * Feeds the replies about the barracks into one `GachaModule` and keeps the last hire's awards and
 * two red point flags beside it. The merged block and the king reply both pass through
 * `setGachaInfo`, and the module itself decides which fields a record touches.
 */
#include "app/Data/Temple/GachaData.h"

#include "app/Data/Rules/Awards.h"
#include "app/Data/Rules/Unlocks.h"
#include "app/Data/Temple/TempleData.h"
#include "app/Language/Language.h"
#include "app/Network/Replies.h"
#include "engine/base/Services.h"

GachaData::GachaData() {
    Replies& replies = the<Replies>();
    replies.take(*this, Merge::casern, [this](const Json& block) { setGachaInfo(block); });
    replies.on(*this, {Req::CasernGetKing}, [this](const Json& data) { setGachaInfo(data["api_return"]); });
    replies.on(*this, {Req::HiredPeopel},
               [this](const Json& data) { awardList_ = ComFunc::getAwardData(data["award_show"]); });
    replies.onRedPoint(*this, "god_fight", [this](const Json& on) { fightRed_ = on.toBool(); });
    replies.onRedPoint(*this, "god_clear", [this](const Json& on) { clearRed_ = on.toBool(); });
}

void GachaData::setGachaInfo(const Json& block) {
    if (block.exists()) gachaInfo_.update(block);
}

std::optional<GachaData::Unlock> GachaData::getWiilSp(int casern, int stage, int level) {
    enum Column : size_t { ofCasern, ofStage, ofLevel, ofName, ofGod };
    for (const Json& row : Language::getLanTable("gachaIdList").items()) {
        // Tuples compare from left to right, so a later stage outweighs any level: for casern 2,
        // stage 3, level 5 the row 2, 4, 1 lies beyond, while 2, 3, 5 itself doesn't. The first
        // match wins, so the table has to be sorted upwards.
        const std::tuple needed{row[ofCasern].toInt(), row[ofStage].toInt(), row[ofLevel].toInt()};
        if (needed > std::tuple(casern, stage, level))
            return Unlock{formatText("IMGUI/MainCityRes/HeroTempleRes/%s_head.png", row[ofGod]), row[ofName].toText(),
                          int(row[ofCasern].toInt())};
    }
    return {};
}

bool GachaData::getRedTip() const {
    if (!ComFunc::checkOpen(Feature::barrack, Quiet::yes)) return false;
    return the<TempleData>().getClearStatus() == ClearStatus::possible || fightRed_ || clearRed_;
}
