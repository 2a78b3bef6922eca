/*
 * Opens a popup that lists where an item can be had and closes the screens behind it when a row
 * leads away. `openGetWay` guards the caller's callback by its opener and stores it for the city
 * as well as for the popup. `initUI` then hands the rows of `PathJumpNode` the steps to take
 * before and after a jump.
 */
#include "app/Common/Prompts/GetWayNode.h"

#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Prompts/PathJumpNode.h"
#include "app/Common/Screens/JumpFunc.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Items/ItemData.h"

void openGetWay(Mortal& opener, const StuffInfo& stuff, GetWay way) {
    const WeakCallback<> closeScreens(opener, way.onJump);
    // Registered only when the caller gave a callback, so an empty one doesn't replace what was
    // set earlier.
    if (way.onJump) ComFunc::setClearCityFunc(closeScreens);
    way.onJump = closeScreens;
    open<GetWayNode>(opener, stuff, std::move(way));
}

void GetWayNode::jumpForSLG(std::string_view itemId) {
    if (!itemId.empty())
        open<GetWayNode>(the<Director>().running(), ComFunc::getStuffInfoById(itemId), GetWay{}).setSLG();
}

void GetWayNode::initUI() {
    loadDialog("CSB/HeroSysNew/GetWayNode.csb", Outside::tap);
    ui_.keep<ComStuffHead>("Node_3", stuff_);
    ui_.text("eTitle", stuff_.fullName(), StageColor[stuff_.quality_]);
    ui_.text("eNum", stuff_.num_);
    if (stuff_.isCard()) showShards();

    // `way_` belongs to this popup, so its callback runs before the popup is removed.
    const auto jumped = [this] {
        way_.onJump();
        remove();
    };
    PathJumpNode::list(ui_, "pathNode", stuff_.get_way_,
                       {.neededCount = way_.needed.value_or(0),
                        .itemId = way_.itemId,
                        .onJumped = jumped,
                        .onDungeonJump = [this] { remove(); },
                        .beforeJump = [this] { leaveWorldMap(); }});
    Node& list = ui_.get("pathNode");
    ComFunc::shwNoTip(list, list.size.center(), stuff_.get_way_.size());
}

void GetWayNode::showShards() {
    // Shows owned against needed shards, such as "12/80".
    ui_.show("shards");
    ui_.text("shardNum", formatText("%d/%d", the<ItemData>().returnCardPatchNumById(stuff_.id_),
                                    the<DICT>().getBaseCardByCid(stuff_.id_)["card_patch"].toInt()));
}

void GetWayNode::leaveWorldMap() const {
    // Runs before the jump starts, so that the jump sets out from the scene below the world map.
    if (isSLG) the<Director>().pop(the<Director>().running());
}
