/*
 * Builds star pieces and star rooms from their configuration rows. A piece's constructor fills its
 * fixed fields, after which `update` touches nothing but the held count. A room stores its
 * constellations but not its pieces: `getMyHeroStar` picks them out of the catalogue in
 * `StarFaceData` at each call, so the counts it shows are current.
 */
#include "app/Data/StarSigns/StarFaceModule.h"

#include <algorithm>
#include <tuple>

#include "app/Data/Dict/DICT.h"
#include "app/Data/Module/Fields.h"
#include "app/Data/StarSigns/StarFaceData.h"
#include "app/Language/Language.h"
#include "engine/base/Services.h"

StarFaceHeroModule::StarFaceHeroModule(std::string_view starId) : star_id_(starId) {
    const Json row = needRow(the<DICT>().getBaseStarFaceHeroById(starId), "starconfig", starId);
    configure(name_, row["name"]);
    configure(desc_, row["desc"]);
    configure(stage_, row["stage"]);
    configure(card_id_, row["card_id"]);
    configure(message_, row["message"]);
    configure(get_way_, row["get_way"]);
    configure(cost_soul_, row["cost_soul"]);
    configure(provide_ssoul_, row["provide_ssoul"]);
    // The room's id is the key here, so `get_way_` has to be filled first.
    configure(get_way_name_, the<DICT>().getBaseStarFaceById(get_way_)["name"]);
    name_ += Language::getLanText("cardStar");
}

StarFaceHeroModule& StarFaceHeroModule::update(const Json& count) {
    take(num_, count);
    return *this;
}

StarFaceModule::StarFaceModule(std::string_view roomId) : sroom_id_(roomId) {
    const Json row = needRow(the<DICT>().getBaseStarFaceById(roomId), "facesconfig", roomId);
    configure(name_, row["name"]);
    configure(needLv_, row["need"]["lv"]);
    configure(needRelations_, row["need"]["has_relations"]);
    for (const std::string& id : taken<std::vector<std::string>>(row["faces"])) {
        const Json relation = the<DICT>().getBaseStarFaceHeroRelationById(id);
        // An id without a relation row is dropped, so `facescom_` can be shorter than the row's
        // "faces".
        if (relation.exists()) facescom_.push_back({id, taken<std::vector<std::string>>(relation["stars"]), relation});
    }
}

std::vector<const StarFaceHeroModule*> StarFaceModule::getMyHeroStar(Pieces which) const {
    std::vector<const StarFaceHeroModule*> pieces;
    for (const auto& [id, piece] : the<StarFaceData>().getAllUserStarFaceHero())
        if (piece.get_way_ == sroom_id_ && (which == Pieces::all || piece.cost_soul_ > 0)) pieces.push_back(&piece);
    // Descending by stage, then by id compared as text: within one stage "9" comes before "12".
    std::ranges::sort(pieces, std::greater{},
                      [](const auto* piece) { return std::tie(piece->stage_, piece->star_id_); });
    return pieces;
}
