/*
 * Shows the notices by title and text, then the pictures one by one. Selecting a title leads to
 * `showContent`, which builds each text when it is first wanted and keeps it in `contents_`.
 * `closeBoard` hides the board and starts the pictures, and `showNextPicture` is called again by
 * its own button until none is left and the layer goes. Without pictures it goes at once.
 */
#include "app/scenes/UI/Notice/NoticeLayer.h"

#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Labels/RichLabel.h"
#include "app/Common/Toolkit.h"
#include "app/scenes/UI/Notice/NoticeBtnList.h"
#include "config.h"
#include "engine/base/Files.h"

void NoticeLayer::initUI() {
    loadCsbFile("CSB/Notice/NoticeLayer.csb");
    ComFunc::shrinkInFlatWindow(ui_.get("board"));
    ui_.button("closeNode", {.picture = "IMGUI/Common/close.png", .sound = Click::close}, [this] { closeBoard(); });
    leavesBy(ui_.get("closeNode"));
    const std::vector<Notice> notices = the<NoticeData>().getInsideNoticeContent();
    auto& titles = ui_.get("titles").add<NoticeBtnList>();
    titles.setNotices(notices);
    // The handler keeps its own copy of the notices, since the local list ends with `initUI`.
    titles.onSelect = [this, notices](int index) { showContent(notices[index].content, index); };
    titles.select(0);
}

// The text that is shown already keeps the place to which it was scrolled.
void NoticeLayer::showContent(const std::string& content, int index) {
    if (std::exchange(shown_, index) == index) return;
    auto& view = ui_.get<ScrollView>("text");
    if (!contents_.contains(index)) {
        auto& label = view.content().add<RichLabel>(RichLabel::Params{{.font = FONTFAMILYNAME, .size = 30}, 720});
        label.setString(content);
        contents_[index] = &label;
    }
    // All texts live in the same scroll view, so the others have to be hidden.
    for (const auto& [shown, label] : contents_) label->visible = shown == index;
    Node& label = *contents_[index];
    // The view takes the height of this text, or a short one could be scrolled as far as the
    // longest. The label hangs from the top edge, at y = its height.
    view.setContentSize({view.size.width, label.size.height});
    label.pos = {0, label.size.height};
    view.scrollTo({});
}

void NoticeLayer::closeBoard() {
    ui_.show("board", false);
    if (exNotice == Pictures::afterwards) pictures_ = the<NoticeData>().getPicData();
    // A picture that this edition doesn't ship would leave only a button on the dark.
    std::erase_if(pictures_, [](const std::string& id) {
        // The name is checked before it becomes part of a path.
        return !isPlainName(id) || !the<Files>().exists("IMGUI/NoticeRes/" + id + ".jpg");
    });
    showNextPicture();
}

void NoticeLayer::showNextPicture() {
    // The counter moves on as a picture is shown. With two pictures, the third call finds 2 == 2
    // and closes the layer.
    if (picturesShown_ == pictures_.size()) return deleteMe();
    ui_.picture("poster", "IMGUI/NoticeRes/" + pictures_[picturesShown_++] + ".jpg");
    ui_.button("btnSure", {anniu(2), getLanText("T_sure")}, [this] { showNextPicture(); });
    leavesBy(ui_.get("btnSure"));
    // The button comes back only when the poster has grown to its full size, so a picture can't be
    // passed over before it is seen.
    ui_.show("btnSure", false);
    Node& poster = ui_.get("poster");
    poster.setScale(0);
    poster.run(seq(scaleTo(0.1, 1), call([this] { ui_.show("btnSure"); })));
}
