/*
 * Shows a room's star pieces with their numbers, how many kinds are held, and the souls. It is
 * drawn anew after copies have been broken up, since that changes all three.
 */
#include "app/scenes/UI/MainCity/StarFace/StarFaceHeroNode.h"

#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Screens/AfterMerge.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Module/Catalogue.h"
#include "app/Data/StarSigns/StarFaceData.h"
#include "app/scenes/UI/MainCity/StarFace/StarFaceHeroInfo.h"

void StarFaceHeroNode::initUI() {
    list_ = &ui_.grid<ComStuffHead>("list", {150, 154}, pieces_,
                                    [this](ComStuffHead& head, const StarFaceHeroModule* piece) {
                                        head.updateUI(*piece).showNum().setNumScale(1.4f);
                                        // The id is copied into the handler, as the tap comes
                                        // after this call has ended.
                                        head.onClick = [this, id = piece->star_id_] {
                                            open<StarFaceHeroInfo>(*this, id, StarFaceHeroInfo::Mode::manage);
                                        };
                                    });
    afterMerge(*this, {Req::StarMakeSoul}, [this] { updateUI(); });
}

void StarFaceHeroNode::updateUI() {
    const StarFaceModule* room = findIn(the<StarFaceData>().getAllUserStarFace(), roomId_);
    // An unknown room leaves the list empty and the count at 0 of 0.
    pieces_ = room ? room->getMyHeroStar() : decltype(pieces_){};
    list_->refresh();
    // Counts kinds, not copies: five pieces with numbers 3, 0, 1, 0 and 0 make 2 of 5.
    const auto held = std::ranges::count_if(pieces_, [](const auto* piece) { return piece->num_ > 0; });
    ui_.text("groupNum", getLanText("StarFaceCollected", held, int64_t(pieces_.size())));
    ui_.text("starSoulNum", the<StarFaceData>().UserFaceStarInfo.star_info.souls);
}
