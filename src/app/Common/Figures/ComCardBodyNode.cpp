/*
 * Fills a card layout with the pictures of one hero. init() loads the layout and hides the node;
 * updateUI() looks up the hero's row, picks the pictures by its id and two columns of that row,
 * and shows the node.
 */
#include "app/Common/Figures/ComCardBodyNode.h"

#include "app/Data/Dict/DICT.h"
#include "engine/base/Format.h"
#include "engine/base/Services.h"
#include "engine/draw/Sprite.h"

void ComCardBodyNode::init() {
    ui_ = Layout::load(*this, "CSB/Common/ComCardBodyNode.csb");
    // The root and the panel pass the tint on as well, so that the grey which updateUI() sets on
    // this node can reach the pictures inside them.
    passesOpacity = passesTint = ui_.root().passesTint = ui_.get("iconNodePanel").passesTint = true;
    visible = false;
}

void ComCardBodyNode::updateUI(std::string_view cid, Look look) {
    const Json row = the<DICT>().getBaseCardByCid(cid);
    if (!row.exists()) return;
    visible = true;
    ui_.get<Sprite>("BCCName").setPicture(formatText("IMGUI/Card/Name/%s.png", cid));
    ui_.get<Sprite>("BCCSay").setPicture(formatText("IMGUI/Card/NameEx/%s_title.png", cid));
    ui_.get<Sprite>("BCCBgType1").setPicture(formatText("IMGUI/Card/BodyCase/BCCBgType%s.png", row["ctype"]));
    ui_.get<Sprite>("BCCblong1").setPicture(formatText("IMGUI/Card/BodyCase/BCCblong%s.png", row["belong"]));
    ui_.get<Sprite>("body").setPicture(formatText("IMGUI/Card/Body/%s.png", cid));

    const bool greyed = look == Look::greyed;
    ui_.get("BCCBg").visible = !greyed;
    // White takes back the grey of an earlier call.
    tint = greyed ? Color{120, 120, 120} : Color::white;
}
