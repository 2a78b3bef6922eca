#pragma once

#include "app/Common/Awards/AwardListNode.h"
#include "app/Common/Screens/Ui.h"
#include "app/Data/Rules/Awards.h"

// What may be won in a room, as a row of icons without counts on the layout's node "drops". No row shows nothing.
inline void showDrops(const Ui& ui, const Json& room) {
    std::vector<Json::Member> oneOfEach;
    for (const Json& id : room["drop_show"].items()) oneOfEach.push_back({id.toText(), 1});
    Node& holder = ui.get("drops");
    holder.removeChildren();
    if (oneOfEach.empty()) return;
    const AwardListNode::Params params{
        .width = holder.size.width, .isShow = false, .force = true, .spaced = true, .centred = true};
    holder.add<AwardListNode>(ComFunc::TidyAwardData(Json::object(oneOfEach)), params).pos = {0, 20};
}
